/*
 * Tests the portals that heroes destroy in a battle: the buffs they give, how these depend on the
 * seed, and the panel that sends heroes to them. Most tests place units, let Listen subscribe to
 * their buff events, then call Build to set up portals and Break to destroy them by index. Listen
 * has to come before Break, because buffs given earlier are not recorded. The portals are kept by
 * Field.interactionManager, which Build creates if the battle has none yet. The panel test leaves
 * out Listen and Break and drives the interface in simulated time instead.
 */
namespace Fablemarch.Game.Tests;

public sealed class PortalTests : BuffBed
{
    const int Portal = 9370, Trojan = 9400;

    static readonly int[] blessings = [7200, 7201, 7202, 7203];

    [Test]
    public void Each_portal_gives_the_team_one_buff_and_the_last_one_weakens_the_summon()
    {
        var hero = Place(Joan, true, 4, 7);
        var monster = Place(Trojan, false, 20, 7);
        var wolf = Place(1001, false, 20, 11);
        var given = Listen(hero, monster, wolf);
        Build();
        Break(hero, 0, 1, 2);
        // Checked while one portal still stands, which proves that it takes the last portal to
        // weaken the monster.
        Assert.That(given[monster], Is.Empty);
        Assert.That(Field.interactionManager!.GetInteractionHandler(2)!.IsDie(), Is.True);
        Break(hero, 3);
        // EquivalentTo ignores the order, since the seed decides it, but a missing or repeated id
        // still fails.
        Assert.That(given[hero], Is.EquivalentTo(blessings));
        Assert.That((given[monster], given[wolf]), Is.EqualTo((new List<int> { 7204 }, new List<int>())));
    }

    [Test]
    public void Same_seed_gives_the_same_portal_buffs()
    {
        var hero = Place(Joan, true, 4, 7);
        Place(Trojan, false, 20, 7); // Without an enemy the battle would be won.
        var given = Listen(hero);
        var rounds = new List<int[]>();
        foreach (string seed in (string[])["a", "a", "b", "c", "d"])
        {
            // Set before Build, so that setting up and destroying the portals draw from the same
            // random sequence in rounds with an equal seed.
            Mathfx.setSeed(seed);
            Build();
            Break(hero, 0, 1, 2, 3);
            // The ids are copied because the listener keeps adding to the same list, which is
            // cleared for the next round.
            rounds.Add([.. given[hero]]);
            given[hero].Clear();
        }
        Assert.That(rounds[1], Is.EqualTo(rounds[0]));
        // One different round among b, c and d is enough, as two seeds may give the same order by
        // chance.
        Assert.That(rounds.Skip(2), Has.Some.Not.EqualTo(rounds[0]));
    }

    [Test]
    public void Three_portals_are_enough_and_heroes_at_a_destroyed_one_are_released()
    {
        var (hero, monster) = (Place(Joan, true, 4, 7), Place(Trojan, false, 20, 7));
        var given = Listen(hero, monster);
        Build((8, 4), (14, 4), (14, 11));
        Loop.Advance(FrameTime);
        // Three portals are addressed here as 1, 2 and 3, so an index is not simply the position
        // in the list of places.
        var portal = Field.interactionManager!.GetInteractionHandler(1)!;
        var mind = hero.Get<StageAIHandler>()!;
        portal.AddInteractionAttackers(mind);
        Assert.That((mind.isInteractionMode, mind.interactionTarget), Is.EqualTo((true, portal.Object)));
        Break(hero, 1);
        Assert.That((mind.isInteractionMode, portal.GetAttackers().Count), Is.EqualTo((false, 0)));
        Break(hero, 2, 3);
        Assert.That(given[monster], Is.EqualTo([7204]));
    }

    [Test]
    public void Portal_panel_sends_moves_and_recalls_heroes_while_the_battle_runs_slowly()
    {
        var hero = Place(Joan, true, 4, 7);
        Place(1, true, 4, 10); // The battle needs another hero.
        Place(Trojan, false, 20, 7);
        Build();
        Fight();
        Seconds(0.1f);
        var windows = Field.battleManager!.Object.GetBelow<InteractionUIManager>(hiddenToo: true)!;
        var data = hero.Get<StageUnitStatus>()!.GetHeroData();
        // First throws if none of the portals 0 to 2 heals, so portal 3, to which the hero moves
        // later, is certainly another one.
        int healing = Enumerable.Range(0, 3)
            .First(i => Field.interactionManager!.GetInteractionHandler(i)!.Effect == 0);
        windows.OpenUI(-1); // -1 selects the portal that heals.
        Seconds(0.5f);
        Assert.That((BattleManager.IsInteractionMode(), Loop.Clock.Scale),
            Is.EqualTo((true, GameTimeManager.INTERACTION_VALUE)));
        Assert.That(windows.Object.Part<Label>("Hint/Label").Text,
            Does.Contain(Field.interactionManager!.GetInteractionHandler(healing)!.GiftInWords));
        Assert.That(windows.Object.Part("Hint").Active);
        Assert.That(Field.interactionManager!.IsMissed, "nobody was sent yet");
        windows.ClickHero(data);
        Assert.That((At(), Field.interactionManager!.IsMissed), Is.EqualTo((healing, false)));
        Interface.Get(Loop).Click("Windows/Objects/BottomRight/Glass");
        windows.ClickHero(data);
        Assert.That(At(), Is.EqualTo(3), "moved");
        Interface.Get(Loop).Click("Windows/Objects/BottomRight/heroSet/Worker/Hero");
        Assert.That(At(), Is.EqualTo(-1), "the hero was recalled");
        windows.ClickHero(data);
        Assert.That(At(), Is.EqualTo(3));
        // Lets the hero come back after the first Fall; the second Fall is final and must free the
        // portal.
        Field.buffmanager.addPassiveBuff(hero, Row(Unit.BUFF_KIND.BUFF_REVIVAL, 50, value2: 1), HeroSkill.TARGET.SELF,
            IBuff.BUFF_ADD_TYPE.PASSIVE, 6, 0, true, false);
        Fall();
        Seconds(8);
        Assert.That((hero.Get<StageUnitStatus>()!.isEnd(), At()), Is.EqualTo((false, 3)),
            "the hero is at the portal again");
        Fall();
        Assert.That((At(), windows.Object.Find("Objects/BottomRight/heroSet")!.Active), Is.EqualTo((-1, false)),
            "the hero died at the portal");
        Interface.Get(Loop).Click("Windows/Close");
        Seconds(1);
        Assert.That((BattleManager.IsInteractionMode(), Loop.Clock.Scale), Is.EqualTo((false, 1f)));

        void Fall()
        {
            hero.Get<StageUnitStatus>()!.updateCurrentHP(1_000_000);
            hero.Get<StageAnimationHandler>()!.checkDie(null);
        }

        // Gives the index of the portal that lists the hero, or -1 if none does. Single throws if
        // two of them do, so a move that fails to leave the old portal is noticed.
        int At() =>
            Enumerable.Range(0, 4)
                .Where(i =>
                    Field.interactionManager!.GetInteractionHandler(i)!.IsInteractionAttacker(
                        hero.Get<StageAIHandler>()!))
                .DefaultIfEmpty(-1).Single();
    }

    /// <summary>Places portals around the middle in the order of a map.</summary>
    void Build(params (float X, float Z)[] places)
    {
        if (Field.interactionManager == null) Field.SetInteractionManager();
        if (places.Length == 0) places = [(8, 4), (14, 4), (8, 11), (14, 11)];
        foreach (var (x, z) in places)
            Field.placementmanager.InitInteraction(new HeroData(Portal, 1, 0), new(x, 0, z), 0);
        Field.interactionManager!.SetInteracionEffect();
    }

    void Break(SceneObject hero, params int[] places)
    {
        foreach (int place in places)
        {
            Loop.Advance(FrameTime);
            // A single hit of 100,000 destroys a portal.
            Field.interactionManager!.GetInteractionHandler(place)!.CheckDie(hero, 100_000);
        }
    }

    /// <summary>Records the ids of all buffs that the units get.</summary>
    static Dictionary<SceneObject, List<int>> Listen(params SceneObject[] units)
    {
        var given = units.ToDictionary(unit => unit, _ => new List<int>());
        foreach (var unit in units)
            unit.Get<StageBuffHandler>()!.onAddBuffEvent += buff => given[unit].Add(buff.Script.ID);
        return given;
    }
}
