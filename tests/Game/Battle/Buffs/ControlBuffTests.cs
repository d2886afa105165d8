/*
 * Checks buffs that take control of a unit or move, hide or remove it, and immunity to weather.
 * Some tests give a row and look at the state of the handlers at once. Others call Fight and
 * advance the loop frame by frame, often with the AI paused so that only the tested effect acts.
 * The Listener takes the place of the command channel to record what a buff sends, and passes
 * every command on so that it still takes effect.
 */
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class ControlBuffTests : BuffBed
{
    [Test]
    public void Knock_back_is_one_command_and_needs_a_cause()
    {
        SceneObject hero = Place(Joan, true, 5, 5), foe = Place(Wolf, false, 9, 6);
        var sent = new Listener();
        Command.setCommand(sent);
        // Only this row comes with a foe as its cause. The rows in the loop below have none and
        // must not send any command of their own.
        Give(hero, Row(BUFF_KNOCK_BACK, 3), foe);
        foreach (var kind in (Unit.BUFF_KIND[])[BUFF_KNOCK_BACK, BUFF_KNOCK_DOWN, BUFF_FEAR, BUFF_PROVOKE,
            BUFF_POSITION_CHANGE, BUFF_LOW_UNIT_DEATH,
            BUFF_TIME_LIMIT_DAMAGE])
            Give(hero, Row(kind, 3));

        // Leaves out the commands that add a buff or update the statistics, so that only real
        // effects remain.
        var knocks =
            sent.All.Where(one => one.Type is not (Command.Type.commandAddActiveBuff or Command.Type.commandUpdateStat))
                .ToList();
        Assert.That(knocks.Select(one => one.Type), Is.EqualTo([Command.Type.commandPlayKnockBack]));
        // The parameters are the id of the cause, the position of the hero (5, 0, 5), that of the
        // foe (9, 0, 6) and the value 3 of the row.
        Assert.That(knocks[0].Parameters,
            Is.EqualTo(CommandParameters.Of([foe.Get<CommandName>()!.id, 5f, 0f, 5f, 9f, 0f, 6f, 3f])));
    }

    [Test]
    public void Hidden_unit_is_dropped_as_a_target_except_by_units_that_detect_it()
    {
        SceneObject hero = Place(Joan, true, 5, 5), blind = Place(Wolf, false, 12, 5), keen = Place(Wolf, false, 12, 8);
        Give(keen, Row(BUFF_HIDE_DETECT));
        // No fight is running, so the targets are set by hand.
        foreach (var foe in (SceneObject[])[blind, keen]) foe.Get<StageAIHandler>()!.target = hero;
        Give(hero, Row(BUFF_TARGET_RESET));
        Assert.That(blind.Get<StageAIHandler>()!.target, Is.EqualTo(hero), "a target reset alone doesn't hide a unit");

        Give(hero, Row(BUFF_DONT_TARGET));
        // Both wolves aimed at the hero; the one with BUFF_HIDE_DETECT keeps its target and the
        // other loses it.
        Assert.That((blind.Get<StageAIHandler>()!.target, keen.Get<StageAIHandler>()!.target),
            Is.EqualTo(((SceneObject?)null, hero)));
    }

    /// <summary>
    /// Provocation is the exception: the unit counts as impaired, yet a chain attack stays
    /// possible. The other cases use the default of false.
    /// </summary>
    [TestCase(BUFF_SLEEP)]
    [TestCase(BUFF_FEAR)]
    [TestCase(BUFF_STUN)]
    [TestCase(BUFF_PROVOKE, true)]
    [TestCase(BUFF_DONT_MOVE)]
    [TestCase(BUFF_SILENCE)]
    public void Each_loss_of_control_raises_some_damage_and_most_prevent_chain_attacks(Unit.BUFF_KIND kind,
        bool isInChain = false)
    {
        SceneObject hero = Place(Siegfried, true, 5, 5), foe = Place(Wolf, false, 9, 6);
        // An unimpaired hero gives the opposite of both answers, so the change below comes from
        // the buff.
        Assert.That((Buffs(hero).isUnusualCondition(), Buffs(hero).IsChainAttackCondition()),
            Is.EqualTo((false, true)));
        // The foe is passed as the cause because kinds such as fear and provocation do nothing
        // without one.
        Give(hero, Debuff(kind, 1), foe);
        Assert.That((Buffs(hero).isUnusualCondition(), Buffs(hero).IsChainAttackCondition()),
            Is.EqualTo((true, isInChain)));
    }

    [Test]
    public void Unit_can_hide_from_one_that_was_just_created()
    {
        var hero = Place(Joan, true, 5, 5);
        // Calls the arena directly and advances no frame, so the wolf is still brand new when the
        // hero hides and the buff looks for units that target him.
        Arena.Place(Wolf, isBlue: false, 12, 5);
        Assert.That(() => Give(hero, Row(BUFF_DONT_TARGET)), Throws.Nothing);
    }

    [Test]
    public void Teleport_gives_a_speed_buff_but_not_to_the_dead()
    {
        SceneObject hero = Place(Joan, true, 5, 5), fallen = Place(Siegfried, true, 5, 9);
        foreach (var unit in (SceneObject[])[hero, fallen]) Give(unit, Row(BUFF_TELEPORT, 2, 0.2f));
        // The hero dies while the buff is still running, so its end finds him without health. The
        // living hero gets row 7004 at that moment, the dead one nothing.
        fallen.Get<StageUnitStatus>()!.SetHP(0);
        Tick(hero, 2);
        Tick(fallen, 2);
        Assert.That((Buffs(hero).getActiveBuffScripts().Select(row => row.ID).ToArray(), Buffs(fallen).getBuffCount()),
            Is.EqualTo((new[] { 7004 }, 0)));
    }

    [Test]
    public void Position_change_swaps_both_units()
    {
        SceneObject hero = Place(Joan, true, 5, 5), foe = Place(Wolf, false, 12, 8);
        Give(hero, Row(BUFF_POSITION_CHANGE), foe);
        Assert.That((hero.Transform.Position, foe.Transform.Position),
            Is.EqualTo((new Vector3(12, 0, 8), new Vector3(5, 0, 5))));
    }

    [Test]
    public void Hero_who_leaves_by_a_skill_has_used_its_charge()
    {
        const int Yeti = 7, Scheherazade = 10;
        SceneObject foe = Place(Yeti, true, 7, 7, 40), teller = Place(Scheherazade, false, 17, 7, 40);
        Fight();
        var actor = teller.Get<StageAnimationHandler>()!;
        // Stops as soon as she has left. The limit of 900 frames lets the assertion fail instead
        // of looping forever if she never does.
        for (int i = 0; i < 900 && teller.ActiveInScene; i++) Loop.Advance(FrameTime);
        Assert.That((teller.ActiveInScene, foe.ActiveInScene, actor.battlePoint4), Is.EqualTo((false, true, 0)),
            "with a full charge she would leave again immediately");
    }

    [Test]
    public void Hero_who_is_reviving_cannot_be_removed_from_the_field()
    {
        SceneObject hero = Place(Joan, true, 5, 5), friend = Place(Siegfried, true, 5, 9);
        hero.Get<StageUnitStatus>()!.SetHP(0);
        hero.Get<StageAnimationHandler>()!.commandRevival(["null", false, 50f]);
        // The same row on a hero who isn't reviving removes him, which shows that it works at all.
        Give(friend, Row(BUFF_HERO_OUT, timer: 3));
        Assert.That(friend.ActiveInScene, Is.False);
        for (int i = 0; i < 300; i++)
        {
            // Tries again in each frame of the revival, since a single moment without protection
            // would be enough to lose the hero.
            if (hero.Get<StageAnimationHandler>()!.NowActorState == ActorState.REVIVAL)
                Give(hero, Row(BUFF_HERO_OUT, timer: 3));
            Assert.That(hero.ActiveInScene);
            Loop.Advance(FrameTime);
        }
        // The revival must also come to an end within the 300 frames; the attempts to remove him
        // must not hold it up.
        Assert.That(hero.Get<StageAnimationHandler>()!.NowActorState, Is.Not.EqualTo(ActorState.REVIVAL));
    }

    [Test]
    public void Provoked_unit_attacks_only_the_provoker()
    {
        SceneObject near = Place(Joan, true, 10, 7), rude = Place(Siegfried, true, 3, 7),
            foe = Place(Wolf, false, 12, 7);
        Fight();
        Seconds(0.1f);
        // The paused heroes don't act, so the choice of the foe depends on distance and
        // provocation alone: one hero started 2 away from it, the other 9.
        foreach (var unit in (SceneObject[])[near, rude]) unit.Get<StageAIHandler>()!.isPause = true;
        Seconds(0.1f);
        Assert.That(foe.Get<StageAIHandler>()!.target, Is.EqualTo(near));
        // The timer of 60 is far longer than the test, so only the death of the provoker can end
        // the buff.
        Give(foe, Row(BUFF_PROVOKE, timer: 60), rude);
        Seconds(0.1f);
        Assert.That(foe.Get<StageAIHandler>()!.target, Is.EqualTo(rude));
        rude.Get<StageUnitStatus>()!.SetHP(0);
        rude.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(1);
        // With the provoker dead, the buff is gone and the foe turns back to the nearer hero.
        Assert.That((foe.Get<StageAIHandler>()!.target, foe.Get<StageBuffHandler>()!.getProvokeBuffExist()),
            Is.EqualTo((near, false)));
    }

    /// <summary>Records all commands before they are applied.</summary>
    sealed class Listener : ICommand
    {
        public List<(Command.Type Type, CommandParameters Parameters)> All { get; } = [];

        public void send(Command.KIND kind, SceneObject unit, Command.Type type, CommandParameters parameters)
        {
            All.Add((type, parameters));
            // Passes the command on to the manager; without this, nothing that a buff sends would
            // reach the unit.
            CommandManager.Instance.doSend(unit, type, parameters);
        }

        public void close() { }

        public void reset() { }
    }

    /// <summary>Units that pull others but can't be pulled themselves.</summary>
    [TestCase(7)]
    [TestCase(2004)]
    [TestCase(8004)]
    public void Pull_reaches_its_target_although_the_puller_cannot_be_pulled(int puller)
    {
        SceneObject strong = Place(puller, false, 8, 7, rank: 30), foe = Place(Joan, true, 12, 7, rank: 90);
        Fight();
        // Both units are paused and idle, so that only the skill can change their distance.
        foreach (var unit in (SceneObject[])[strong, foe])
        {
            unit.Get<StageAIHandler>()!.isPause = true;
            unit.Get<StageAnimationHandler>()!.playIdle();
        }
        float before = Apart();
        Assert.That(SkillTrial.Use(strong, 3, foe));
        // Keeps the smallest distance over 120 frames, because the target may move away again
        // before the last one.
        float nearest = before;
        for (int i = 0; i < 120; i++)
        {
            Loop.Advance(FrameTime);
            nearest = MathF.Min(nearest, Apart());
        }
        Assert.That(nearest, Is.LessThan(before - 1));

        float Apart() => SceneExtensions.Distance2D(strong.Transform.Position, foe.Transform.Position);
    }

    [TestCase(BUFF_HOT_IMMUNE, "1")]
    [TestCase(BUFF_MAGNETIC_IMMUNE, "6")]
    [TestCase(BUFF_ENV_IMMUNE, "1 2 3 4 5 6 7")]
    public void Immunity_holds_against_one_weather_or_against_all(Unit.BUFF_KIND kind, string weathers)
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(kind));
        // Asks for the weathers 1 to 7 one by one and joins those that the hero withstands, so "6"
        // means that weather alone.
        Assert.That(string.Join(' ', Enumerable.Range(1, 7).Where(Buffs(hero).IsEnviromentImmune)),
            Is.EqualTo(weathers));
    }
}
