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
public sealed class BattleDisplayTests : TutorialBed
{
    const string FirstDay = "first day";

    /// <summary>Game time in seconds after a touch, and until the player gives up waiting.</summary>
    const float Reaction = 0.5f, Patience = 200;

    /// <summary>Between two records, the display is only read in some frames, to save time.</summary>
    const int FramesPerLook = 3;

    /// <summary>
    /// IDs of the heroes in the usual lineups. The heroes of the last one are weak, and in the world it has only two.
    /// </summary>
    static readonly string[] usual = ["5,57,10,22,16", "7,2,53,58,42", "13,23,60,36,28"];

    static readonly FieldInfo visualState =
        typeof(VisualDice).GetField("state", BindingFlags.Instance | BindingFlags.NonPublic)!;

    readonly List<string> lines = [];
    AdjustableDice dice = null!;
    DisplayReader? reader;
    int frames;

    static GameMaster Master => GameMaster.Instance;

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
            case ["fight", var battle]: Fight(battle.Split(' ')); break;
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

    /// <summary>Starts a battle as the buttons of the lobby do.</summary>
    /// <param name="battle">
    /// The mode; then the number of a tale, of a place of the conquest or of a friend's clan, or the rank of a new
    /// giant; or "twice" for a series.
    /// </param>
    void Fight(string[] battle)
    {
        AwaitLobby();
        var type = Enum.Parse<GameMaster.SceneType>(battle[0], ignoreCase: true);
        _ = int.TryParse(battle.ElementAtOrDefault(1), CultureInfo.InvariantCulture, out int number);
        Master.IsTombstone = type == GameMaster.SceneType.TOMBSTONE;
        if (type == GameMaster.SceneType.STAGE) Master.SetSelectedStage(number);
        else if (type == GameMaster.SceneType.TOMBSTONE) FindTombstone();
        else if (type == GameMaster.SceneType.FRIENDLY) FindFriend(number);
        else if (type == GameMaster.SceneType.CONQUEST)
        {
            Nets.CONQUEST.Close(); // The server would refuse the results, because the player is in no party.
            if (!ConquestGameManager.Instance.IsOnConquest) ConquestGameManager.Instance.ConquestStart();
            ConquestGameManager.Instance.SelectStageId = number;
        }
        else if (type == GameMaster.SceneType.WARISLAND_SUMMON && number > 0) WakeGiant(number);
        if (battle[^1] == "twice") Master.IncRetry(BattleMode.Get(type).Lineup);
        Master.RequestBattle(type, isStart: true);
    }

    void FindTombstone()
    {
        TombstoneUser? foe = null;
        TombstoneUserList.Request(0, 0, reply => foe = reply.list[0]);
        Until(() => foe != null, "the opponents");
        LineupManager.Instance.SetTombstoneEnemyLineup(foe!.nickname, foe.hero_info,
            UIDefine.CONVERT_STRING_TO_INT_ARR(foe.formation), foe.chain_attack, foe.stage_id, 0, 0);
    }

    /// <summary>Dismisses the giant and wakes another one.</summary>
    void WakeGiant(int rank)
    {
        foreach (int chosen in (int[])[0, rank])
        {
            bool isDone = false;
            SummonInit.Request(chosen, _ => isDone = true);
            Until(() => isDone, "the giant");
            Seconds(Reaction); // The game ignores a second request within half a second.
        }
    }

    /// <summary>Joins an open clan and selects its leader as the opponent.</summary>
    /// <param name="place">Place of the clan in the list of open clans, from 0.</param>
    void FindFriend(int place)
    {
        string friend = "";
        ClanList.Request(0, list =>
        {
            var clan = list.list.Where(clan => clan.visible).ElementAt(place);
            ClanJoin.Request(clan.seq, _ => friend = clan.master_nickname);
        });
        Until(() => friend != "", "an open clan");
        Master.SelectedBattle.Opponent = new(friend);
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

    /// <summary>
    /// Gives the player three lineups with the progress that is usual at a stage. On the first day, he has five heroes,
    /// and the tutorial continues at its first match.
    /// </summary>
    static void Prepare(Account account, string reached)
    {
        var content = GameContent.Find();
        if (reached == FirstDay)
        {
            int[] heroes = [.. content.TutorialSteps.Day.Where(step => step.IsPair).Select(pair => pair.Left)];
            account.DueStep = content.TutorialSteps.Day.First(step => step.IsMatch).Id;
            account.Heroes = [.. heroes.Select(id =>
                new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item })];
            account.Lineups = AccountFactory.Lineups(string.Join(',', heroes), LoginLineupInfo.FirstFormation, "0,0,0");
            return;
        }
        string[] words = reached.Split(' ');
        bool isUsual = words.Length == 1;
        int[][] lineups = [.. (isUsual ? usual : words[1..]).Select(heroes => RequestContext.Numbers(heroes, 5))];
        var (progress, (tale, page, _)) = (Progress.At(words[0]), OfflinePlayer.Find(words[0]));
        (account.Exp, account.Gold) = (5000, 500_000);
        foreach (int id in lineups.SelectMany(heroes => heroes)) account.AddHero(id, content);
        foreach (var hero in account.Heroes)
            (hero.r, hero.t) = isUsual && lineups[2].Contains(hero.id) ? (1, 1) : (progress.Rank, progress.Tech);
        for (int kind = 0; kind < account.Lineups.Length; kind++)
            for (int slot = 0; slot < lineups.Length; slot++)
            {
                int count = isUsual && kind == LineupKind.World && slot == 2 ? 2 : 5;
                account.Lineups[kind].line_up[slot] =
                    string.Join(',', lineups[slot].Take(count).Concat(new int[5 - count]));
                account.OwnLineups.Add(Account.LineupNumber(kind, slot));
            }
        foreach (var stage in account.Stages)
            stage.stage_now = stage.id < tale.ID ? content.Stages[stage.id].Pages + 1 : stage.id == tale.ID ? page : 1;
        (account.Records.SummonRank, account.Records.SummonHP) = (1, "50000,900,900,900,900,900");
    }
}
