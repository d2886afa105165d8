using System.Globalization;
using System.Reflection;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Fights battles one after the other, as a player does by clicks, and compares what he sees and hears with a
/// recording. So a test fails if something stays from the battle before, isn't updated the second time, or can't be
/// touched. The files in the folder "Displays" list what the player does, see <see cref="Do"/>. Their first line is the
/// stage that he has reached, and his lineups if they aren't the usual ones. The indented lines tell what
/// <see cref="DisplayReader"/> has found each time. What follows from the strength of the heroes is left out, so that a
/// change of balance changes few lines. <see cref="Recording"/> tells how to record them again.
/// </summary>
[InTimeZone("UTC")]
public sealed class BattleDisplayTests : BattleStartBed
{
    /// <summary>Game time in seconds until the player gives up waiting.</summary>
    const float Patience = 200;

    /// <summary>Between two records, the display is only read in some frames, to save time.</summary>
    const int FramesPerLook = 3;

    static readonly FieldInfo visualState =
        typeof(VisualDice).GetField("state", BindingFlags.Instance | BindingFlags.NonPublic)!;

    readonly List<string> lines = [];
    AdjustableDice dice = null!;
    DisplayReader? reader;
    int frames;

    [TestCase("world")]
    [TestCase("boss")]
    [TestCase("last page")]
    [TestCase("duels")]
    [TestCase("war island")]
    [TestCase("conquest")]
    [TestCase("first match")]
    [TestCase("bridge")]
    [TestCase("rematches")]
    [TestCase("series")]
    [TestCase("other heroes")]
    [TestCase("endings")]
    [TestCase("fallen heroes")]
    [TestCase("settings")]
    [TestCase("scenery")]
    [TestCase("rivals")]
    [TestCase("night")]
    [TestCase("rounds")]
    public async Task Battles_one_after_the_other_show_what_is_recorded(string name)
    {
        var recording = new Recording($"Displays/{name}.txt");
        await Begin(recording.Steps[0]);
        // Only the first difference is reported, because others may follow from it.
        recording.Check(recording.Steps.Skip(1).Select(Play).Prepend([]), most: 1);
    }

    /// <summary>
    /// Fights a battle in a new game, and in a second one after another battle. All that is visible must be the same,
    /// with all numbers.
    /// </summary>
    [TestCase("stage 8", "league")]
    [TestCase("league", "warisland_summon")]
    [TestCase("warisland_summon", "stage 8")]
    [TestCase("conquest 1", "tombstone")]
    public async Task Battle_shows_the_same_in_a_new_game_and_after_another_battle(string battle, string other)
    {
        string[][] first = await Watch(battle), second = await Watch(battle, after: other);
        foreach (var (i, (shown, now)) in first.Zip(second).Index())
            Assert.That(
                now.Except(shown).Select(thing => $"+ {thing}").Concat(shown.Except(now).Select(thing => $"- {thing}")),
                Is.Empty, $"after {i * Reaction} s");
        Assert.That(second, Has.Length.EqualTo(first.Length), "the length of the battle");
    }

    /// <summary>
    /// Starts a new game, fights a battle, and returns what is visible at each moment until its result.
    /// </summary>
    async Task<string[][]> Watch(string battle, string? after = null)
    {
        Start();
        await Begin("8-3");
        dice.FixedResult = 0.5;
        if (after != null)
            foreach (string action in (string[])[$"fight {after}", "until ResultUI/Unfinished",
                "touch ResultUI/Unfinished", "wait 6", "touch Buttons/Home"])
                Do(action);
        AwaitLobby();
        ResetVisualDice(); // A conquest chooses its battle with these random numbers.
        Command.Sent += Begun;
        Do($"fight {battle}");
        while (!BattleContext.IsOpen || BattleContext.Controller?.isStart != true) Frame();
        var seen = new List<string[]>();
        while (!Ui.Reaches("ResultUI/Unfinished"))
        {
            reader!.Look();
            seen.Add([.. reader.DescribeAll()]);
            Seconds(Reaction);
        }
        return [.. seen];

        // Loading uses random numbers in each frame, and takes a different number of frames each time. Therefore the
        // numbers begin again with the battle's first command.
        void Begun(SceneObject unit, Command.Type type, CommandParameters parameters)
        {
            if (type == Command.Type.commandBlueInfo) ResetVisualDice();
        }
    }

    void ResetVisualDice() => visualState.SetValue(Loop.VisualDice, 1UL);

    async Task Begin(string reached)
    {
        reader = null;
        await StartServer(Accounts, firstDay: reached == FirstDay, dice: dice = new());
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Change(account => Prepare(account, reached));
        DiscardDataAndSignIn();
        Gallery.Open("lobby");
        Loop.View.HasWindow = true; // Without a window, the game leaves out most of the display.
        (reader, frames) = (new(Loop), 0);
        lines.Clear();
    }

    /// <summary>Carries out an action and returns the lines that tell its effect.</summary>
    List<string> Play(string action)
    {
        lines.Add(action);
        int begun = lines.Count;
        Do(action);
        return lines[begun..];
    }

    /// <summary>Every response arrives with the next frame, so that a busy machine shows the same.</summary>
    protected override void Frame()
    {
        WaitForReplies();
        Time.Reach(Loop.Clock.Utc);
        Loop.Advance(FrameTime);
        if (++frames % FramesPerLook == 0) reader?.Look();
    }

    protected override void WaitForBackground() { }

    /// <summary>
    /// Does what a line of a recording says. "until" waits until a touch reaches the control or the battle has ended,
    /// and "see" until a text or picture is visible. "touch" without a control touches the middle of the screen. "dice"
    /// sets what the server throws, from 0 up to 1: a low number brings rewards. "skip" discards so many random numbers
    /// of the server, so that the next battle has another seed. "fights" lists the things that all battles so far have
    /// shown.
    /// </summary>
    void Do(string action)
    {
        switch (action.Split(' ', 2))
        {
            case ["fight", var battle]:
                AwaitLobby();
                StartBattle(battle);
                break;
            case ["lineup", var number]: ChooseLineup(int.Parse(number, CultureInfo.InvariantCulture)); break;
            case ["dice", var result]: dice.FixedResult = double.Parse(result, CultureInfo.InvariantCulture); break;
            case ["skip", var count]: Skip(int.Parse(count, CultureInfo.InvariantCulture)); break;
            case ["wait", var seconds]: Wait(() => false, int.Parse(seconds, CultureInfo.InvariantCulture)); break;
            case ["until", var control]:
                Wait(() => !IgnoreClicks.isOn && (Ui.Reaches(control) || Ui.Reaches("ResultUI/Unfinished")));
                break;
            case ["see", var what]: Wait(() => reader!.Shows(what)); break;
            case ["touch", var control]: Touch(() => Ui.Click(control), Ui.Reaches(control)); break;
            case ["touch"]: Touch(TouchMiddle); break;
            case ["drag", var control]: Touch(() => Ui.Drag(control, new(Ui.Size.X / 4, 0)), Ui.Reaches(control));
                break;
            case ["back"]: Touch(() => Ui.Press(Key.Back)); break;
            case ["fights"]: lines.AddRange(reader!.DescribeFights().Select(thing => $"    {thing}")); break;
            case ["tutorial"]: PlayUntil(() => IsFighting && BattleContext.Controller!.isStart, "to the match"); break;
            default: throw new FormatException($"'{action}' is no action");
        }
    }

    void Skip(int count)
    {
        while (count-- > 0) dice.Next();
    }

    void Touch(Action touch, bool isReached = true)
    {
        if (isReached) touch();
        else lines.Add("    can't be touched");
        Seconds(Reaction);
        Record();
    }

    void TouchMiddle()
    {
        Ui.Pointer.Down(Ui.Size / 2);
        Ui.Pointer.Up(Ui.Size / 2);
    }

    /// <summary>Lets time pass until a condition is true, and records what has changed.</summary>
    void Wait(Func<bool> until, float atMost = Patience)
    {
        float passed = 0;
        for (; passed < atMost && !until(); passed += FrameTime) Frame();
        Record();
        if (passed >= Patience) lines.Add("    in vain");
    }

    void Record()
    {
        reader!.Look();
        if (BattleContext.IsOpen) HealthBars.Check(Loop);
        lines.AddRange(reader.DescribeChanges().Select(change => $"    {change}"));
    }

    void AwaitLobby()
    {
        for (float passed = 0; !(UIViewManager.IsOpen && Master.isLoadingComplete
            && !UIViewManager.Instance.IsChangingView()); passed += FrameTime)
        {
            Assert.That(passed, Is.LessThan(Patience),
                $"the lobby isn't open; the last lines:\n{string.Join('\n', lines.TakeLast(30))}");
            Frame();
        }
        CloseDailyPopups();
    }

    /// <summary>Selects one of three lineups for all kinds of battle.</summary>
    void ChooseLineup(int number)
    {
        foreach (var kind in (LineupManager.KIND[])[LineupManager.KIND.WORLD, LineupManager.KIND.LEAGUE,
            LineupManager.KIND.DEFENCE])
        {
            bool isChosen = false;
            HeroSetLineupPos.Request(kind, number - 1, _ => isChosen = true);
            Until(() => isChosen, "the lineup");
            Seconds(Reaction); // The game ignores a second request within half a second.
        }
    }
}
