/*
 * Plays the way through the gate against a server that is started several times on one accounts
 * file. Reach, Touch and Enter let the loop run until a place or the lobby is there, and only then
 * click or check, so the steps do not depend on how long loading takes. The one long test builds
 * on itself: each return expects the name and the language chosen at the start.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The whole road from an empty folder to the lobby, and every way back, by clicks.</summary>
public sealed class GateTests : OnlineBed
{
    /// <summary>
    /// The same path for each server, so an account outlives the server that made it.
    /// </summary>
    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    /// <summary>
    /// Inside the gate this is the current place, elsewhere the scene's name, so Reach can wait for
    /// it at any time.
    /// </summary>
    string Place => Loop.Scenes.Get<GatePlaces>()?.Name ?? Loop.Scenes.Current.Name;

    static bool IsInLobby => GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW && GameMaster.Instance.isLoadingComplete;

    [Test]
    public async Task A_new_player_comes_in_by_language_promises_and_name_and_then_by_a_touch()
    {
        await ServeFrom(Accounts);
        Gallery.Open("gate");
        Reach("language");
        Ui.Click("jpn/Paper");
        Ui.Click("Ok");
        Reach("promises");
        Assert.That(Words.Of(Loop).Texts.Language, Is.EqualTo("ja"));
        Ui.Click("Sheet/Agree");
        Assert.That(Place, Is.EqualTo("promises"), "first both promises");
        Ui.Click("ToggleUse/Toggle");
        Ui.Click("ToggleInfo/Toggle");
        Ui.Click("Sheet/Agree");
        Reach("name");
        Loop.Scenes.Get<TextInput>()!.Text = "M";
        Ui.Click("CreateIdBtn");
        Assert.That(Place, Is.EqualTo("name"), "one letter is none");
        Loop.Scenes.Get<TextInput>()!.Text = "Mio";
        Ui.Click("CreateIdBtn");
        Enter("Mio");

        await OpenAgain();
        Touch();
        Enter("Mio");
        Assert.That(Words.Of(Loop).Texts.Language, Is.EqualTo("ja"));

        GameEnd.DestorySingletonAndGameStart(false); // As after a lost session.
        // Lets the restart begin; otherwise Enter could still find the old lobby and pass at once.
        Seconds(0.1f);
        Enter("Mio");

        await ServeFrom(Accounts); // It has forgotten all passwords.
        GameEnd.DestorySingletonAndGameStart(false);
        Seconds(0.1f);
        // With the passwords gone a touch is needed again, unlike after the lost session, but the
        // name is not asked for a second time.
        Touch();
        Enter("Mio");
    }

    void Reach(string place)
    {
        Until(() => Place == place, place);
        Seconds(1); // Until all has moved in.
    }

    void Touch()
    {
        Until(() => Loop.Scenes.Find("SelectServerUI")?.ActiveInScene == true, "the touch");
        Seconds(1);
        Ui.Click("SelectServerUI");
    }

    void Enter(string nickname)
    {
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        Assert.That(UserData.Instance.Nickname, Is.EqualTo(nickname));
    }

    /// <summary>The game was closed, and so was the server.</summary>
    async Task OpenAgain()
    {
        StartAgain();
        await ServeFrom(Accounts);
        Gallery.Open("gate");
    }
}
