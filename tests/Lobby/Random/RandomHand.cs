using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Chooses the steps of a random player. He follows one plan after the other, and does something else now and then.
/// Without a plan, he prefers controls that he has rarely pressed. Others explore the game without any plans.
/// </summary>
/// <param name="plans">See <see cref="PlayerPlans"/>.</param>
/// <param name="isImpatient">Whether each click is a double or triple one. Some players do so anyway.</param>
/// <param name="isInterrupting">
/// Whether the player does something else soon after each step of a plan, while the game still reacts to it.
/// </param>
/// <param name="memory">If given, the player prefers controls that no player has pressed yet. Null for others.</param>
sealed class RandomHand(int seed, Vector2 screen, string[][] plans, bool isImpatient, bool isInterrupting = false,
    PressMemory? memory = null)
{
    /// <summary>Seconds after a step of a plan at which the player interrupts it.</summary>
    static readonly float[] moments = [0.03f, 0.1f, 0.2f, 0.35f, 0.6f, 1, 1.7f, 3];

    /// <summary>One in so many players makes a double click on each control.</summary>
    const int Impatient = 5;

    /// <summary>One in so many players has a bad line.</summary>
    const int BadLine = 7;

    const int StepsPerSize = 100; // Average number of steps until the player changes the size of the window.

    /// <summary>Sizes of the window. The last one is the usual one.</summary>
    static readonly string[] sizes = ["1024 768", "1920 820", "1280 720"];

    /// <summary>Texts that players write into text fields.</summary>
    static readonly string[] texts =
    [
        "Hello", "12", "おはよう", "{a} <b>b</b> <color=#f00>", "\"'; --", " ",
        string.Concat(Enumerable.Repeat("Somebody with a shield goes first, and the others stay behind. ", 5)),
    ];

    /// <summary>How often the player looks for a control of his plan before he gives up the plan.</summary>
    const int Looks = 4;

    /// <summary>
    /// Notches by which the player turns the wheel at most to look for something in a long list or on the map.
    /// </summary>
    const int Turns = 40;

    /// <summary>One in so many steps is a random click instead of the next step of the plan.</summary>
    const int Whim = 16;

    /// <summary>
    /// Average number of steps after a plan until the player returns to the main view for the next one.
    /// </summary>
    const int Strolling = 6;

    /// <summary>Longest time in seconds by which the server replies late.</summary>
    const float LongestDelay = 2.9f;

    const int LongestOutage = 60; // Seconds. After 25, the game asks the player whether to go on trying.

    /// <summary>
    /// Faults of the connection that can disturb the next request. Each reply can be late, see <see cref="delay"/>.
    /// </summary>
    static readonly LineFault[] faults =
        [LineFault.Undelivered, LineFault.ReplyLost, LineFault.ReplyCut, LineFault.Silence];

    readonly Random dice = new(seed);

    /// <summary>Whether requests are often disturbed.</summary>
    readonly bool hasBadLine = seed % BadLine == 0;

    readonly Dictionary<string, int> pressed = [];
    readonly Queue<string> plan = [];
    int begun, looks;
    bool isInterruptionDue, isTyping;

    /// <summary>Number of the present plan. The player often tries it again.</summary>
    int chosen = seed % plans.Length;

    float delay = (seed % 4) switch { 0 => 0, 1 => 0.3f, 2 => 1, _ => LongestDelay };

    /// <param name="controls">All usable controls.</param>
    /// <param name="read">Those that the player has had time to read.</param>
    public PlayerStep Next(List<Control> controls, List<Control> read)
    {
        if (dice.Next(20) == 0)
            delay = dice.Next(3) switch { 0 => 0, 1 => 0.3f, _ => Round(dice.NextSingle() * LongestDelay) };
        float pause = dice.Next(10) switch { < 3 => 0.1f, < 7 => 0.6f, _ => 3 };
        if (isInterruptionDue)
        {
            isInterruptionDue = false;
            return Interrupt();
        }
        if (dice.Next(hasBadLine ? 8 : 40) == 0)
            return dice.Next(8) == 0
                ? new(PlayerAct.Outage, $"{dice.Next(5, LongestOutage)}", 0.1f, delay)
                : new(PlayerAct.Fault, $"{faults[dice.Next(faults.Length)]}", 0.1f, delay);
        if (dice.Next(StepsPerSize) == 0) return new(PlayerAct.Resize, sizes[dice.Next(sizes.Length)], pause, delay);
        if (memory != null && dice.Next(Whim) > 0) return Explore();
        if (dice.Next(Whim) > 0 && FollowPlan() is { } planned)
        {
            isInterruptionDue = isInterrupting && planned.Act == PlayerAct.Tap && dice.Next(3) > 0;
            return isInterruptionDue ? planned with { Pause = moments[dice.Next(moments.Length)] } : planned;
        }
        switch (dice.Next(100))
        {
            case < 4: return new(PlayerAct.Escape, "", pause, delay);
            case < 6: return new(PlayerAct.Home, "", pause, delay);
            case < 8: return new(PlayerAct.Wheel, $"{Place()} {dice.Next(-3, 4)} 0", pause, delay);
            case < 10: return new(PlayerAct.Drag, $"{Place()} {Place()}", pause, delay);
            case < 30
                when BattleContext.IsOpen
                    && !controls.Exists(static control =>
                        $"{control}".StartsWith("ResultUI/", StringComparison.Ordinal)):
                return new(PlayerAct.Watch, "", pause, delay);
            case 16 or 17 when !BattleContext.IsOpen: return new(PlayerAct.Reopen, "", pause, delay);
            case 14 when dice.Next(10) == 0: return new(PlayerAct.Sleep, $"{dice.Next(10, 400)}", 3, delay);
            case 15 when dice.Next(10) == 0: return new(PlayerAct.Restart, "", pause, delay);
        }
        if (Choose(read.FindAll(static control => !LeavesGame(control))) is not { } control)
            return new(PlayerAct.Escape, "", pause, delay);
        return Press(control);

        PlayerStep Explore()
        {
            if (isTyping)
            {
                isTyping = false;
                return new(PlayerAct.Type, texts[dice.Next(texts.Length)], pause, delay);
            }
            if (BattleContext.IsOpen && dice.Next(4) == 0) return new(PlayerAct.Watch, "", pause, delay);
            var control = memory!.Choose(controls, read.FindAll(static control => !LeavesGame(control)), dice);
            if (control == null) return new(dice.Next(2) == 0 ? PlayerAct.Escape : PlayerAct.Watch, "", 3, delay);
            isTyping = control.Object.Get<TextInput>() != null;
            return Press(control);
        }

        PlayerStep Interrupt() => dice.Next(20) switch
        {
            < 11 => new(PlayerAct.Escape, "", pause, delay),
            < 13 => new(PlayerAct.Drag, $"{Place()} {Place()}", pause, delay),
            < 15 => new(PlayerAct.Close, "", pause, delay),
            < 17 => new(PlayerAct.Sleep, "1", 3, delay),
            _ => new(PlayerAct.Home, "", pause, delay),
        };

        PlayerStep Press(Control control)
        {
            int number = controls.TakeWhile(one => one != control).Count(one => $"{one}" == $"{control}");
            var act = dice.Next(16) switch
            {
                < 3 => PlayerAct.DoubleTap,
                3 => PlayerAct.TripleTap,
                var roll when isImpatient || seed % Impatient == 0 =>
                    roll % 3 == 0 ? PlayerAct.TripleTap : PlayerAct.DoubleTap,
                _ => PlayerAct.Tap,
            };
            return new(act, number == 0 ? $"{control}" : $"{control}[{number}]", pause, delay);
        }

        PlayerStep? FollowPlan()
        {
            if (plan.Count == 0 && !BeginPlan())
                return dice.Next(Strolling) == 0 ? new(PlayerAct.Home, "", pause, delay) : null;
            string next = plan.Peek();
            if (next == PlayerPlans.SlowServer)
            {
                plan.Dequeue();
                delay = LongestDelay;
                return FollowPlan();
            }
            if (Enum.TryParse(next.Split(' ')[0], out PlayerAct act))
            {
                plan.Dequeue();
                return new(act, next[$"{act}".Length..].Trim(), pause, delay);
            }
            string aim = next.TrimEnd(PlayerPlans.Optional);
            if (Choose(read.FindAll(control => $"/{control}".Contains(aim, StringComparison.Ordinal))) is { } control)
            {
                plan.Dequeue();
                looks = 0;
                return Press(control);
            }
            looks++;
            if (looks == 1) return new(PlayerAct.Wait, "1", pause, delay);
            if (aim != next)
            {
                plan.Dequeue();
                looks = 0;
                return FollowPlan();
            }
            if (looks > Looks)
            {
                plan.Clear();
                looks = 0;
                return new(PlayerAct.Home, "", pause, delay);
            }
            return Choose(read.FindAll(IsInTheWay)) is { } obstacle ? Press(obstacle)
                : new(PlayerAct.Wheel,
                    string.Create(CultureInfo.InvariantCulture,
                        $"{screen.X / 2} {screen.Y / 2} {dice.Next(-Turns, Turns)} 0"), pause, delay);
        }

        bool BeginPlan()
        {
            if (!read.Exists(static control => $"{control}".StartsWith("MainViews/", StringComparison.Ordinal)))
                return false;
            if (begun++ > 0 && dice.Next(2) == 0) chosen = dice.Next(plans.Length);
            foreach (string aim in plans[chosen]) plan.Enqueue(aim);
            return true;
        }
    }

    /// <summary>Whether it closes a popup, a reward or a message that lies over the screen.</summary>
    static bool IsInTheWay(Control control) =>
        control.Object.Name is "Ok" or "Close" or "Leave" or "Okbutton"
        || $"{control}".EndsWith("PopupReward/Back", StringComparison.Ordinal);

    Control? Choose(List<Control> controls)
    {
        if (controls.Count == 0) return null;
        float[] weights = [.. controls.Select(control =>
            (control.IsLit || control.IsMarked ? 3f : 1) / (1 + pressed.GetValueOrDefault($"{control}")))];
        float at = dice.NextSingle() * weights.Sum();
        int chosen = Array.FindIndex(weights, weight => (at -= weight) <= 0);
        var control = controls[Math.Max(0, chosen)];
        pressed[$"{control}"] = pressed.GetValueOrDefault($"{control}") + 1;
        return control;
    }

    string Place() =>
        string.Create(CultureInfo.InvariantCulture,
            $"{Round(dice.NextSingle() * screen.X)} {Round(dice.NextSingle() * screen.Y)}");

    static float Round(float value) => MathF.Round(value, 1);

    /// <summary>Whether it closes the game.</summary>
    static bool LeavesGame(Control control) =>
        $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal)
        || $"{control}" == "popupError/Sheet/Answers/No";
}
