using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Presses random controls without reading or waiting: in all views, during upgrades and purchases, and in battles, which are also paused. A normal
/// run makes a few hundred presses. <c>TOUCHES=30000 dotnet test tests/Lobby --filter TouchTests</c> makes 30,000, with each of three seeds.
/// </summary>
public sealed class TouchTests : RoutineBed
{
    /// <summary>Presses before another view is opened.</summary>
    const int TouchesPerView = 40;

    static readonly int whole = int.TryParse(Environment.GetEnvironmentVariable("TOUCHES"), CultureInfo.InvariantCulture, out int number) ? number : 0;

    static IEnumerable<int> Seeds =>
        int.TryParse(Environment.GetEnvironmentVariable("HAND"), CultureInfo.InvariantCulture, out int hand) ? [hand] : whole > 0 ? [1, 2, 3] : [1];

    Random hand = new();

    [TestCaseSource(nameof(Seeds))]
    public async Task Random_touches_never_break_or_block_the_game_and_server_and_game_agree(int seed)
    {
        await StartTutorial("eng", seed, Accounts);
        Change(UserData.Instance.Nickname!, static account =>
        {
            var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
            InventoryBed.FillInventory(account);
            (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
        });
        GameEnd.DestorySingletonAndGameStart(false);
        Seconds(0.1f);
        WaitUntilIdle();
        hand = new(seed);
        for (int touches = 0; touches < Math.Max(whole, 10 * TouchesPerView); touches += TouchesPerView)
        {
            FreeAndReturn();
            Seconds(6); // Wait for upgrades that are still being applied.
            var kept = Change(UserData.Instance.Nickname!, static _ => { });
            // The server begins a new day only with the first request, so the two sides differ until then.
            bool isNewDay = kept.Today.Date < DateOnly.FromDateTime(Loop.Clock.Utc);
            if (!isNewDay) Assert.That(AccountComparison.Differences(kept), Is.Empty, Way);
            OpenRandomView();
            for (int i = 0; i < TouchesPerView; i++) TouchRandom();
            if (whole > 0 && touches % 1000 == 0) Note($"{seed}: {touches} touches");
        }
    }

    /// <summary>Returns to the main view. Whatever blocks the way must disappear within a few tries.</summary>
    void FreeAndReturn()
    {
        for (int tries = 0; ; tries++)
            try
            {
                Seconds(1);
                for (int boxes = 0; boxes < 9 && (HandleInterruption() || BattleContext.IsOpen && PopupManager.Instance.ClosePopup()); boxes++) Seconds(0.5f);
                Until(() => GameMaster.Instance.isLoadingComplete && (!BatterySavingManager.Instance.IsDark || Ui.Reaches("Wake/Icon")),
                    $"the battle can be continued: {Way}", step: 0.2f);
                if (BatterySavingManager.Instance.IsDark) Ui.Drag("Wake/Icon", new(-400, 0));
                if (BattleContext.IsOpen && BattleContext.Clock.isPause) BattleContext.Display.ClickPauseButton();
                for (int i = 0; i < 30 && BallSeries.IsOn; i++) StopOpening();
                ReturnToMainView();
                return;
            }
            catch (InvalidOperationException) when (tries < 9)
            {
                Seconds(2);
            }
    }

    /// <summary>Otherwise the remaining balls would be opened one after the other for an hour.</summary>
    void StopOpening()
    {
        Ui.Press(Key.Back);
        Seconds(1);
    }

    /// <summary>Opens the view for the next presses.</summary>
    void OpenRandomView()
    {
        string[] way = hand.Next(10) switch
        {
            0 or 1 => ["Shelf/Row/Heroes"],
            2 => ["Station"],
            3 => ["Middle/World", "BattleButton"],
            4 => ["League", "BattleButton"],
            5 => ["WarislandButton", "Entrances/Defence", "BattleButton"],
            6 => ["WarislandButton", "Entrances/Summon", "BattleButton"],
            _ => [],
        };
        foreach (string button in way)
        {
            if (ScreenReader.Find(button) is not { IsUsable: true } control) return;
            Step(button);
            Tap(control);
            Seconds(1.5f);
        }
        if (way is ["Shelf/Row/Heroes"]) UpgradeTwoHeroes();
    }

    /// <summary>Upgrades two heroes right after each other, and sometimes starts a battle at once.</summary>
    void UpgradeTwoHeroes()
    {
        for (int i = 0; i < 2; i++)
        {
            PressRandom(all => all.FindAll(control => control.Object.Get<HeroFace>() != null));
            foreach (string button in (string[])["Upgrade", "RankUp", "Apply"]) PressRandom(all => all.FindAll(control => control.Object.Name == button));
        }
        if (hand.Next(2) > 0) GameMaster.Instance.SceneToWorldWithQuestion();
    }

    void TouchRandom()
    {
        switch (hand.Next(30))
        {
            case 0: Step("back"); Ui.Press(Key.Back); break;
            case 1 or 2 when ScreenReader.Find("Menu/Pause") is { IsUsable: true } pause: Step("pause"); Tap(pause); break;
            case 3: Ui.Pointer.Move(Anywhere()); Ui.Pointer.Wheel(hand.Next(-3, 4)); break;
            case 4: Drag(Anywhere(), Anywhere()); break;
            default: PressRandom(all => all); break;
        }
        Seconds(hand.Next(10) switch { < 5 => 0.05f, < 9 => 0.4f, _ => 3 });
        Time.Reach(Loop.Clock.Utc);
        if (Faults.Count > 0) Assert.Fail($"{Faults[0].Text}\n{Faults[0].Trace}\n{Way}");
    }

    Vector2 Anywhere() => new(hand.NextSingle() * Ui.Size.X, hand.NextSingle() * Ui.Size.Y);

    void PressRandom(Func<List<Control>, List<Control>> which)
    {
        var all = which(ScreenReader.Controls().FindAll(control => control.IsUsable && !LeavesGame(control)));
        if (all.Count == 0) return;
        var control = all[hand.Next(all.Count)];
        Step(control.Object.Name);
        Ui.Pointer.Down(control.At);
        Ui.Pointer.Up(control.At);
        Seconds(0.05f);
    }

    void Drag(Vector2 from, Vector2 to)
    {
        Step("drag");
        Ui.Pointer.Down(from);
        Ui.Pointer.Move(to);
        Seconds(0.1f);
        Ui.Pointer.Up(to);
    }

    /// <summary>Whether it closes the game or signs out.</summary>
    static bool LeavesGame(Control control) => control.Object.GetAbove<SettingAccount>() != null || $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal);
}
