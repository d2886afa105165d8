/*
 * Plays tombstone battles and the decryption of a mod, and compares the player's record in the
 * game with the account stored on the server. A test changes the account, signs in so that the
 * game learns of it, and opens the view with Enter. Fake servers between the game and the real
 * server delay, refuse or drop single replies, to reach moments that a quick connection would pass
 * over. Where time matters, the clocks of game and server are moved together.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>Tombstone battles and the decryption of their mods, by clicks.</summary>
public sealed class TombstoneTests : AccountBed
{
    const string Stones = "Stones/View";

    static UserRecord Record => UserRecord.Instance;

    [Test]
    public async Task Tombstone_battle_can_be_won_and_its_mod_is_decrypted_in_the_background()
    {
        await Begin();
        Change(account =>
        {
            account.Exp = 5000;
            account.Gold = 10_000;
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (60, 50);
        });
        DiscardDataAndSignIn();
        Enter();
        Ui.Click($"{Stones}/UserDatas/User2/Face");
        Seconds(0.5f);
        // Kept for two checks: taps during the slow start mustn't change the opponent, and the
        // battle on the server must be against the same one.
        string march = LineupManager.Instance.GetTombstoneEnemyNickname()!;
        // The gate holds the replies back until its result is set, so the battle stays requested
        // but unanswered while the test taps another opponent and presses back.
        await using (var server = new FakeServer { ForwardTo = Server.Address, ReplyGate = new() })
        {
            var other = Loop.Scenes.Find($"{Stones}/UserDatas/User1")!.Get<Rect>()!.ScreenBox().Center;
            Ui.Click($"{Stones}/HeroLineupController/BattlePanel/BattleButton");
            _ = Loop.TakeExpected();
            Seconds(3);
            Ui.Pointer.Down(other);
            Ui.Pointer.Up(other);
            Ui.Press(Key.Back);
            Assert.That(LineupManager.Instance.GetTombstoneEnemyNickname(), Is.EqualTo(march),
                "the opponent stays while a slow server begins the battle");
            server.ReplyGate.SetResult();
            Until(() => !GameMaster.Instance.isLoadingComplete, "the battle begins");
            // The fake server is gone after this block, so the game has to be pointed at the real
            // one before, or its next request would find nobody.
            ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
            ContentManager.SET_SERVER_URL("GAME1");
        }
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Assert.That(
            (ReadAccount().Battle!.Rival, ReadAccount().Tombstone.DailyTombstone, Record.DailyTombstone,
                Record.TombstoneTry), Is.EqualTo((march, 1, 1, 1)));
        Assert.That((UserData.Instance.Gold, UserData.Instance.Chip),
            Is.EqualTo((ReadAccount().Gold, ReadAccount().Chip)));
        Assert.That(ReadAccount().Gold, Is.GreaterThan(10_000),
            "the battle is won, and the first one of a day is free");
        LeaveBattleTo(View.world);
        Until(() => Loop.Scenes.Get<TombStoneOfTheDead>() != null, "the tombstone view again");

        const int Legendary = 3;
        // The mod can be stored under 3 or 203, so both are added up. Counting after the battle
        // keeps its loot out of the later comparison.
        int found = ReadAccount().Mods.GetValueOrDefault(Legendary)
            + ReadAccount().Mods.GetValueOrDefault(Legendary + 200);
        // Ready in 7000 seconds. The two hours added below are 7200, so the decryption is then
        // over by 200 seconds.
        long ready = new DateTimeOffset(Loop.Clock.Utc).ToUnixTimeSeconds() + 7000;
        ChangeAndSignIn($"'$.Tombstone.d_l_m_i', {Legendary}, '$.Tombstone.d_l_m_t', '{ready}', '$.Chip', 15");
        Enter();
        Tap("DecryptionModLegendary");
        Seconds(0.5f);
        Tap("Answers/Yes"); // The decryption lasts two hours. The player has too few chips to finish it earlier.
        // The chips don't suffice, so the server must still hold the decryption.
        Assert.That(ReadAccount().Tombstone.TombstoneDecryptionLegendaryID, Is.EqualTo(Legendary));
        CloseDailyPopups();
        // Both clocks move, as the game decides whether to offer the mod and the server whether to
        // hand it out.
        Loop.Clock.Utc += TimeSpan.FromHours(2);
        Time.Reach(Loop.Clock.Utc);
        Seconds(0.2f);
        Tap("DecryptionModLegendary");
        Until(() =>
            ReadAccount().Tombstone.TombstoneDecryptionLegendaryID == 0 && Record.TombstoneDecryptionLegendaryID == 0,
            "the decryption is completed");
        // Still 15 chips: after the waiting time the mod costs nothing, and exactly one has been
        // added.
        Assert.That(
            (ReadAccount().Chip,
                ReadAccount().Mods.GetValueOrDefault(Legendary)
                    + ReadAccount().Mods.GetValueOrDefault(Legendary + 200)), Is.EqualTo((15, found + 1)));
    }

    [Test]
    public async Task Tombstones_stay_if_the_request_for_others_is_refused()
    {
        await Begin();
        ChangeAndSignIn("'$.Exp', 5000");
        Enter();
        var screen = Loop.Scenes.Get<TombStoneOfTheDead>()!;
        // Taken before the request is refused, so that the whole view can be compared afterwards,
        // not just the chosen opponent.
        string before = Seen();
        await using var server = new FakeServer
        {
            ForwardTo = Server.Address,
            CreateReply = (path, _) => path.EndsWith("/TombstoneUserList", StringComparison.Ordinal)
                ? """{"E":"1"}"""
                : null,
        };
        Ui.Click(screen, "OnClickLevelRightButton");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the warning", step: 0.1f);
        Tap("Answers/Ok");
        Seconds(0.5f);
        Assert.That(Seen(), Is.EqualTo(before));

        // Joins the texts of all labels below the view, one per line, and appends True or False
        // for whether the battle button can be reached. A changed name, number or order thus makes
        // the two strings differ.
        string Seen()
        {
            var labels = new List<Label>();
            screen.Object.CollectBelow(labels);
            return string.Join('\n', labels.Select(one => one.DisplayedText)) + Ui.Reaches("BattlePanel/BattleButton");
        }
    }

    [Test]
    public async Task Battle_that_the_player_has_never_seen_is_not_counted_after_a_restart()
    {
        await Begin();
        ChangeAndSignIn("'$.Exp', 5000");
        Enter();
        // A null reply here means that the game gets no answer, although the server has handled
        // the request. The battle therefore exists only on the server, as the check of the account
        // below shows.
        await using var server = new FakeServer
        {
            ForwardTo = Server.Address,
            ChangeReply = (path, answer) => path.EndsWith("/TombstoneStart", StringComparison.Ordinal) ? null : answer,
        };
        Ui.Click($"{Stones}/UserDatas/User2");
        Seconds(0.5f);
        Ui.Click($"{Stones}/HeroLineupController/BattlePanel/BattleButton");
        Until(() => Ui.Reaches("Answers/No"), "the question whether to wait", step: 0.1f);
        Assert.That(ReadAccount().Battle, Is.Not.Null);
        CloseAndStartAgain();
        // The new server takes over the same accounts, so the begun battle is still stored when
        // the player signs in again.
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().login("", null, false));
        Enter();
        SecondsOnline(1);
        Assert.That(ReadAccount().Tombstone.DailyTombstone, Is.Zero);
    }

    /// <summary>
    /// Moves the map first, so that the click meets the tombstone, and waits for messages that
    /// could cover it. The view counts as open only when an opponent is chosen, because the tests
    /// read or replace that choice straight away.
    /// </summary>
    void Enter()
    {
        EnterView(View.world);
        Loop.Scenes.Get<WorldView>()!.MapScroll.Offset = new(2350, 0);
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        Ui.Click("Tombstone/TombstoneButton02");
        Until(() => Loop.Scenes.Get<TombStoneOfTheDead>() is { Chosen.Active: true }, "the tombstone view", step: 0.1f);
        Seconds(0.5f);
    }
}
