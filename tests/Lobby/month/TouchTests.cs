using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Somebody who reads nothing, waits for nothing and touches whatever there is: in all screens, over raises and purchases, and in battles, which he
/// pauses. A few touches each time; <c>TOUCHES=30000 dotnet test tests/Lobby --filter TouchTests</c> makes so many, with three hands.
/// </summary>
public sealed class TouchTests : HabitBed
{
    /// <summary>So many touches, and he goes elsewhere.</summary>
    const int Visit = 40;

    static readonly int whole = int.TryParse(Environment.GetEnvironmentVariable("TOUCHES"), CultureInfo.InvariantCulture, out int number) ? number : 0;

    static IEnumerable<int> Seeds =>
        int.TryParse(Environment.GetEnvironmentVariable("HAND"), CultureInfo.InvariantCulture, out int hand) ? [hand] : whole > 0 ? [1, 2, 3] : [1];

    Random hand = new();

    [TestCaseSource(nameof(Seeds))]
    public async Task Whatever_is_touched_nothing_breaks_or_locks_and_both_sides_know_the_same(int seed)
    {
        await Arrive("eng", seed, Accounts);
        Change(UserData.Instance.Nickname!, static account =>
        {
            var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
            BagBed.Enrich(account);
            (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
        });
        GameEnd.DestorySingletonAndGameStart(false);
        Seconds(0.1f);
        Rest();
        hand = new(seed);
        for (int touches = 0; touches < Math.Max(whole, 10 * Visit); touches += Visit)
        {
            ComeHome();
            Seconds(6); // Whoever is still to be raised.
            var kept = Change(UserData.Instance.Nickname!, static _ => { });
            bool isNewDay = kept.Today.Date < DateOnly.FromDateTime(Loop.Clock.Utc); // The server's begins with the first request.
            if (!isNewDay) Assert.That(Agreement.Differences(kept), Is.Empty, Way);
            Choose();
            for (int i = 0; i < Visit; i++) TouchAnything();
            if (whole > 0 && touches % 1000 == 0) Note($"{seed}: {touches} touches");
        }
    }

    /// <summary>Whatever lies over his way goes in a moment; what stays has locked him in.</summary>
    void ComeHome()
    {
        for (int tries = 0; ; tries++)
            try
            {
                Seconds(1);
                for (int boxes = 0; boxes < 9 && (Listen() || BattleContext.IsOpen && PopupManager.Instance.ClosePopup()); boxes++) Seconds(0.5f);
                Until(() => GameMaster.Instance.isLoadingComplete && (!BatterySavingManager.Instance.IsDark || Ui.Reaches("Wake/Icon")),
                    $"he can wake: {Way}", step: 0.2f);
                if (BatterySavingManager.Instance.IsDark) Ui.Drag("Wake/Icon", new(-400, 0));
                if (BattleContext.IsOpen && BattleContext.Clock.isPause) BattleContext.Display.ClickPauseButton();
                for (int i = 0; i < 30 && BallSeries.IsOn; i++) StopOpening();
                GoHome();
                return;
            }
            catch (InvalidOperationException) when (tries < 9)
            {
                Seconds(2);
            }
    }

    /// <summary>One ball after the other would open by itself for an hour.</summary>
    void StopOpening()
    {
        Ui.Press(Key.Back);
        Seconds(1);
    }

    /// <summary>Where he spends his next touches.</summary>
    void Choose()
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
            if (Eye.Find(button) is not { IsUsable: true } control) return;
            Step(button);
            Tap(control);
            Seconds(1.5f);
        }
        if (way is ["Shelf/Row/Heroes"]) RaiseTwo();
    }

    /// <summary>Two heroes right after each other, and off into a battle.</summary>
    void RaiseTwo()
    {
        for (int i = 0; i < 2; i++)
        {
            Hit(all => all.FindAll(control => control.Object.Get<HeroFace>() != null));
            foreach (string button in (string[])["Upgrade", "RankUp", "Apply"]) Hit(all => all.FindAll(control => control.Object.Name == button));
        }
        if (hand.Next(2) > 0) GameMaster.Instance.SceneToWorldWithQuestion();
    }

    void TouchAnything()
    {
        switch (hand.Next(30))
        {
            case 0: Step("back"); Ui.Press(Key.Back); break;
            case 1 or 2 when Eye.Find("Menu/Pause") is { IsUsable: true } pause: Step("pause"); Tap(pause); break;
            case 3: Ui.Pointer.Move(Anywhere()); Ui.Pointer.Wheel(hand.Next(-3, 4)); break;
            case 4: Drag(Anywhere(), Anywhere()); break;
            default: Hit(all => all); break;
        }
        Seconds(hand.Next(10) switch { < 5 => 0.05f, < 9 => 0.4f, _ => 3 });
        Time.Reach(Loop.Clock.Utc);
        if (Faults.Count > 0) Assert.Fail($"{Faults[0].Text}\n{Faults[0].Trace}\n{Way}");
    }

    Vector2 Anywhere() => new(hand.NextSingle() * Ui.Size.X, hand.NextSingle() * Ui.Size.Y);

    void Hit(Func<List<Control>, List<Control>> which)
    {
        var all = which(Eye.Controls().FindAll(control => control.IsUsable && !LeadsOut(control)));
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

    /// <summary>Out of the game, or out of his account.</summary>
    static bool LeadsOut(Control control) => control.Object.GetAbove<SettingAccount>() != null || $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal);
}
