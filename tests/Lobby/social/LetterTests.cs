/*
 * Checks that a letter whose contents find no room stays in the box, and that the history grows by
 * what was really taken. Put and Change write the letters and the account's stock straight into
 * the stored account, so Enter, which signs in anew, must follow before the client can know of
 * them. OpenBox and Take then work the screen, while Rows counts what is shown and Count what the
 * client believes is waiting.
 */
using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Lobby.Tests;

/// <summary>The post before a true server, by clicks.</summary>
public sealed class LetterTests : KeptBed
{
    const int Bookmark = 2;

    static UIViewManager Lobby => UIViewManager.Instance;

    static UserData User => UserData.Instance;

    static int Count => UIDataManager.Instance.messageCount;

    [Test]
    public async Task What_has_no_room_waits_until_it_does_and_the_history_tells_it()
    {
        await Begin();
        int joined = HeroData.HEROES_LIST.First(hero => hero.IsOwn).ID;
        // They get the numbers 1 to 3 in this order and are listed newest first. So row 0 is the
        // hero; once that is taken, row 0 is the gold and row 1 the bookmark.
        Put(new MessageData { normal_mod_id = Bookmark, normal_mod_count = 1 }, new MessageData { gold = 500 }, new MessageData { hero_id = joined });
        // With 99 bookmarks there is no room for another; the 98 set further down leave room for
        // one. The 100 gold here and the 500 in the letter make the 600 awaited below.
        Change($"'$.Mods', json('{{\"{Bookmark}\":99}}'), '$.Gold', 100, '$.BallSuper', 0");
        Enter();
        Until(() => Count == 3 && NewMarks.Waits("Message"), "the mark on the letter box");
        OpenBox(3);

        Take(0); // The newest: who was here already.
        Until(() => Rows() == 2, "has come as golden yarn");
        Assert.That(User.BallSuper, Is.EqualTo(GuestPrices.Hero));
        Take(1);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "there is no room");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.ERROR_MSG("22")));
        Loop.Scenes.Get<PopupMessage>()!.clickOk();
        Seconds(1);

        Tap("Letters/ReceiveAll");
        Until(() => User.Gold == 600 && Rows() == 1 && Count == 1, "the gold, and what has no room is still there");
        Seconds(0.5f);
        Loop.Scenes.Get<PopupMessage>()!.clickOk();
        // Two have come, the hero and the gold. The refused bookmark is not among them; it makes
        // the third once it is taken.
        Assert.That(RecordManager.Instance.History.Count, Is.EqualTo(2));

        Change($"'$.Mods', json('{{\"{Bookmark}\":98}}')"); // Some were unravelled.
        SignInAnew();
        Enter();
        Until(() => Count == 1, "it waits");
        OpenBox(1);
        Take(0);
        Until(() => Loop.Scenes.Find("Letters/Left/NoMessage") is { ActiveInScene: true } && Count == 0, "Bobbin waves");
        SignInAnew();
        Assert.That(RecordManager.Instance.History.Count, Is.EqualTo(3));
    }

    void Enter()
    {
        SignInAnew();
        GameMaster.Instance.SceneToUIFlow("main");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !Lobby.IsChangingView(), "the square", step: 0.1f);
        CloseGreetings();
    }

    void OpenBox(int letters)
    {
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Message");
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView() && Rows() == letters, "the letters", step: 0.1f);
    }

    /// <summary>
    /// Hidden rows are left out, and a list that is not in the scene counts as 0.
    /// </summary>
    static int Rows()
    {
        int shown = 0;
        if (Loop.Current.Scenes.Find("Letters/Right/View/Content") is { } list)
            foreach (var row in list.Children)
                if (row.Active) shown++;
        return shown;
    }

    void Take(int row)
    {
        Seconds(0.7f);
        Loop.Scenes.Find("Letters/Right/View")!.Get<ScrollList>()!.RowOf(row)!.Get<Button>("GetButton")!.Tap();
    }

    void Put(params MessageData[] letters)
    {
        string until = Loop.Clock.Utc.Date.AddDays(30).ToString("yyyy-MM-dd HH:mm:ss", null);
        // The numbers start at 1 and LastLetter is set to the highest of them, so three letters
        // get 1, 2, 3 and LastLetter 3.
        for (int i = 0; i < letters.Length; i++) (letters[i].seq, letters[i].kind, letters[i].delete_date) = (i + 1, (int)RecordManager.Place.StageRandomBall, until);
        Change($"'$.Mail', json('{JsonSerializer.Serialize(letters)}'), '$.LastLetter', {letters.Length}, '$.Calendar.Date', '{Loop.Clock.Utc:yyyy-MM-dd}'");
    }
}
