namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Views and popups open without flicker: nothing is at its final place before it slides in, disappears for a moment,
/// or shows sample data until the server has answered. <c>PLACES=all</c> records more players and other scenes.
/// </summary>
public sealed class FirstPictureTests : NavigationBed
{
    /// <summary>Seconds that the server takes to answer, and for which each screen is recorded after that.</summary>
    const float ReplySeconds = 0.25f, RecordedSeconds = 1.4f;

    static readonly bool isWhole = Environment.GetEnvironmentVariable("PLACES") == "all";

    /// <summary>Scenes with battles. Their gauges and effects come and go at any time.</summary>
    static readonly IReadOnlyList<string> battles = ["battle", "league", "defence", "summon", "conquest", "battlehud"];

    readonly List<string> faults = [];
    MotionRecorder? recorder;
    FakeServer? proxy;

    static IEnumerable<string> Players => isWhole ? ["OwlAtNoon", "MuddyBoots", "Pockets"] : ["OwlAtNoon"];

    static IEnumerable<string> Scenes => isWhole ? ReachTests.Ways.Keys.Except(battles) : ["conquestparty"];

    [SetUp]
    public void Begin()
    {
        (recorder, proxy) = (null, null);
        faults.Clear();
    }

    [TestCaseSource(nameof(Players))]
    public async Task Views_and_popups_open_without_flicker(string player)
    {
        SignInAs(player);
        await using var server = proxy = new FakeServer { ForwardTo = Server.Address, KeepsHost = true };
        EnterView(View.main);
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        foreach (var path in ViewPaths)
        {
            Record($"{path.View}", () => Lobby.PushView(path.View, path.Data));
            foreach (string button in path.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                if (new ScreenReader(Loop).Find(button) is not { IsUsable: true } control) break;
                Record($"{path.View} {button}", () => Ui.Click(control.Object));
            }
            PopupManager.Instance.ClosePopup(); // The popup for the new league season may be open.
            TutorialManager.Instance.close(immediately: true);
            Record($"{path.View} back", Lobby.GoMain);
        }
        foreach (var kind in Popups)
        {
            Record($"{kind}", () => UIPopupManager.GET_POPUP(kind)!.Active = true);
            Record($"{kind} back", () => PopupManager.Instance.ClosePopup());
        }
        Assert.That(faults, Is.Empty, string.Join('\n', faults));
    }

    [TestCaseSource(nameof(Scenes))]
    public void Panels_elsewhere_open_without_flicker(string scene)
    {
        SignInAs("OwlAtNoon");
        // Scenes that press buttons do so while everything is still moving.
        foreach (string way in ReachTests.Ways[scene])
        {
            if (way.Contains("tap=", StringComparison.Ordinal)) continue;
            var settings = new Settings();
            foreach (string option in way.Split(' ', StringSplitOptions.RemoveEmptyEntries)) settings.Add(option);
            Gallery.Open(); // Closes the scene before.
            Frame();
            var shown = Gallery.Start(Loop, settings).Open(scene);
            Until(() => GameMaster.Instance.isLoadingComplete, "the scene");
            SecondsOnline(0.1f);
            recorder = new(Ui);
            for (float left = shown.Moment + 1; left > 0; left--) SecondsOnline(1);
            // These scenes set sample data themselves.
            Add($"{scene} {way}",
                recorder.FindFaults().Where(static fault => !fault.StartsWith("shows", StringComparison.Ordinal)));
        }
        Assert.That(faults, Is.Empty, string.Join('\n', faults));
    }

    /// <summary>Runs the game with 60 pictures a second, as a window does.</summary>
    protected override void Frame()
    {
        for (int i = 0; i < 2; i++)
        {
            Loop.Advance(FrameTime / 2);
            if (Loop.View.IsCovered) Loop.Advance(0);
            Draw();
            Loop.View.PictureCount++;
            recorder?.AddPicture();
        }
    }

    /// <summary>Records what follows an act of the player.</summary>
    void Record(string place, Action act)
    {
        WaitForReplies();
        recorder = new(Ui);
        proxy!.ReplyGate = new();
        act();
        Seconds(ReplySeconds);
        proxy.ReplyGate.SetResult();
        SecondsOnline(RecordedSeconds);
        Add(place, recorder.FindFaults());
        recorder = null;
        Settle();
    }

    void Add(string place, IEnumerable<string> found) => faults.AddRange(found.Select(fault => $"{place} | {fault}"));
}
