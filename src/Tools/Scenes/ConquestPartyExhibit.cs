/*
 * Shows a conquest party of five by feeding made-up server messages to the game's own handlers.
 * After the sign-in, Open connects the party manager, gives it the room data and goes to the
 * conquest screen, or to the main screen for square=yes. Show runs when the lobby scene has loaded
 * and opens panels or plays signals, results and the party's end on top. The order matters: the
 * room data must be in place before the screens appear, and Show needs the view that it looks up.
 */
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the screens and the map of a sample conquest party. The party exists only in this game,
/// not on the server.
/// </summary>
public sealed class ConquestPartyExhibit : Exhibit
{
    /// <summary>
    /// The four members besides the player. Open puts the player in front of them, which makes
    /// five, the length of the fixed ready list.
    /// </summary>
    static readonly IReadOnlyList<(string Name, string Company, int Marches, int[] Five)> others =
        [("TomThimble", "Lanterns", 128, [36, 28, 19, 35, 49]), ("雨やどり", "", 64, [10, 22, 16, 5, 57]),
            ("LunaTorcida", "LaSobremesa", 41, [18, 62, 54, 46, 34]), ("호박전", "", 12, [27, 29, 11, 51, 4])];

    public override string About =>
        "a party of the conquest mode: left=1104 (remaining seconds; without it, the room where players wait) ready=yes (all players) asked=NAME (an invited player who has not answered) waits=yes (until friends can be invited) place=2 (opens its details) fight=yes (a battle and its result) panel=Macro, Box, Record, Buff or Invite, member=1 signal=3 (a call for help there) told=2 (a result from there) paid=7 (the end after so many victories) exile=yes (the leader has ended it) square=yes (the notice on the main screen) cut=yes (without a connection) tap=TopBar/BackButton";

    public override float Moment => 6;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        bool isReady = settings.Text("ready") != "";
        // An empty place in the lineup becomes id 0, so the array keeps its positions.
        int[] own = [.. LineupManager.Instance.GetLineup(LineupManager.KIND.CONQUEST, completed: false)!.Select(hero =>
            hero?.ID ?? 0)];
        var all = others.Prepend((UserData.Instance.Nickname ?? "", "", 96, own)).ToArray();
        // The server doesn't know this party: its reply to a login would end the party.
        Nets.CONQUEST.SocketLoginAction = delegate { };
        ConquestPartyManager.Instance.ConnectSocket();
        // The lists run in parallel: entry i of each describes member i, with the player at 0.
        // Without ready=yes, members 0 and 3 are the ones not ready. An empty left gives null, the
        // waiting room, rather than 0 seconds.
        ConquestPartyManager.Instance.ChangeRoomData(new()
        {
            rank = 2,
            master = "TomThimble",
            left = settings.Text("left") == "" ? null : (int)settings.Number("left"),
            nickname = [.. all.Select(one => one.Item1)],
            clanname = [.. all.Select(one => one.Item2)],
            contribute = [.. all.Select(one => one.Item3)],
            line_up = [.. all.Select(one => one.Item4)],
            line_up_skin = [.. all.Select(_ => new int[5])],
            ready = [isReady, true, true, isReady, true],
            connect = [.. all.Select(_ => true)],
            waits = settings.Text("waits") != "",
            asked = settings.Text("asked").Split(',', StringSplitOptions.RemoveEmptyEntries),
        });
        ScriptedTaps.Follow(loop, settings);
        // Closes the connection after the room data has arrived, so the screens show a party that
        // has lost its connection, not a missing party.
        if (settings.Text("cut") != "") Nets.CONQUEST.Close();
        if (settings.Text("square") != "")
        {
            // This branch returns before the handler below is registered, so settings that Show
            // reads, such as place or panel, have no effect here.
            GameMaster.Instance.SceneToUIFlow(View.main);
            return;
        }
        GameMaster.Instance.SceneToConquestMain();
        GameMaster.Instance.SceneLoaded += scene =>
        {
            if (scene == GameMaster.SceneType.UIFLOW) ExhibitSignIn.RunOrQuit(() => Show(settings));
        };
    });

    static void Show(Settings settings)
    {
        var view = UIViewManager.Instance.GetUIView(View.conquest_main)!.Object.Get<ConquestMainView>()!;
        if (settings.Number("place") is > 0 and var place) view.StageDetail.init((int)place);
        if (settings.Text("fight") != "") GameMaster.Instance.SceneToConquest();
        // An empty text doesn't parse, so without this setting no panel is opened.
        if (Enum.TryParse(settings.Text("panel"), out ConquestRightPanel.PanelDivision panel))
            view.RightPanel.Open(panel);
        // Signals, results and the end are built here and passed to their own Succeeded, the same
        // step that a message would go through, so no server has to send them.
        if (settings.Number("signal") is > 0 and var called)
            new ConquestSignal { nickname = "TomThimble", place = (int)called, signal = 2 }.Succeeded();
        // Two results for one place show both outcomes: LunaTorcida wins and the other member
        // loses.
        if (settings.Number("told") is > 0 and var told)
            foreach (string name in (string[])["LunaTorcida", "雨やどり"])
                new ConquestRecord { nickname = name, place = (int)told, won = name == "LunaTorcida" }.Succeeded();
        // The gold follows from the victories at 600 each, so paid=7 gives 4,200. The exile
        // setting is read here and has no effect without paid.
        if (settings.Text("paid") != "")
            new ConquestExit { won = (int)settings.Number("paid"), r_gold = (int)settings.Number("paid") * 600,
                exile = settings.Text("exile") != "" }.Succeeded();
        if (settings.Number("member") is > 0 and var member) view.OnClickMember((int)member);
    }
}
