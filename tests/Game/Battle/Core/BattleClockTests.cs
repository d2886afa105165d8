/*
 * Checks how GameTimeManager slows the game down, counts the time of a battle and asks for its
 * end. The tests subscribe the update they need to UpdateTimeEvent, start the battle and let time
 * pass with Seconds. Undecided replaces the usual controller and only counts the questions, so
 * that a battle goes on until a test sets isOver.
 */
using static Fablemarch.Battle.GameTimeManager;

namespace Fablemarch.Game.Tests;

public sealed class BattleClockTests : BattleBed
{
    GameTimeManager Time => Field.gameTimeManager;

    protected override StagePlayController AddController(SceneObject to) => to.Add<Undecided>();

    [Test]
    public void Slowest_time_scale_wins()
    {
        // Sorted from the fastest to the slowest scale, so each type that is added must win at
        // once, and each that is removed in reverse order must give way to the one before.
        TIME_TYPE[] order = [TIME_TYPE.INTERACTION, TIME_TYPE.DEATH, TIME_TYPE.BOSS_TIME, TIME_TYPE.CHAIN_ATTACK,
            TIME_TYPE.PAUSE];
        float[] scales = [0.66f, 0.05f, 0.05f, 0.001f, 0];
        for (int i = 0; i < order.Length; i++)
        {
            Time.SetTimeType(order[i], true);
            Assert.That(Loop.Clock.Scale, Is.EqualTo(scales[i]), $"{order[i]}");
        }
        for (int i = order.Length - 1; i > 0; i--)
        {
            Time.SetTimeType(order[i], false);
            Assert.That(Loop.Clock.Scale, Is.EqualTo(scales[i - 1]), $"without {order[i]}");
        }
        Time.SetTimeType(order[0], false);
        Assert.That((Loop.Clock.Scale, Time.IsDefaultTimeScale()), Is.EqualTo((1f, true)));
    }

    [Test]
    public void Slow_motion_after_a_death_ends_after_its_game_time()
    {
        // 0.05 seconds of game time at a scale of 0.05 last 0.05 / 0.05 = 1 second, which the
        // checks at 0.9 and 1.1 seconds enclose.
        Time.playSlowCamera(0.05f);
        Seconds(0.9f);
        Assert.That(Loop.Clock.Scale, Is.EqualTo(0.05f));
        Seconds(0.2f);
        Assert.That(Loop.Clock.Scale, Is.EqualTo(1));
    }

    [Test]
    public void Battle_is_lost_when_the_time_is_over_and_asks_again_until_it_has_ended()
    {
        var referee = (Undecided)Controller;
        Time.UpdateTimeEvent += Time.UpdateTime;
        Time.SetTimeLimit(2.01f);
        // The remaining time is rounded up: 2.01 becomes 3.
        Assert.That(Time.GetRemainTime(), Is.EqualTo(3));
        Seconds(1);
        Assert.That(Time.visibleTime, Is.EqualTo(2.01f), "the clock waits for the start of the fight");
        Time.StartBattle();
        // At a scale of 0.66, three seconds bring only 1.98 seconds of battle. 0.03 are left,
        // rounded up to 1, and nobody has been asked yet.
        Time.SetTimeType(TIME_TYPE.INTERACTION, true);
        Seconds(3);
        Assert.That((Time.GetTime(), Time.GetRemainTime(), referee.Asked),
            Is.EqualTo((1.98f, 1, 0))
                .Using<(float, int, int)>((a, b) =>
                    MathF.Abs(a.Item1 - b.Item1) < 0.05f && a.Item2 == b.Item2 && a.Item3 == b.Item3));
        Seconds(1);
        Assert.That(referee.Asked, Is.GreaterThan(10));
        // Once the battle is over, the clock must stand still.
        referee.isOver = true;
        float ended = Time.GetTime();
        Seconds(1);
        Assert.That(Time.GetTime(), Is.EqualTo(ended));
    }

    [Test]
    public void Battle_timer_repeats_and_reports_every_frame()
    {
        var rings = new List<bool>();
        Time.UpdateTimeEvent += () => Time.CheckTimer(0.5f, rings.Add);
        Time.StartBattle();
        Seconds(2.2f);
        // 2.2 seconds hold four whole periods of 0.5 seconds, hence four rings.
        Assert.That((rings.Count(ring => ring), rings.Count(ring => !ring)), Is.EqualTo((4, 66)));
    }

    [Test]
    public void Defence_clock_counts_whole_seconds()
    {
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.WARISLAND_DEFENCE;
        Time.UpdateTimeEvent += Time.UpdateTimeforDefenceRound;
        Time.UpdateTimeEvent += Time.UpdateTimeforDefence;
        Time.StartBattle();
        float before = Time.visibleTime;
        Seconds(12.7f);
        // The time is cut to 12 whole seconds, and the frame count follows it with 100 frames for
        // each, while visibleTime keeps the fraction.
        Assert.That((Time.GetTime(), CommandManager.Instance.getNowFrameCount()), Is.EqualTo((12f, 1200)));
        Assert.That(Time.visibleTime - before, Is.EqualTo(12.7f).Within(0.1f));
        Time.IsHeld = () => true;
        Seconds(5);
        Assert.That(Time.GetTime(), Is.EqualTo(12));
        Assert.That(Time.visibleTime - before, Is.EqualTo(12.7f).Within(0.1f));
    }

    /// <summary>A battle that never ends, as between two sections.</summary>
    sealed class Undecided : StagePlayController
    {
        public int Asked { get; private set; }

        /// <summary>
        /// Leaves isOver unchanged, which is why the clock asks again and again.
        /// </summary>
        public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue) => Asked++;
    }
}
