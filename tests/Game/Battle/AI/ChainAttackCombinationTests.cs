/*
 * Plays chain attacks with many combinations of heroes and checks that the battle is intact
 * afterwards. End does most of the work for the large test: it resets dice, buffs and health,
 * sends the command, advances the loop until time and camera are back to normal, and returns the
 * damage. Its results for the short and the filmed form are then compared. The other tests cover a
 * boss that knocks itself down, objects destroyed in the middle of the film and arrows that
 * outlast the attack. Film and short form are chosen by the shared setting chainSkill, 1 or 0.
 */
namespace Fablemarch.Game.Tests;

public sealed class ChainAttackCombinationTests : BattleBed
{
    const int Boss = 2004, Colossal = 9400, MouseKing = 9004;

    ChainAttackManager Director => Field.chainAttackManager;

    [Test]
    public void Every_hero_can_perform_a_chain_attack_alone_in_pairs_and_in_threes()
    {
        Loop.View.HasWindow = true;
        // The cast comes from the unit data, so a new hero whose skill 7 does damage is tested
        // without a change here.
        int[] cast = [.. StageUnitScript.GET_LIST()
            .Where(unit => unit.kind == Unit.KIND.HERO && unit.GetSkill(7).Damage > 0).Select(unit => unit.id)];
        Assert.That(cast, Has.Length.GreaterThanOrEqualTo(30));
        // The heroes stand in rows of six: number 13 gets 2 + 1 and 2 + 2, that is, 3 and 4.
        SceneObject[] heroes = [.. cast.Select((id, i) => Place(id, isBlue: true, 2 + i % 6, 2 + i / 6, rank: 30))];
        SceneObject[] foes = [Place(Boss, isBlue: false, 14, 4, rank: 99),
            Place(Colossal, isBlue: false, 18, 8, rank: 99),
            Place(MouseKing, isBlue: false, 14, 12, rank: 99)];
        Fight();
        foreach (var unit in Teams.getAll(true, []))
        {
            unit.Get<StageAIHandler>()!.isPause = true;
            // Units without an Agent are skipped.
            unit.Get<Agent>()?.Enabled = false; // Keeps the units in their places.
        }
        Seconds(1);
        for (int i = 0; i < heroes.Length; i++)
            for (int count = 1; count <= 3; count++)
            {
                // Partners are 7 and 14 places further on, wrapping around at the end. With at
                // least 30 heroes, the three are always different.
                var told = Enumerable.Range(0, count).Select(n => heroes[(i + 7 * n) % heroes.Length]).ToArray();
                // The three counts of one hero lead to three different foes: for hero 0 these are
                // 1, 2 and 0.
                var foe = foes[(i + count) % foes.Length];
                int inShort = End(told, foe, isFilmed: false, longest: 5),
                    filmed = End(told, foe, isFilmed: true, longest: 15);
                // Without this, two attacks that both do nothing would count as equal.
                Assert.That(inShort, Is.GreaterThan(0));
                Assert.That(filmed, Is.EqualTo(inShort).Within(1).Percent,
                    $"{string.Join(", ", told.Select(hero => hero.Name))}: some grow with each blow, nothing else may differ");
            }
    }

    [Test]
    public void Boss_knocked_down_by_its_own_skill_strikes_first_and_then_can_be_attacked_in_a_chain()
    {
        const int Cuckoo = 9005;
        var hero = Place(3, isBlue: true, 10, 7, rank: 300);
        var boss = Place(Cuckoo, isBlue: false, 13, 7, rank: 30);
        Fight();
        // Ends as soon as the boss is a target, at the latest after 10 seconds. A boss that never
        // falls then fails the check below instead of blocking the test.
        for (float t = 0; t < 10 && Director.blueChainAttackTargetStatus.Count == 0; t += FrameTime) Seconds(FrameTime);
        Assert.That(Director.blueChainAttackTargetStatus, Is.EqualTo(new[] { boss.Get<StageUnitStatus>() }));
        // The stunned hero shows that the boss's skill struck before the boss became a target.
        Assert.That(hero.Get<StageBuffHandler>()!.getBuffExist(Unit.BUFF_KIND.BUFF_STUN), Is.True);
    }

    [TestCase(0)]
    [TestCase(1)]
    [TestCase(2)]
    public void Battle_continues_if_a_unit_or_the_film_is_destroyed_during_a_chain_attack(int lost)
    {
        Loop.View.HasWindow = true;
        SceneObject hero = Place(3, isBlue: true, 8, 7, rank: 30), foe = Place(Boss, isBlue: false, 14, 7, rank: 30);
        Fight();
        Seconds(0.1f);
        Director.SendChainAttackCommand(hero, null, null, foe, isForced: true);
        Seconds(3);
        // Time nearly stands still, which shows that the film is running at the moment of the
        // loss.
        Assert.That(Loop.Clock.Scale, Is.LessThan(0.01f));
        // The array is built in full for each case, so the film must exist even if a unit is the
        // one destroyed. Index 0 is the hero, 1 the foe and 2 the film.
        new[] { hero, foe, Loop.Scenes.Root.GetBelow<ChainAttackFilm>()!.Object }[lost].Destroy();
        Seconds(6);
        // The loss must not leave the battle slowed down, without its main camera or with a camera
        // that no longer updates.
        Assert.That(
            (Loop.Clock.Scale, BattleContext.Camera.mainCameraObject!.Active, BattleContext.Camera.cameraNotUpdate),
            Is.EqualTo((1, true, false)));
        Seconds(14);
        Assert.That(Director.isPlayingChainAttack, Is.False);
    }

    [Test]
    public void Arrow_rain_of_Atalanta_follows_her_chain_attack_and_ends()
    {
        const int Atalanta = 13;
        Loop.View.HasWindow = true;
        SettingManager.Instance.settingData.chainSkill = 0;
        SceneObject first = Place(3, isBlue: true, 8, 7, rank: 30),
            finisher = Place(Atalanta, isBlue: true, 8, 9, rank: 30),
            foe = Place(Boss, isBlue: false, 14, 7, rank: 99);
        Fight();
        for (int again = 0; again < 2; again++) // The second time, the arrows come from the pool.
        {
            Director.SendChainAttackCommand(first, finisher, null, foe, isForced: false);
            // One frame passes before the scale is checked, so that the attack has begun to slow
            // time when the loop starts.
            Loop.Advance(FrameTime);
            while (Loop.Clock.Scale < 1) Loop.Advance(FrameTime);
            Seconds(1.2f);
            int flying = Arrows();
            Assert.That(flying, Is.InRange(9, 27));
            Loop.Clock.Scale = 0;
            // The frames are advanced directly while the scale is 0, so 90 frames pass without any
            // time in the battle.
            for (int i = 0; i < 90; i++) Loop.Advance(FrameTime);
            Assert.That(Arrows(), Is.EqualTo(flying), "arrows stop during a pause");
            Loop.Clock.Scale = 1;
            Seconds(1.6f);
            // The arrows have to be gone before the second round, which would otherwise count old
            // ones too.
            Assert.That(Arrows(), Is.Zero);
            while (Director.isPlayingChainAttack) Loop.Advance(0.5f);
        }

        int Arrows()
        {
            // The list is rented and goes back when the method ends; the count is read before
            // that.
            using var arrows = Loop.RentList<ArrowEffect>();
            Loop.Scenes.Root.CollectBelow(arrows);
            return arrows.Count;
        }
    }

    /// <summary>Lets heroes perform a chain attack and returns its damage.</summary>
    int End(SceneObject[] heroes, SceneObject foe, bool isFilmed, float longest)
    {
        // Both generators start from the same point in each call, so the short and the filmed form
        // get the same random numbers.
        Mathfx.setSeed("the same dice");
        CommandDice.Begin(7);
        SettingManager.Instance.settingData.chainSkill = isFilmed ? 1 : 0;
        // Buffs from a chain attack would increase the damage of the next one.
        foreach (var unit in heroes.Append(foe)) unit.Get<StageBuffHandler>()!.removeAllBuff(isRevival: false);
        var status = foe.Get<StageUnitStatus>()!;
        status.setCurHp();
        int before = status.GetCurrentHP();
        // Taken before the command and compared afterwards, because the attack must leave each
        // unit where and how it stood.
        string[] stand = [.. heroes.Append(foe).Select(Stand)];
        var (eye, seen) = (BattleContext.Camera.mainCameraObject!, BattleContext.Camera.uiCamera!.Layers);
        // A missing second or third hero is passed as null.
        Director.SendChainAttackCommand(heroes[0], heroes.ElementAtOrDefault(1), heroes.ElementAtOrDefault(2), foe,
            isForced: false);
        double begun = Loop.Clock.RealNow;
        // Both conditions are needed: the attack is over for the player only when time runs
        // normally and the main camera is on again.
        while (Loop.Clock.Scale < 1 || !eye.Active)
        {
            Loop.Advance(FrameTime);
            // Measured in real time, because the battle's own time is slowed during the attack.
            Assert.That(Loop.Clock.RealNow - begun, Is.LessThan(longest), "the chain attack takes too long");
        }
        // Read before the waiting below, so that damage done after the attack isn't counted.
        int taken = before - status.GetCurrentHP();
        Assert.That(heroes.Append(foe).Select(Stand), Is.EqualTo(stand));
        Assert.That((eye.Active, BattleContext.Camera.uiCamera.Layers, BattleContext.Camera.cameraNotUpdate),
            Is.EqualTo((true, seen, false)));
        while (Director.isPlayingChainAttack) Loop.Advance(0.5f);
        Seconds(1);
        return taken;
    }

    /// <summary>
    /// Describes whatever an attack might leave changed. As text, a difference shows at once which
    /// unit and which value it concerns. The unit must have a parent.
    /// </summary>
    static string Stand(SceneObject unit) =>
        $"{unit.Name} {unit.Transform.Position} {unit.Transform.LocalScale} {unit.Layer} {unit.Parent!.Name}";
}
