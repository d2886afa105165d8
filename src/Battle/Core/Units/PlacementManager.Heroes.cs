/*
 * Each Init method here lets SetComponents build the unit, and returns null if that yields none.
 * It then sets position, team and gauge, activates the unit and enters it in BattleContext.Units.
 * Lineup heroes also get a number in the roster, through SetHero. Summoned units go furthest:
 * their buffs and AI are started at once, while the other two methods leave that to later steps.
 */
namespace Fablemarch.Battle;

// Places heroes, allies and summoned units.
public sealed partial class PlacementManager
{
    /// <summary>Places a hero of a lineup.</summary>
    /// <param name="hero">Null for an empty place of the lineup, which is counted, too.</param>
    /// <param name="slot">Position in the lineup, from 0 to 4.</param>
    public SceneObject? InitHeroObject(HeroData? hero, bool isBlue, int slot, Vector3 position, Quaternion rotation)
    {
        var roster = BattleContext.Heroes;
        // Number of roster entries so far. It serves for empty places and for SetHeroVecs, while
        // SetHero gets a number made from the slot. The two agree only if places are filled in
        // order, blue team first.
        int heroNo = roster.heros.Count;
        if (hero == null || SetComponents(hero, isBlue ? 0 : 1) is not { } unit)
        {
            roster.setHeros(null, heroNo);
            SetHeroSlot(null, null, heroNo);
            return null;
        }
        (unit.Transform.LocalPosition, unit.Transform.LocalRotation) = (position, rotation);
        SetHeroVecs(position, heroNo);
        unit.Get<ShadowScript>()!.SetFloor(isNPC: false, isBlue, isInitShadow: true);
        var mind = unit.Get<StageAIHandler>()!;
        // Red heroes are numbered after the blue ones: if MEMBEM_MAX is 5, slot 2 is number 2 for
        // blue and 7 for red. Team and number are set before the unit becomes active.
        SetHero(unit, isBlue, isBlue ? slot : slot + LineupManager.MEMBEM_MAX);
        unit.Active = true;
        mind.setDeactiveDelay(0.1f);
        bool isDuel = GameMaster.Instance.IsPVP();
        ShowGauge(unit, isDuel ? HeroStateManager.HP_GAUGE_TYPE.LEAGUE : HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        if (isBlue)
        {
            BattleContext.Units.AddBlueTeam(unit, isSummon: false, isLinkUnit: false, 0);
            SetHeroSlot(unit, hero, slot);
        }
        else
        {
            // GetBaseMaxHP loads missing stats by itself, but getters such as GetMovingSpeed
            // expect them to be there.
            unit.Get<HeroBattleData>()!.Init();
            BattleContext.Units.AddRedTeam(unit, isSummon: false, isLinkUnit: false, 0);
        }
        Outfit.From(hero).ApplyTo(unit);
        BattleContext.MapSettings.OrNull()?.PreloadUnit(hero, unit);
        return unit;
    }

    /// <summary>
    /// Roster and animation handler must receive the same number, so that a unit can be found by
    /// the number it carries.
    /// </summary>
    public void SetHero(SceneObject unit, bool isBlue, int heroNo)
    {
        AddAgent(unit);
        unit.Tag = "hero";
        BattleContext.Heroes.setHeros(unit, heroNo);
        unit.Get<StageAnimationHandler>()!.setHeroNo(heroNo);
        unit.Get<StageAIHandler>()!.SetTeam(isBlue);
    }

    /// <summary>Places an ally that the map defines.</summary>
    public SceneObject? InitNPC(HeroData hero, PlacementUnitData data)
    {
        // This is a field, and it is set even if SetComponents then returns null: it holds the
        // place of the last ally requested.
        linkVec = new(data.PX, 0, data.PZ);
        if (SetComponents(hero, 0) is not { } unit) return null;
        var mind = unit.Get<StageAIHandler>()!;
        mind.Spawn.Set(data.S, data.T, data.DD, data.PL);
        AddAgent(unit);
        unit.Tag = "hero";
        // The marker is optional: without its template the ally is placed all the same. The copy
        // hangs below the unit, so a local position of zero centres it there.
        if (Resources.Load<SceneObject>(RangeMarkerTemplate) is { } marker)
        {
            var range = marker.Copy(unit);
            (range.Name, range.Transform.LocalPosition) = (RangeMarkerTemplate, Vector3.Zero);
        }
        mind.SetTeam(isBlue: true);
        (unit.Transform.LocalEuler, unit.Transform.LocalPosition) = (new(0, data.RY, 0), linkVec);
        ShowGauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        unit.Get<ShadowScript>()!.SetFloor(isNPC: true, isBlue: true, isInitShadow: true);
        unit.Active = true;
        mind.setDeactiveDelay(0);
        BattleContext.Units.AddBlueTeam(unit, isSummon: false, isLinkUnit: true, 0);
        Outfit.From(hero).ApplyTo(unit);
        return unit;
    }

    /// <summary>Places a unit that another one has summoned.</summary>
    /// <param name="owner">Unit whose rank the summoned unit gets.</param>
    /// <param name="attacker">Unit whose team the summoned unit joins.</param>
    public SceneObject? InitSummonObject(int id, Vector3 position, Quaternion rotation, SceneObject owner,
        SceneObject attacker)
    {
        const float UnfoldingSeconds = 0.22f; // The unit unfolds from the ground.
        const float Paleness = 0.5f; // Of units that are summoned in a match.
        // Team and rank can come from two different units: the attacker decides the side, the
        // owner the rank.
        bool isBlue = attacker.Get<StageAIHandler>()!.IsBlueTeam();
        var hero = new HeroData(id, owner.Get<StageUnitStatus>()!.herodata.Rank, 0);
        if (SetComponents(hero, isBlue ? 0 : 1) is not { } unit) return null;
        (unit.Transform.LocalPosition, unit.Transform.Rotation) = (position, rotation);
        if (isBlue) BattleContext.Units.AddBlueTeam(unit, isSummon: true, isLinkUnit: false, 0);
        else BattleContext.Units.AddRedTeam(unit, isSummon: true, isLinkUnit: false, 0);

        var mind = unit.Get<StageAIHandler>()!;
        mind.Serve(owner, isBlue);
        mind.SetTeam(isBlue);
        unit.GetOrAdd<ShadowScript>().SetFloor(isNPC: false, isBlue: false, isInitShadow: false);
        ShowGauge(unit, HeroStateManager.HP_GAUGE_TYPE.SUMMON);
        unit.Active = true;
        // Otherwise the player would take it for one of the ten heroes.
        if (BattleMode.Current.IsDuel)
            foreach (var figure in unit.Get<ActorFxEvent>()!.charRenderer)
                figure.Material = figure.Material with { Pale = Paleness };
        // Needs the final position of the unit, which it copies once.
        ShowArrival(unit);
        unit.Get<ReactionPose>()?.Unfold(UnfoldingSeconds);

        unit.Get<StageBuffHandler>()!.init();
        mind.startAI();
        // Comes after startAI, because units get full health when their AI starts.
        mind.Spawn.ShowHealth();
        if (hero.UNIT_SCRIPT.bomb == Unit.BOMB.AVAILABLE) unit.Get<ActorFxEvent>()?.FxEffectEvent(BombEffectIndex);
        // Only units with a speed above 0 get an Agent here, the component by which EntranceSetup,
        // too, recognises units that walk. At 0 or below, StandFast takes over.
        if (hero.UNIT_SCRIPT.hero_move_speed > 0)
        {
            if (unit.Get<Collider>() is { } body) body.Trigger = true;
            unit.GetOrAdd<Agent>();
        }
        else StandFast(unit);
        return unit;
    }

    /// <summary>
    /// The effect hangs below the map, not the unit, so it stays at the place of arrival when the
    /// unit walks off. It removes itself after 2 seconds, and a missing template only means that no
    /// effect appears.
    /// </summary>
    void ShowArrival(SceneObject unit)
    {
        if (Resources.Load<SceneObject>("pet_recall_00") is not { } template) return;
        var effect = template.Copy(map);
        effect.Transform.LocalPosition = unit.Transform.LocalPosition;
        effect.DestroyAfter(2);
    }

    /// <summary>
    /// Does nothing in a battle without display. For an empty place, unit and hero are both null.
    /// </summary>
    static void SetHeroSlot(SceneObject? unit, HeroData? hero, int slot)
    {
        BattleContext.Display?.SetHero(unit, hero, slot);
    }
}
