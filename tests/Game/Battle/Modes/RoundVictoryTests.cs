/*
 * Runs defence rounds frame by frame and checks how the heroes look once the fight is decided.
 * Each test opens a DefenceExhibit with fixed options, uses Await to reach a certain moment, and
 * then reads animations, positions or the banner. The moments follow one another: the round is
 * decided, the clock's isDeath phase ends, the close-up of the fallen ends, and the heroes take
 * their places. Checks made too early would see the phase before.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The end of a defence round, as the player sees it.</summary>
public sealed class RoundVictoryTests : GameBed
{
    [Test]
    public void Round_ends_with_its_last_blow_and_with_heroes_who_cheer_together()
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        foreach (string option in (string[])["seed=43", "gear=4", "tech=20"]) settings.Add(option);
        new DefenceExhibit().Open(Loop, settings);
        Await(static () => BattleContext.IsOpen && BattleContext.Controller is { IsDecided: true });
        Seconds(0.1f);
        Assert.That((BattleContext.Clock.isDeath, BattleContext.Display!.IsDisplayShown), Is.EqualTo((true, false)));
        // Makes sure that there is a bomb at all. Without one, the last check of this test would
        // pass without proving anything.
        Assert.That(FindBombs(), Is.Not.Empty, "a hero has placed a bomb");

        Await(static () => !BattleContext.Clock.isDeath);
        Await(static () => BattleContext.Camera.CloseUps.Fallen == null);
        Seconds(2);
        // Hero i belongs to place i, so both lists must keep the same order.
        var places = BattleContext.Controller!.heroVecs;
        var heroes = BattleContext.Heroes.heros;
        Assert.That(heroes.Select(static hero => hero!.Get<StageAnimationHandler>()!.NowActorState),
            Is.All.EqualTo(ActorState.CHEER));
        Assert.That(heroes.Select((hero, i) => Vector3.Distance(hero!.Transform.Position, places[i])),
            Is.All.LessThan(0.1f));
        Assert.That(FindBombs(), Is.Empty, "it would explode behind the buff cards");
    }

    [Test]
    public void Heroes_who_were_far_apart_stand_still_in_the_middle_of_the_picture_after_a_round()
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        foreach (string option in (string[])["seed=332", "round=12", "lineup=3,11,22,36,49"]) settings.Add(option);
        new DefenceExhibit().Open(Loop, settings);
        Await(static () => BattleContext.IsOpen && BattleContext.Controller is { IsDecided: true });
        Await(static () => !BattleContext.Clock.isDeath);
        Await(static () => BattleContext.Camera.CloseUps.Fallen == null);
        Seconds(1.7f);
        // Two measurements half a second apart show whether anyone still walks: each hero may move
        // less than 5 across the screen.
        float[] before = FindHeroes();
        Seconds(0.5f);
        float[] after = FindHeroes();
        Assert.That(after.Zip(before, static (one, other) => MathF.Abs(one - other)), Is.All.LessThan(5));
        // The middle between the outermost heroes counts, not their average. Heroes at 500 and 900
        // have their middle at 700, which is 60 off the centre of a picture 1280 wide and passes.
        Assert.That((after.Min() + after.Max()) / 2, Is.EqualTo(Ui.Size.X / 2).Within(100));

        static float[] FindHeroes() => [.. BattleContext.Heroes.heros.Select(static hero =>
            BattleContext.Camera.ToScreen(LastBlow.FindDrawnPlace(hero!)).X)];
    }

    [Test]
    public void Heroes_who_leave_after_a_won_round_cheer_although_the_run_counts_as_lost()
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        settings.Add("auto=0");
        new DefenceExhibit().Open(Loop, settings);
        // Waiting for the choice of a buff means that the round is already won when the player
        // leaves.
        Await(static () => DefenceManager.Instance.isMonsterLoadingComplete && DefenceManager.Instance.IsChoosing);
        DefenceManager.Instance.defenceAbort();
        AssertCheering();
    }

    [TestCase(true, TestName = "Player leaves before a won round is confirmed")]
    [TestCase(false, TestName = "Player leaves, then gives up the report of a won round")]
    public void Heroes_cheer_to_the_end_although_the_report_of_their_round_ends_meanwhile(bool isConfirmed)
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        settings.Add("auto=0");
        new DefenceExhibit().Open(Loop, settings);
        Action end = () => { };
        // Keeps the callback instead of calling it, so the report stays unanswered until end() is
        // called. This lets the test leave the battle first and finish the report a quarter of a
        // second later, in either of two ways.
        DefenceManager.Instance.Report = (_, answered, giveUp) => end = isConfirmed ? () => answered(new()) : giveUp;
        Await(static () => BattleContext.IsOpen && BattleContext.Controller is { IsDecided: true });
        Seconds(3.5f);
        BattleContext.Display!.ClickExitButton();
        Seconds(0.25f);
        end();
        AssertCheering();
    }

    [Test]
    public void Heroes_who_die_of_poison_before_the_buff_cards_appear_move_in_the_picture_of_the_defeat()
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        settings.Add("auto=0");
        new DefenceExhibit().Open(Loop, settings);
        Await(static () => BattleContext.IsOpen && DefenceManager.Instance.IsChoosing);
        var heroes = BattleContext.Heroes.heroStatus;
        foreach (var hero in heroes)
        {
            // The health must be 0 before checkDie is called, as it would be after damage from
            // poison.
            hero.SetHP(0);
            hero.Object.Get<StageAnimationHandler>()!.checkDie(null);
        }
        Await(static () => BattleContext.Field.GetResultPopup(false)!.ActiveInScene);
        // A disabled player would leave the heroes frozen in the picture.
        Assert.That(heroes.Select(static hero => hero.Object.Get<ClipPlayer>()!.Enabled), Is.All.True);
    }

    /// <summary>Checks that all heroes cheer below the banner at the end.</summary>
    void AssertCheering()
    {
        // This is the banner for a lost run, although the heroes below it have won their round.
        var banner = BattleContext.Field.GetResultPopup(false)!;
        Await(() => banner.ActiveInScene);
        Seconds(0.5f);
        foreach (var hero in BattleContext.Heroes.heros)
        {
            // Either clip counts as cheering.
            var player = hero!.Get<ClipPlayer>()!;
            Assert.That((hero.ActiveInScene, player.Enabled, player.IsPlaying("cheer") || player.IsPlaying("skill6")),
                Is.EqualTo((true, true, true)), hero.Name);
        }
    }

    /// <summary>
    /// Finds living units that carry an available bomb. Units without a StageUnitStatus are passed
    /// over.
    /// </summary>
    static List<SceneObject> FindBombs() => BattleContext.Units.getAll(true, []).FindAll(static unit =>
        unit.Get<StageUnitStatus>() is { } status && !status.isDie() && status.getUnit().bomb == Unit.BOMB.AVAILABLE);

    /// <summary>
    /// Gives up after 10,000 frames, so a state that never comes fails the test instead of hanging
    /// it. The condition is evaluated once more at the end and should therefore change nothing.
    /// </summary>
    void Await(Func<bool> isReached)
    {
        for (int i = 0; i < 10_000 && !isReached(); i++) Frame();
        Assert.That(isReached());
    }
}
