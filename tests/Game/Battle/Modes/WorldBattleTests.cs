/*
 * Plays world battles from start to end and checks that they repeat exactly, can be won and look
 * right. Open turns the options into Settings and opens a BattleExhibit on the shared loop, and
 * Fight also runs it until there is a Result. Tests that must look inside a battle call Open,
 * advance the loop themselves and read BattleContext after each frame. Logs are texts of commands
 * separated by colons, and those tests that split them report the first command that differs.
 */
using System.Text;

namespace Fablemarch.Game.Tests;

/// <summary>Complete world battles.</summary>
public sealed class WorldBattleTests : GameBed
{
    [TestCase("1-1")]
    [TestCase("14-1")]
    [TestCase("1-c1")]
    public void Same_seed_repeats_the_battle_exactly(string stage)
    {
        var first = Fight(Loop, stage, "7");
        // The repetition runs on the same loop, so anything that the first battle leaves behind
        // and the second one reads would also show as a difference.
        Assert.That(Fight(Loop, stage, "7").Log, Is.EqualTo(first.Log));
        // Without this check, a battle that ignores its seed would pass.
        Assert.That(Fight(Loop, stage, "8").Log, Is.Not.EqualTo(first.Log));
    }

    [TestCase("3-2")]
    [TestCase("6-1")]
    public void Slow_machine_plays_the_same_battle_as_a_fast_one(string stage)
    {
        string[] fast = Play(framesToLoad: 1, 1 / 60f), slow = Play(framesToLoad: 3, 0.05f, 0.021f, 0.09f);
        // Counts the equal commands at the beginning, which is also the index of the first
        // difference. If one log is only longer, the other gives null there and the test fails; if
        // both are equal, both give null.
        int same = fast.Zip(slow).TakeWhile(pair => pair.First == pair.Second).Count();
        Assert.That(slow.ElementAtOrDefault(same), Is.EqualTo(fast.ElementAtOrDefault(same)),
            $"command {same + 1} of {fast.Length}");

        // Returns the commands of a battle on a machine that needs these times for its pictures, one after the other.
        string[] Play(int framesToLoad, params float[] times)
        {
            var battle = Open(Loop, stage, "7", "rank=4");
            var pacer = new FramePacer();
            for (int picture = 0; battle.Result == null && picture < 100_000; picture++)
            {
                // The pacer turns the time of a picture into a number of frames of fixed length.
                // The battle thus advances in equal steps, and only the number of steps for each
                // picture varies.
                int frames = pacer.Take(times[picture % times.Length]);
                // While the battle loads, the slow machine passes three times as many frames,
                // which must not shift any later command.
                if (GameMaster.Instance.LoadingGauge < 1) frames *= framesToLoad;
                while (frames-- > 0) Loop.Advance(FramePacer.FrameLength);
            }
            return battle.Result!.Log.Split(':');
        }
    }

    /// <summary>
    /// The battles have no story, because the simulated player takes time to read a story if there is a window.
    /// </summary>
    [TestCase("2-2", "7")]
    [TestCase("6-c3", "1")]
    public void Window_changes_no_command_until_the_battle_is_decided(string stage, string seed)
    {
        ScriptManager.LoadAllScripts(true);
        var by = Progress.At(stage);
        string[] without = Play();
        string[] with = Play(new NullRenderer(Loop));
        int same = without.Zip(with).TakeWhile(pair => pair.First == pair.Second).Count();
        // Two empty or very short logs would be equal too, so a long common beginning is demanded.
        Assert.That(same, Is.GreaterThan(1000), "number of equal commands");
        Assert.That(with.ElementAtOrDefault(same), Is.EqualTo(without.ElementAtOrDefault(same)), $"command {same + 1}");

        string[] Play(NullRenderer? window = null)
        {
            var log = new StringBuilder();
            // The event is static, so Record has to be removed after the battle; otherwise the
            // commands of the second battle would also go into the first log.
            Command.Sent += Record;
            string[] heroes = [$"rank={by.Rank}", $"tech={by.Tech}", $"gear={by.Gear}"];
            var battle = Open(Loop, stage, seed, [.. heroes, "endings=well", "told=yes"]);
            while (battle.Result == null)
            {
                Loop.Advance(FrameTime);
                window?.Render();
            }
            Command.Sent -= Record;
            return $"{log}".Split(':');

            void Record(SceneObject unit, Command.Type type, CommandParameters parameters)
            {
                // Commands after the decision are left out, since they may differ with a window.
                // Before there is a controller, the comparison with true still holds, so early
                // commands are recorded.
                if (!BattleContext.IsOver && BattleContext.Controller?.IsDefeated != true)
                    HelperCommand.AppendLog(log, Command.KIND.GAME_PLAY, unit, type, parameters);
            }
        }
    }

    [Test]
    public void Recorded_battle_replays_to_the_same_end()
    {
        string file = Path.GetTempFileName();
        var first = Fight(Loop, "1-1", "7", $"record={file}");
        // Compares the results as text. The first fight must be finished before this one, because
        // it writes the file that is replayed here.
        Assert.That($"{Fight(Loop, "1-1", "7", $"replay={file}")}", Is.EqualTo($"{first}"));
        File.Delete(file);
    }

    /// <summary>
    /// Odd seeds play 1-3 and even ones 6-3. There is no assertion here because Fight itself fails
    /// if the battle doesn't end.
    /// </summary>
    [Test]
    public void Battle_ends_even_if_units_are_destroyed([Range(1, 6)] int seed) =>
    Fight(Loop, seed % 2 == 0 ? "6-3" : "1-3", $"{seed}", "vanish=2");

    [Test]
    public void Heroes_in_a_new_section_do_not_stand_behind_each_other()
    {
        var battle = Open(Loop, "3-2", "1", "rank=15");
        // Waves count from 0, so this waits until all have arrived in the second section.
        while (battle.Result == null
            && BattleContext.Controller is not { wave: 1, isAllArrive: true })
            Loop.Advance(FrameTime);
        Seconds(1.5f);
        var places = BattleContext.Heroes.heroStatus.Select(hero => hero.Transform.Position).ToList();
        // Two heroes clash if their X differs by less than 0.6 and one is up to 3 behind the other
        // in Z. The strict lower bound of 0 also keeps a hero from being paired with itself.
        Assert.That(from front in places
                    from back in places
                    where MathF.Abs(back.X - front.X) < 0.6f && back.Z - front.Z is > 0 and < 3
                    select (front, back), Is.Empty);
    }

    [Test]
    public void Ground_is_visible_also_when_a_new_section_begins()
    {
        const int Delay = 30;
        // Work in the background, such as building the mesh of the next section.
        var late = new Queue<(int Frame, Action Work)>();
        Loop.View.HasWindow = true;
        // Must be set before Open, so that work queued during loading is delayed as well.
        Loop.RunInBackground = work => late.Enqueue((Loop.Clock.Frame + Delay, work));
        var battle = Open(Loop, "2-3", "1", "rank=40", "tech=40");
        while (BattleContext.Controller is not { isStart: true } || IsMissing()) PlayFrame();
        // The wait above allows missing ground only until the start; from here each frame must
        // have it.
        while (battle.Result == null)
        {
            PlayFrame();
            Assert.That(IsMissing(), Is.False);
        }

        // Only a ground that has a stage which isn't built counts as missing.
        bool IsMissing() =>
            Loop.View.Stages.ToArray()
                .Any(static place => place.Object.Name == "Ground" && place.Stage is { IsBuilt: false });

        // Runs the work that is due before it advances the frame. The delay is the same for all
        // work, so the queue is in order of time and looking at its head is enough.
        void PlayFrame()
        {
            while (late.TryPeek(out var next) && next.Frame <= Loop.Clock.Frame) late.Dequeue().Work();
            Loop.Advance(FrameTime);
        }
    }

    [Test]
    public void Camera_stays_with_the_heroes_while_the_last_boss_revives()
    {
        Loop.View.HasWindow = true;
        Open(Loop, "9-3", "1", "rank=60", "tech=60"); // The middle boss has fallen two sections before.
        float highest = 0;
        bool hasRevived = false;
        for (int i = 0; i < 6000 && !BattleContext.IsOver; i++)
        {
            Loop.Advance(FrameTime);
            // The height counts only while the last boss is down and the battle goes on; other
            // views of the camera may be higher.
            if (BattleContext.Controller is not { isStart: true, IsLastBossDown: true,
                isOver: false })
            {
                continue;
            }
            hasRevived = true;
            highest = MathF.Max(highest, BattleContext.Camera.mainCamera.Transform.Position.Y);
        }
        // Without this check, a boss that never goes down would leave the height at 0 and the test
        // would pass.
        Assert.That(hasRevived);
        Assert.That(highest, Is.LessThan(12));
    }

    [Test]
    public void Ally_waits_in_its_section_then_joins_the_heroes_and_can_be_attacked()
    {
        const int Bailiff = 1003;
        Open(Loop, "2-3", "1", "rank=15");
        Until(0);
        Assert.That(IsTarget(), Is.False);
        // The ally becomes a target when the heroes reach its section, the second one, and must
        // remain a target when they move on to the third.
        Until(1);
        Assert.That(IsTarget());
        Until(2);
        Assert.That(IsTarget());

        // Waits until the heroes have arrived in this section and the fight has started, then two
        // seconds more. After 6000 frames it goes on without an error and leaves the verdict to
        // the next assertion.
        void Until(int wave)
        {
            for (int i = 0; i < 6000
                && !(BattleContext.Controller is { isAllArrive: true, isStart: true } controller
                    && controller.wave == wave); i++)
                Loop.Advance(FrameTime);
            Seconds(2);
        }

        bool IsTarget()
        {
            var targets = new List<SceneObject>();
            BattleContext.Units.GetBlueTeamTarget(null, isIncludeSummon: true, isIncludeHide: true, targets);
            return targets.Exists(unit => unit.Get<StageUnitStatus>()!.getUnit().id == Bailiff);
        }
    }

    [TestCase("6-3")]
    [TestCase("14-3")]
    public void Battle_in_waves_stays_in_its_section_and_its_boss_speaks_last(string stage)
    {
        var battle = Open(Loop, stage, "3", "rank=60", "tech=40", "gear=4");
        // Starts as true, so a battle that never reaches its third wave fails.
        bool isUntold = true;
        int inside = 0;
        for (int i = 0; i < 20_000 && battle.Result == null; i++)
        {
            Loop.Advance(FrameTime);
            if (!BattleContext.IsOpen
                || BattleContext.Controller is not { isStart: true, wave: >= 2 } controller)
            {
                continue;
            }
            // An event that still exists hasn't been told. This is read before the check for the
            // end, because the last words may come after the battle is over.
            isUntold = BattleContext.Field.stageEvent!.isEventExist(2, StageEventScript.SECTION_KIND.LOW_HP_BOSS)
                || BattleContext.Field.stageEvent.isEventExist(3, StageEventScript.SECTION_KIND.END);
            if (controller.isOver) continue;
            // Counts positions and not heroes: five heroes inside the range add 5 in each frame,
            // so 1000 take at least 200 frames.
            inside += BattleContext.Heroes.heros.Count(hero =>
                hero != null && controller.IsInSectionRange(hero.Transform.Position));
        }
        Assert.That(inside, Is.GreaterThan(1000), "number of checked hero positions");
        // A battle without a result gives null here, which isn't true, so running into the frame
        // limit fails as well.
        Assert.That((battle.Result?.IsWon, isUntold), Is.EqualTo(((bool?)true, false)));
    }

    [Test]
    public void Last_enemy_falls_on_clear_ground_although_heroes_use_skills()
    {
        Loop.View.HasWindow = true;
        var battle = Open(Loop, "4-1", "3", "tech=27", "gear=6", "raised=5", "endings=well");
        // Stops as soon as the battle is over and doesn't wait for the result, because the marks
        // on the ground must be counted at that very moment.
        for (int i = 0; i < 10_000 && battle.Result == null && !BattleContext.IsOver; i++) Loop.Advance(FrameTime);
        var ranges = BattleContext.Field.getSkillRangeParent(isBlue: true)!;
        // There must be marks at the end, or their absence later would prove nothing.
        Assert.That(CountMarked(), Is.Positive);
        Seconds(1.2f); // Time is slow.
        Assert.That(CountMarked(), Is.Zero);

        int CountMarked()
        {
            int marked = 0;
            foreach (var range in ranges.Children) marked += range.Active ? 1 : 0;
            return marked;
        }
    }

    /// <summary>A selection of the battles of tools/simulate.</summary>
    [Test]
    public void Heroes_with_typical_levels_fight_without_standing_idle(
        [Values("1-3", "5-2", "8-3", "13-3", "14-3", "8-c8", "6-c9")] string stage)
    {
        ScriptManager.LoadAllScripts(true);
        // Gives the levels that belong to this stage, so each stage is fought at its own strength.
        var by = Progress.At(stage);
        var result = Fight(Loop, stage, "8", "lineup=5,57,10,22,16", $"rank={by.Rank}", $"tech={by.Tech}",
            $"gear={by.Gear}", $"raised={by.Raised}");
        Assert.That(result.Idle, Is.Empty);
    }

    /// <summary>
    /// Whichever heroes a new player chooses, one can start a chain attack and one can knock down the boss.
    /// <c>FIVES=32 </c> tests all lineups.
    /// </summary>
    [Test]
    public void Chain_attack_is_offered_to_almost_every_first_lineup()
    {
        ScriptManager.LoadAllScripts(true);
        var pairs = TutorialScript.GET_LIST().Where(row => row.left_hero != 0).ToList();
        // Without a valid number in the variable, eight lineups are tested.
        int fives = int.TryParse(Environment.GetEnvironmentVariable("FIVES"), out int all) ? all : 8, lit = 0;
        for (int lineup = 0; lineup < fives; lineup++)
        {
            int choice = lineup * 5 % (1 << pairs.Count); // Consecutive lineups differ in all heroes. There are 32.
            // Bit i of the choice takes the right hero of pair i, otherwise the left one. With
            // five pairs, lineup 3 gives 15, so the first four pairs send their right hero and the
            // last its left one. As 5 and 32 have no common factor, 32 lineups give each choice
            // once.
            var battle = Open(Loop, "8-3", $"{lineup + 1}",
                $"lineup={string.Join(',', pairs.Select((pair, i) => (choice >> i & 1) == 0 ? pair.left_hero : pair.right_hero))}", "rank=34", "tech=16",
                "gear=3");
            bool isLit = false;
            // Stops at the longest allowed time too, since a battle that isn't decided may still
            // have offered the attack.
            for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null && Loop.Clock.Now < end;)
            {
                Loop.Advance(FrameTime);
                if (BattleContext.Controller != null)
                {
                    // Set in each frame because the manager can be reached only once the battle is
                    // open. Automatic use is off, so the offer is observed without being taken,
                    // and a slot of 0 or more counts as one.
                    BattleContext.Field.chainAttackManager.isBlueAutoUse = false;
                    BattleContext.Field.chainAttackManager.SetFirstChainButtonAction = slot => isLit |= slot >= 0;
                }
            }
            if (isLit) lit++;
        }
        // Whole numbers: 6 of 8 lineups are enough, or 24 of 32.
        Assert.That(lit, Is.AtLeast(fives * 3 / 4));
    }

    [Test]
    public void New_heroes_win_the_first_sub_stage_in_a_real_fight()
    {
        var fought = Enumerable.Range(1, 10).Select(seed => Fight(Loop, "1-1", $"{seed}")).ToList();
        Assert.That(fought, Has.All.Property(nameof(BattleResult.IsWon)).True);
        // One seed may be lucky or unlucky, so ranges over ten battles guard the balance: too easy
        // fails as well as too hard.
        Assert.That(fought.Select(result => result.Seconds), Is.All.InRange(36, 70));
        Assert.That(fought.Sum(result => result.Fallen), Is.AtMost(5), "deaths among fifty heroes");
        Assert.That(fought.SelectMany(result => result.Heroes).Average(hero => hero.Life), Is.InRange(0.5f, 0.8f));
    }

    /// <summary>Fights a battle to its end.</summary>
    internal static BattleResult Fight(Loop loop, string stage, string seed, params string[] options)
    {
        var battle = Open(loop, stage, seed, options);
        Assert.That(battle.Run(loop), "the battle hasn't ended");
        return battle.Result!;
    }

    /// <summary>
    /// Opens the battle without playing it. The caller has to advance the loop, and Result stays
    /// null until the battle has ended.
    /// </summary>
    internal static BattleExhibit Open(Loop loop, string stage, string seed, params string[] options)
    {
        var settings = new Settings();
        foreach (string option in (string[])[$"stage={stage}", $"seed={seed}", .. options]) settings.Add(option);
        var battle = new BattleExhibit();
        battle.Open(loop, settings);
        return battle;
    }
}
