namespace Fablemarch.Battle;

// Places monsters and objects of the map.
public sealed partial class PlacementManager
{
    /// <summary>Name of the template object for the vine on which some monsters climb down.</summary>
    public const string Vine = "jungle_vine";
    /// <summary>Height in metres at which the vine's object stands. The vine hangs down from there.</summary>
    public const float VineHeight = 3;

    public SceneObject? InitMobObject(PlacementUnitData data, int section, HeroData? hero)
    {
        hero ??= new HeroData(data.ID, 0, 0);
        var script = hero.UNIT_SCRIPT;
        if (script.kind == Unit.KIND.SUPERMONSTER) return InitSuperMonsterObject(data, section, hero);

        var entrance = (MobAppearDirection.DIRECTION_KIND)data.DK;
        bool isBlue = entrance == MobAppearDirection.DIRECTION_KIND.MOB_ITEM;
        if (SetComponents(hero, isBlue ? 0 : 1) is not { } unit) return null;
        setSpray(unit, hero);
        var mind = unit.Get<StageAIHandler>()!;
        mind.Spawn.Set(data.S, data.T, data.DD, data.PL);
        mind.SetTeam(isBlue);
        unit.Transform.LocalEuler = new(0, data.RY, 0);
        if (unit.Get<Collider>() is { } body) body.Enabled = false;
        SetTagAndNav(unit, script.kind, isStatue: false);
        unit.Transform.LocalPosition = new(data.PX, 0, data.PZ);
        mind.isLineOut = data.LO;
        if (data.LO) unit.Add<ApartSign>();
        if (script.template == Vine)
        {
            unit.Transform.LocalPosition += new Vector3(0, VineHeight, 0);
            unit.Active = !BattleContext.Units.IsSpecialMoveTool(unit);
            return unit;
        }

        EntranceSetup.Prepare(unit, data);
        unit.Active = true;
        bool isObject = Unit.isObject(script.kind);
        bool isSeenBefore = entrance == MobAppearDirection.DIRECTION_KIND.FENCE || isObject && !isBlue;
        if (!isSeenBefore)
        {
            if (data.PL && data.S < 2) unit.Get<ShadowScript>()?.TurnOnShadow();
            else mind.setDeactiveDelay(0);
        }
        EquipDefaultItem(unit, hero);
        if (isBlue && !isObject)
        {
            ShowGauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
            unit.Get<ShadowScript>()!.SetFloor(isNPC: true, isBlue: true, isInitShadow: true);
        }

        int wave = WaveOf(data, section);
        if (isBlue) BattleContext.Units.AddBlueTeam(unit, isSummon: false, isLinkUnit: false, wave);
        else BattleContext.Units.AddRedTeam(unit, isSummon: false, isLinkUnit: false, wave);
        return unit;
    }

    /// <summary>Gives bosses and those who look like heroes the item of their table row.</summary>
    static void EquipDefaultItem(SceneObject unit, HeroData hero)
    {
        var script = hero.UNIT_SCRIPT;
        if (script.kind != Unit.KIND.BOSS && !Unit.isHeroDirectionKind(script.kind)) return;
        if (ItemScript.GET(script.default_item) is { } item)
            ItemTransfromScript.EQUIP_ITEM(unit, hero.ID, item, ItemTransfromScript.Part.Auto, IsChangeItem: true);
    }

    /// <summary>
    /// Places an interaction object, to which the player can send heroes. It looks like a window unless the stage has
    /// its own figure.
    /// </summary>
    public SceneObject? InitInteraction(HeroData hero, Vector3 position, int section)
    {
        var unit = InteractionManager.PickupFigure is { } own
            ? SetComponents(hero, 1, Resources.Load<SceneObject>(own)!)
            : SetComponents(hero, 1);
        if (unit == null) return null;
        unit.Get<StageAIHandler>()!.SetTeam(isBlue: false);
        SetTagAndNav(unit, hero.UNIT_SCRIPT.kind, isStatue: false);
        // Faces the camera.
        (unit.Transform.LocalPosition, unit.Transform.LocalEuler) = (position, new(0, 180, 0));
        ShowGauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        unit.Active = true;
        BattleContext.Units.AddRedTeam(unit, isSummon: false, isLinkUnit: false, section + 1);
        BattleContext.Field.interactionManager?.AddInteractionObject(unit);
        return unit;
    }

    /// <summary>Number of the wave or section in which the unit appears, from 1.</summary>
    static int WaveOf(PlacementUnitData data, int section) =>
        (GameMaster.Instance.IsWaveType() ? data.WN : section) + 1;

    /// <summary>Gives a unit its tag, its health bar, and an agent or an obstacle.</summary>
    /// <param name="isStatue">Whether the unit is a super monster that never moves.</param>
    static void SetTagAndNav(SceneObject unit, Unit.KIND kind, bool isStatue)
    {
        switch (kind)
        {
            case Unit.KIND.HERO or Unit.KIND.NPC:
                unit.Tag = "hero";
                AddAgent(unit);
                ShowGauge(unit, HeroStateManager.HP_GAUGE_TYPE.LEAGUE);
                break;
            case Unit.KIND.MOB or Unit.KIND.MIDDLEBOSS or Unit.KIND.BOSS:
                unit.Tag = kind switch { Unit.KIND.MOB => "mob", Unit.KIND.BOSS => "boss", _ => "middleBoss" };
                AddAgent(unit);
                break;
            case Unit.KIND.OBJECT_DONTDESTROY or Unit.KIND.OBJECT_DESTROY or Unit.KIND.INTERACTION:
                unit.Tag = "box";
                StandFast(unit);
                if (kind == Unit.KIND.OBJECT_DESTROY) unit.GetOrAdd<Pickup>();
                if (kind == Unit.KIND.OBJECT_DONTDESTROY) BattleContext.Units.others.Add(unit);
                break;
            case Unit.KIND.SUPERMONSTER:
                unit.Tag = "supermonster";
                if (isStatue) StandFast(unit);
                else AddAgent(unit);
                unit.GetOrAdd<Obstacle>().Enabled = false;
                break;
        }
    }

    /// <summary>Prevents the unit from moving and makes it an obstacle for others.</summary>
    static void StandFast(SceneObject unit)
    {
        unit.Get<Agent>()?.DestroyNow();
        unit.GetOrAdd<Body>().Kinematic = true;
        if (unit.Get<Obstacle>() == null && unit.Get<Collider>() is { } body)
            (unit.Add<Obstacle>().Size, unit.Get<Obstacle>()!.Radius) = (body.Size, body.Radius);
    }
}
