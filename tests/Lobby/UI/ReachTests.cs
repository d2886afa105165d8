/*
 * Opens one place of the game after another and gathers the controls that a touch on them doesn't
 * reach. One test walks through the lobby's views and popups with several accounts; the other
 * opens the scenes in Ways through the Gallery, once for each set of options. Both pass through
 * Look, which asks a new ScreenReader about the current screen. Findings collect in a shared set
 * that is checked only at the end, so that one run lists the faults of all places visited.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Every usable control gets the touches on it, in all views, panels, popups and battle displays.</summary>
public sealed class ReachTests : NavigationBed
{
    /// <summary>
    /// Scenes of panels and battle displays that <see cref="NavigationBed.ViewPaths"/> don't lead to.
    /// </summary>
    internal static IReadOnlyDictionary<string, string[]> Ways { get; } = new Dictionary<string, string[]>
    {
        ["gamestart"] = ["", "tap=eng"],
        ["lobby"] = ["view=league", "view=league tap=Signs/RankList", "view=league tap=Signs/Rules",
            "view=league tap=Signs/Analysis"],
        ["worldmap"] = ["open=tale", "open=finds", "open=favour", "open=porch", "open=night", "open=board",
            "open=endings", "open=company", "told=15"],
        ["hero"] = ["", "tap=Upgrade", "tap=Skin", "tap=Spray", "show=advice", "tap=Friend/Dazo"],
        ["relaystation"] = ["touch=receipt", "touch=receipt turned=yes", "touch=guest", "touch=pass", "touch=snack"],
        ["equipment"] = ["of=Item tap=ToChips", "of=Mod tap=ToChips,DivisionButton1,Row0,Row0", "of=Item data=5",
            "of=Mod data=5,2"],
        ["treasureship"] = ["", "board=list", "board=help", "board=mod"],
        ["event"] = [.. EventExhibit.Kinds.Select(kind => $"event={(int)kind} state=ripe")],
        ["attendance"] = [""],
        ["history"] = [""],
        ["reveal"] = ["with=hero", "with=mod"],
        ["chat"] = ["", "show=phrases", "show=thing", "battle=yes"],
        ["messagebox"] = ["box=0", "box=3", "box=6"],
        ["warisland"] = ["page=defence", "page=summon"],
        ["conquestparty"] = ["", "panel=Invite", "member=1",
            .. new[] { "", " place=2", " panel=Macro", " panel=Record", " panel=Buff" }.Select(more =>
                $"left=1104{more}")],
        ["battle"] = ["stage=1-1"],
        ["league"] = ["", "mode=tombstone"],
        ["defence"] = [""],
        ["summon"] = [""],
        ["conquest"] = [""],
        ["battlehud"] = ["", "open=settings", "open=hero", "open=windows", "open=doze"],
        ["result"] = ["", "end=lost", "open=dress", "open=cards", "open=Item", "of=league", "of=friendly", "of=bridge"],
    };

    /// <summary>
    /// Each entry begins with its place. A control found twice at one place counts once, but at two
    /// places it is listed twice.
    /// </summary>
    readonly HashSet<string> wrong = [];

    /// <summary>
    /// Makes each key of Ways a test case of its own.
    /// </summary>
    static IEnumerable<string> Scenes => Ways.Keys;

    /// <summary>
    /// NUnit by default uses one instance for all cases, so findings of an earlier case would
    /// otherwise fail the later ones.
    /// </summary>
    [SetUp]
    public void Open() => wrong.Clear();

    [TestCase("MuddyBoots")] // A beginner without a clan.
    [TestCase("OwlAtNoon")]
    [TestCase("Pockets")]
    public void All_controls_in_views_and_popups_can_be_touched(string account)
    {
        SignInAs(account);
        Gallery.Open("lobby");
        // The view manager can be open while loading still goes on, so both conditions are
        // awaited.
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        // Messages still open would lie over the controls and be reported as faults of the square.
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        LookInGame("square");
        // The added path has two taps, first Tabs/Row/Research and then Cloth/111, since Taps is
        // split at spaces.
        foreach (var path in ViewPaths.Append(new(View.clan, null, "Tabs/Row/Research Cloth/111", 1)))
        {
            Lobby.PushView(path.View, path.Data);
            Settle();
            LookInGame($"{path.View} {path.Data}");
            foreach (string button in path.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                // What a path offers can depend on the account. If a control is missing or
                // unusable, the path ends here without a finding, because the taps after it build
                // on this one.
                if (new ScreenReader(Loop).Find(button) is not { IsUsable: true } control) break;
                Ui.Click(control.Object);
                Settle();
                LookInGame($"{path}");
            }
            PopupManager.Instance.ClosePopup(); // The popup for the new league season may be open.
            // Returning to the main view gives the next path the same starting point, however deep
            // this one went.
            Lobby.GoMain();
            Settle();
        }
        foreach (var kind in Popups)
        {
            // Popups are activated directly, without the clicks that lead to them in the game, and
            // closed again before the next one covers them.
            UIPopupManager.GET_POPUP(kind)!.Active = true;
            Settle();
            LookInGame($"{kind}");
            PopupManager.Instance.ClosePopup();
            Settle();
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    [TestCaseSource(nameof(Scenes))]
    public void All_controls_elsewhere_can_be_touched(string scene)
    {
        SignInAs("OwlAtNoon");
        foreach (string way in Ways[scene])
        {
            var settings = new Settings();
            // "view=league tap=Signs/RankList" becomes two options. An empty way adds none and
            // opens the scene as it is by default.
            foreach (string option in way.Split(' ', StringSplitOptions.RemoveEmptyEntries)) settings.Add(option);
            Gallery.Open(); // Closes the scene before.
            Frame();
            var shown = Gallery.Start(Loop, settings).Open(scene);
            // Waits at least one second longer than the moment that the scene asks for, in whole
            // seconds: a moment of 2.5 starts at 3.5 and gives four rounds. Replies are awaited
            // before each second, so that what they bring can still be shown.
            for (float left = shown.Moment + 1; left > 0; left--)
            {
                WaitForReplies();
                Seconds(1);
            }
            // Calls Look rather than LookInGame, since buttons without a function are expected in
            // these samples.
            Look($"{scene} {way}");
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    /// <summary>Also reports buttons without a function, which the samples of <see cref="Ways"/> contain.</summary>
    void LookInGame(string place)
    {
        Look(place);
        foreach (var control in new ScreenReader(Loop).Controls().Where(control => control.IsDead))
            wrong.Add($"{place} | {control}: nothing happens");
    }

    void Look(string place)
    {
        foreach (string one in new ScreenReader(Loop).FindUnreachable()) wrong.Add($"{place} | {one}");
    }
}
