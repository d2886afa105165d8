/*
 * Covers the chain attack from offer to result: who can be a target, when the button is lit, what
 * the strikes do, and how music, markers and stories behave around it. Most tests place three
 * heroes and a boss, start the fight and pause the AI, so that only the chain attack changes
 * health and positions. The manager is reached through Director, and a test either sends it a
 * command directly or sets up a lineup and clicks as a player would. In the latter case, the
 * manager reports the lit slot through a callback, which the tests keep in a local variable.
 */
using System.Globalization;

namespace Fablemarch.Game.Tests;

public sealed class ChainAttackTests : BattleBed
{
    /// <summary>
    /// The names give the order of attack, which isn't the order of the IDs: a lineup is written as
    /// "1,3,2".
    /// </summary>
    const int First = 1, Second = 3, Finisher = 2, Boss = 1004, Monster = 2001, Stunned = 7000;

    ChainAttackManager Director => Field.chainAttackManager;

    /// <summary>
    /// The settings are shared by all tests, so the form is set anew before each one. The test of
    /// the film changes it to 1 itself.
    /// </summary>
    [SetUp]
    public void ShortForm() => SettingManager.Instance.settingData.chainSkill = 0;

    static StageUnitStatus Of(SceneObject unit) => unit.Get<StageUnitStatus>()!;

    [Test]
    public void Three_heroes_strike_together_and_the_next_chain_attack_waits_for_the_end()
    {
        SceneObject[] heroes = [Place(First, true, 8, 7, 30), Place(Second, true, 8, 9, 30),
            Place(Finisher, true, 8, 5, 30)];
        var boss = Place(Boss, false, 14, 7, 30);
        Fight();
        Seconds(0.1f);
        StageAIHandler.pauseAllAI();
        StageAIHandler.pauseHeroAI();
        // Pausing the AI doesn't end a walk that has already begun. The heroes must stand still
        // before their places are noted, as these are compared exactly later.
        foreach (var hero in heroes) hero.Get<StageAIHandler>()!.stopMoveToTarget();
        Seconds(1);
        Vector3[] places = [.. heroes.Select(hero => hero.Transform.Position)];
        int full = Of(boss).curHp;
        float force = boss.Get<StageBuffHandler>()!.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_ATK);
        // A quarter of the health is far below the 80 percent expected later, so only a real
        // healing can pass.
        Of(heroes[2]).SetHP((int)Of(heroes[2]).GetBaseHP() / 4);

        Director.PlayChainAttackForTest();
        Assert.That(Director.isPlayingChainAttack);
        Seconds(1);
        Assert.That(Of(boss).curHp, Is.LessThan(full));
        Assert.That(Of(heroes[2]).curHp, Is.GreaterThan(Of(heroes[2]).GetBaseHP() * 0.8),
            "the first attacker heals the team");
        Assert.That(boss.Get<StageBuffHandler>()!.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_ATK), Is.EqualTo(force - 60),
            "the second attacker weakens the target");
        Assert.That(heroes.Select(hero => hero.Transform.Position), Is.EqualTo(places),
            "all heroes stay in their places");
        // At 3.8 seconds after the start, the results are visible; at 5 seconds, the attack is
        // over.
        Seconds(2.8f);
        Assert.That(Director.isPlayingChainAttack, "the result is still shown");
        var results = Loop.Scenes.Get<ChainAttackResultUI>()!.Object;
        // Each card's text is reduced to its number. A card without one gives 0, so two empty
        // cards would also fail the check for different values.
        int[] told = [.. Enumerable.Range(0, 3).Select(card => Digits(results.Get<Label>($"Card{card}/Damage")!.Text))];
        Assert.That(told, Is.Unique, "each hero's own damage");
        Seconds(1.2f);
        Assert.That(Director.isPlayingChainAttack, Is.False);
        Assert.That(heroes.Select(hero => hero.Get<ActorFxEvent>()!.IsSkipEffect), Is.All.False,
            "later hits have their effects again");
    }

    /// <summary>
    /// Reads a number between tags, such as "&lt;color=#CAFF2000&gt;1,200 damage&lt;/color&gt;". 0 if there is none.
    /// </summary>
    static int Digits(string text) =>
        int.TryParse(text.Split('>', ' ').ElementAtOrDefault(1), NumberStyles.AllowThousands,
            CultureInfo.InvariantCulture, out int number) ? number : 0;

    [Test]
    public void Boss_killed_by_a_chain_attack_lies_beneath_the_results_with_all_who_struck()
    {
        Loop.View.HasWindow = true;
        SceneObject[] heroes = [Place(First, true, 6, 7, 30), Place(Second, true, 8, 11, 30),
            Place(Finisher, true, 8, 4, 30)];
        var boss = Place(Boss, false, 15, 7);
        Place(Monster, false, 22, 3, 300); // The battle goes on.
        Fight();
        Seconds(0.1f);
        StageAIHandler.pauseAllAI();
        StageAIHandler.pauseHeroAI();
        // With a single point of health left, any hit kills the boss.
        Of(boss).SetHP(1);
        Director.PlayChainAttackForTest();
        Seconds(3.5f);
        // The boss is dead, but its figure must still be drawn, and the battle isn't over because
        // of the other monster.
        Assert.That((Field.battleManager!.IsChainAttackResultShown, Controller.isOver, boss.Get<Figure>()!.Enabled),
            Is.EqualTo((true, false, true)));
        Assert.That(Loop.Scenes.Get<ChainAttackResultUI>()!.Object.Get<Label>("Card0/Damage")!.Text,
            Does.Match("[1-9]"), "the damage of the first hero");
        // Converts each place to screen coordinates: nobody may lie beyond the left or right edge
        // while the results are shown.
        foreach (var unit in heroes.Append(boss))
            Assert.That(BattleContext.Camera.getUICameraPos(unit.Transform.Position).X, Is.InRange(0, Ui.Size.X),
                unit.Name);
        // The results close, but the figure of the dead boss is still there.
        Seconds(4);
        Assert.That((Field.battleManager!.IsChainAttackResultShown, Controller.isOver, boss.Get<Figure>()!.Enabled),
            Is.EqualTo((false, false, true)));
    }

    [Test]
    public void Chain_attack_film_has_its_own_music_and_nobody_knocks_its_heroes_down()
    {
        // Replaces the short form chosen in the setup.
        SettingManager.Instance.settingData.chainSkill = 1;
        SceneObject[] heroes = [Place(First, true, 8, 7, 30), Place(Second, true, 8, 9, 30),
            Place(Finisher, true, 8, 5, 30)];
        var boss = Place(Boss, false, 14, 7, 99); // With this rank the boss survives the chain attack.
        Fight();
        Seconds(0.1f);
        SoundManager.instance.StartBGM();
        var music = SoundManager.instance.Object.Get<SoundChannel>()!;
        // Remembered before the attack, because the same channel plays the film's music and must
        // return to this clip.
        string? battle = music.Clip;
        Director.SendChainAttackCommand(heroes[0], heroes[1], heroes[2], boss, isForced: false);
        Seconds(4);
        Assert.That((music.Clip, music.IsPlaying), Is.EqualTo(("sounds/music/chain", true)));
        // The boss is the target, not an attacker, so it gets false.
        Assert.That(heroes.Append(boss).Select(Director.IsPlayingChainAttacker),
            Is.EqualTo(new[] { true, true, true, false }));
        Seconds(13.5f);
        Assert.That(Field.battleManager!.IsChainAttackResultShown, "the results, which the film shows only for a moment");
        // This is 24 seconds after the command: the battle music is back, but the attack still
        // counts as playing.
        Seconds(6.5f);
        Assert.That((music.Clip, music.IsPlaying, Director.isPlayingChainAttack), Is.EqualTo((battle, true, true)),
            "the next one has to wait for a while");
    }

    [Test]
    public void Only_bosses_on_the_ground_are_chain_attack_targets()
    {
        var (boss, monster) = (Place(Boss, false, 14, 7), Place(Monster, false, 12, 7));
        // The boss is added twice and the monster once; one entry must remain.
        foreach (var unit in new[] { boss, monster, boss }) Director.AddChainAttackTarget(isBlue: true, Of(unit));
        Assert.That(Director.blueChainAttackTargetStatus, Is.EqualTo(new[] { Of(boss) }));
        Director.RemoveChainAttackTarget(isBlue: true, Of(boss));
        Assert.That(Director.blueChainAttackTargetStatus, Is.Empty);
    }

    [Test]
    public void Checking_for_a_chain_attack_does_not_change_the_battle()
    {
        const int Hare = 53; // ID of the hero whose skill hits all units nearby.
        var hare = Place(Hare, true, 12, 7, 30);
        SceneObject[] foes = [Place(Boss, false, 14, 6, 30), Place(Boss, false, 14, 8, 30)];
        // The list has a place for each of three attackers, and null marks an empty one.
        Director.blueChainAttackers.AddRange([hare, null, null]);
        Seconds(0.1f);
        foreach (var foe in foes) foe.Get<StageAnimationHandler>()!.SendKnockDown(hare, 0);
        Seconds(1);
        CommandDice.Begin(7);
        // The first number after this seed is noted, then the dice are set back to the same seed.
        int next = CommandDice.Below(1_000_000);
        CommandDice.Begin(7);
        // The offer is evaluated first, since the parts of a tuple run from left to right. If it
        // drew a number from the dice, the second part would no longer match.
        Assert.That((Director.IsOffered, CommandDice.Below(1_000_000)), Is.EqualTo((true, next)));
    }

    [Test]
    public void Range_marker_follows_its_unit_and_shows_one_skill_at_a_time()
    {
        var hero = Place(First, true, 8, 7);
        var ranges = Field.skillrangemanager;
        Seconds(0.1f);
        ranges.SetRange(hero, 90, HeroSkill.TYPE.FAN, 90, 4);
        var fan = Loop.Scenes.Find("FanRange")!;
        // The length 4 becomes a scale of 8, and the two edges lie 90 degrees apart, 45 on either
        // side of 180.
        Assert.That(
            (fan.Children[0].Get<SkillRangeMarker>()!.Amount, fan.Children[0].Transform.LocalScale.X,
                fan.Children[1].Transform.LocalScale.Y), Is.EqualTo((0.125f, 8f, 8f)));
        Assert.That(new[] { fan.Children[2], fan.Children[3] }.Select(edge => edge.Transform.LocalEuler.Z),
            Is.EqualTo(new[] { 225f, 135 }).Within(0.01));
        hero.Transform.Position += new Vector3(3, 0, 0);
        Seconds(0.1f);
        // The marker starts at the front of the unit, half of its collider's size ahead of its
        // position.
        Assert.That(fan.Transform.Position.X,
            Is.EqualTo(hero.Transform.Position.X + hero.Get<StageAnimationHandler>()!.colliderZSize / 2).Within(0.01));

        ranges.SetRange(hero, 90, HeroSkill.TYPE.CIRCLE, 3, 0);
        Assert.That(fan.Get<SkillRangeHandler>()!.AttackerID, Is.EqualTo(hero.Get<CommandName>()!.id),
            "the marker is reused at once");
        // Both calls release the same marker. The second must not put it into the pool again.
        ranges.RemoveAllRange();
        ranges.RemoveRange(hero);
        Seconds(0.5f);
        Assert.That(fan.ActiveInScene, Is.False);
        // A marker that was in the pool twice would be handed out twice, and the two would be
        // equal.
        Assert.That(ranges.InstantiateFan(), Is.Not.EqualTo(ranges.InstantiateFan()),
            "the marker is in the pool only once");
    }

    [Test]
    public void Chain_attack_button_is_lit_only_while_it_works_and_once_a_battle()
    {
        SceneObject[] heroes = [Place(First, true, 8, 7, 30), Place(Second, true, 8, 9, 30),
            Place(Finisher, true, 8, 5, 30)];
        var boss = Place(Boss, false, 14, 7, 200);
        OfflinePlayer.Enter([First, Second, Finisher], rank: 30);
        // The manager takes its attackers from the saved lineup, so this has to happen before
        // InitChainAttack.
        LineupManager.Instance.SetChainAttack(LineupManager.KIND.WORLD, $"{First},{Second},{Finisher}");
        Fight();
        StageAIHandler.pauseAllAI();
        Director.InitChainAttack(LineupManager.KIND.WORLD, LineupManager.ENEMY.MAX);
        // Otherwise the attack could start by itself, and the clicks below would prove nothing.
        Director.isBlueAutoUse = false;
        // Neither a slot nor -1, so the first check passes only if the manager has really called
        // back.
        int lit = 9;
        Director.SetFirstChainButtonAction = slot => lit = slot;
        Assert.That(Lit(), Is.EqualTo(-1));

        KnockDown();
        Assert.That(Lit(), Is.Zero, "the slot of the first attacker");
        // Removes the second attacker for a moment. The button must go out, and a click must have
        // no effect.
        heroes[1].Active = false;
        Assert.That(Lit(), Is.EqualTo(-1), "a missing attacker is not replaced");
        Director.ClickChainAttack(); // There is no display with its button here.
        Assert.That(Director.isPlayingChainAttack, Is.False);
        heroes[1].Active = true;
        Assert.That(Lit(), Is.Zero);

        var mind = heroes[1].Get<StageBuffHandler>()!;
        // The hero can't strike while stunned, so the click is kept waiting instead of starting
        // the attack.
        Stun();
        Director.ClickChainAttack(); // There is no display with its button here.
        // The stun is renewed every second, so the hero is never ready. The loop ends when the
        // manager gives up the press.
        while (Director.IsAwaited)
        {
            Stun();
            Seconds(1);
        }
        Assert.That(Lit(), Is.EqualTo(-1), "the enemy has got up too early");
        while (mind.getBuffExist(Unit.BUFF_KIND.BUFF_STUN)) Loop.Advance(FrameTime);
        // A new chance with all heroes ready: the button is lit, but the attack must wait for a
        // new click.
        KnockDown();
        Assert.That((Lit(), Director.isPlayingChainAttack), Is.EqualTo((0, false)), "the earlier press is forgotten");

        // This time the stun runs out while the enemy is still down, so the waiting press leads to
        // the attack.
        Stun();
        Director.ClickChainAttack();
        Assert.That((Lit(), Director.isPlayingChainAttack), Is.EqualTo((0, false)),
            "the button stays lit while it is pressed");
        while (mind.getBuffExist(Unit.BUFF_KIND.BUFF_STUN)) Loop.Advance(FrameTime);
        Assert.That((Lit(), Director.isPlayingChainAttack), Is.EqualTo((-1, true)),
            "the attack starts when the hero is ready");
        Seconds(5);
        Assert.That(Director.isPlayingChainAttack, Is.False);
        // The boss is down again and all attackers are there, but the one attack of this battle is
        // spent.
        KnockDown();
        Assert.That(Lit(), Is.EqualTo(-1));

        // Lets two frames pass first, so that the manager can report a change before the slot is
        // read.
        int Lit()
        {
            Seconds(2 * FrameTime);
            return lit;
        }

        void KnockDown() => boss.Get<StageAnimationHandler>()!.SendKnockDown(heroes[0], 0.1f);

        // Stuns the second attacker, with the boss as the source.
        void Stun() =>
            mind.addActiveBuff(Stunned, boss, isLoop: false, isAddAllSupermonster: false, isInteractionBuff: true);
    }

    /// <summary>
    /// A press 0.1 seconds after the button goes out still counts, one after 0.5 seconds doesn't.
    /// </summary>
    [TestCase(0.1f, true)]
    [TestCase(0.5f, false)]
    public void Press_counts_as_long_as_the_sinking_button_is_seen(float late, bool isStruck)
    {
        var boss = Place(Boss, false, 14, 7, 200);
        foreach (var (id, z) in ((int, float)[])[(First, 7), (Second, 9), (Finisher, 5)]) Place(id, true, 8, z, 30);
        OfflinePlayer.Enter([First, Second, Finisher], rank: 30);
        LineupManager.Instance.SetChainAttack(LineupManager.KIND.WORLD, $"{First},{Second},{Finisher}");
        Fight();
        StageAIHandler.pauseAllAI();
        Director.InitChainAttack(LineupManager.KIND.WORLD, LineupManager.ENEMY.MAX);
        Director.isBlueAutoUse = false;
        int lit = 0;
        Director.SetFirstChainButtonAction = slot => lit = slot;
        boss.Get<StageAnimationHandler>()!.SendKnockDown(boss, 0.1f);
        Until(0);
        Until(ChainAttackManager.NoHero);
        Seconds(late);
        // Noted just before the click, so that only later damage can make the difference.
        int full = Of(boss).curHp;
        Director.ClickChainAttack(); // There is no display with its button here.
        Assert.That(Director.isPlayingChainAttack, Is.EqualTo(isStruck));
        Seconds(1);
        Assert.That(Of(boss).curHp < full, Is.EqualTo(isStruck));

        void Until(int slot)
        {
            // Waits at most 600 frames, so a slot that is never reported fails the check below
            // instead of blocking the test.
            for (int i = 0; i < 600 && lit != slot; i++) Seconds(FrameTime);
            Assert.That(lit, Is.EqualTo(slot));
        }
    }

    [Test]
    public void Enemy_stands_upright_while_a_story_offers_the_chain_attack_and_goes_on_afterwards([Values] bool isDown)
    {
        Place(First, true, 8, 7, 30);
        var boss = Place(Boss, false, 14, 7, 30);
        Fight();
        Seconds(0.1f);
        StageAIHandler.pauseAllAI();
        StageAIHandler.pauseHeroAI();
        var actor = boss.Get<StageAnimationHandler>()!;
        // Picks an animation and a moment in it: one second into lying down, or half a second into
        // the first skill. The offer interrupts the boss there.
        var (clip, moment) = isDown ? (actor.Clips.Down!, 1) : (actor.Clips.Skills[0]!, 0.5f);
        if (isDown) actor.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        else actor.Clips.PlayAnew(clip, 1);
        while (clip.Time < moment) Seconds(FrameTime);
        var offer = Director.Start(Director.OfferEventChainAttackForLowHPTarget());
        Seconds(2);
        // During the offer, the clip stands in its last tenth, while the boss still counts as down
        // if it was before.
        Assert.That((Director.OfferedTarget, actor.IsDown, clip.Time > clip.Length * 0.9f),
            Is.EqualTo((boss, isDown, true)));
        // Waits for the offer to run out by itself, for at most 1,500 frames.
        for (int i = 0; i < 1500 && !offer.Ended; i++) Seconds(FrameTime);
        Assert.That((offer.Ended, actor.IsDown), Is.EqualTo((true, isDown)));
        // The clip is set back to where it was interrupted, so the boss continues from there and
        // doesn't skip the rest.
        Assert.That(clip.Time, Is.EqualTo(moment).Within(0.1));
    }

    [Test]
    public void Chain_attack_of_a_story_strikes_the_weakest_boss()
    {
        foreach (var (id, z) in ((int, float)[])[(First, 7), (Second, 9), (Finisher, 5)]) Place(id, true, 8, z, 30);
        (int Id, float Z, float Health)[] places = [(Boss, 3, 0.9f), (Boss, 7, 0.6f), (Boss, 11, 0.8f),
            (Monster, 5, 0.1f)];
        // Keeps the order of the places, so that health and results can be matched by index.
        StageUnitStatus[] foes = [.. places.Select(foe => Of(Place(foe.Id, false, 14, foe.Z, 30)))];
        Fight();
        Seconds(0.1f);
        StageAIHandler.pauseAllAI();
        StageAIHandler.pauseHeroAI();
        foreach (var (foe, place) in foes.Zip(places)) foe.SetHP((int)(foe.GetBaseHP() * place.Health));
        // Noted after the health has been lowered, as the comparison must show only the damage of
        // the attack.
        int[] before = [.. foes.Select(foe => foe.curHp)];
        // The loop below stops at the first loss of health, or after 100 steps of 0.2 seconds,
        // which is 20 seconds.
        Director.PlayEventChainAttackForLowHPTarget();
        // A story always shows the film.
        for (int i = 0; i < 100 && foes.Zip(before).All(foe => foe.First.curHp == foe.Second); i++) Seconds(0.2f);
        // Only the boss with 60 percent may have lost health, not those with 90 and 80.
        Assert.That(foes.Select((foe, i) => foe.curHp < before[i]), Is.EqualTo(new[] { false, true, false, false }),
            "the monster is weaker, but it isn't a target of chain attacks");
    }
}
