namespace Fablemarch.Battle;

/// <summary>What all modes do alike when they set up their stage: the lineups as they enter the log,
/// the units of the map, the grid on which the heroes stand.</summary>
public abstract class StageSettingManager : ISettingManager
{
    static BattleMode Mode => BattleMode.Current;

    /// <summary>The opposing lineup; null where there is none.</summary>
    protected virtual HeroData?[]? Foes => null;

    public override void Init(MapSettingManager manager) => this.manager = manager;

    public override IEnumerator<Wait> Loading()
    {
        Prepare();
        yield return Wait.Frame;

        var lineup = LineupManager.Instance.GetLineup(Mode.Lineup, completed: false)!;
        Send(Command.Type.commandBlueInfo, manager.GetHeroInfoToString(manager.GetHeroInfos(lineup)));
        if (Foes is { } foes) Send(Command.Type.commandRedInfo, manager.GetHeroInfoToString(manager.GetHeroInfos(foes)));
        else Send(Command.Type.commandRedInfo);
        Send(Command.Type.commandCRC, Mathfx.DATA_CRC);
        foreach (var hero in lineup) if (hero != null) ILobby.Current.OnHeroFielded(Mode.Lineup, hero);
    }

    public override void PreadingEventActor() { }

    public override void SettingRedTeam() => manager.LoadMapFile(GetMapFileName());

    public override IEnumerator<Wait> LoadingActor(PlacementUnitData placement, int wave)
    {
        var hero = new HeroData(placement.ID, RankOf(placement.ID, wave), 0);
        var kind = hero.UNIT_SCRIPT.kind;
        var placed = BattleContext.Field.placementmanager;
        var unit = kind == Unit.KIND.NPC ? placed.InitNPC(hero, placement) : placed.InitMobObject(placement, wave, hero);
        if (unit == null) yield break;
        manager.PreloadUnit(hero, unit);
        if (kind == Unit.KIND.BOSS)
        {
            BattleContext.Units.boss = unit;
            if (BattleContext.Field.ResultUIManager != null) BattleContext.Field.ResultUIManager.bossTemplateName = hero.UNIT_SCRIPT.template;
        }
        manager.SetDialog(unit, placement);
        Placed(unit);
    }

    public override IEnumerator<Wait> LoadingInteraction(MapJsonManager.InteractionSpotLocationData spot, int unitId, int wave)
    {
        yield return Wait.Frame;
        var hero = new HeroData(unitId, RankOf(unitId, wave), 0);
        if (BattleContext.Field.placementmanager.InitInteraction(hero, new(spot.PX, 0, spot.PZ), wave) is not { } unit) yield break;
        yield return Wait.Frame;
        manager.PreloadUnit(hero, unit);
        yield return Wait.Frame;
    }

    public override List<PlacementUnitData> GetDoDataList(List<PlacementUnitData>? placements, int wave) => placements ?? [];

    /// <summary>Seven rows of five, counted from the front.</summary>
    /// <param name="isCorrection">The four outermost cells that are not in a corner stand a little further out.</param>
    public override Vector3 GetHeroPosition(int cell, bool isBlue, bool isCorrection)
    {
        float ahead = GRID_X / 2 - cell / GRID_Y, aside = cell % GRID_Y - GRID_Y / 2;
        if (isCorrection)
            switch (cell)
            {
                case 12 or 32: ahead += cell == 12 ? 0.5f : -0.5f; break;
                case 20 or 24: aside += cell == 20 ? -0.5f : 0.5f; break;
            }
        return PlaceOf(ahead, aside);
    }

    public override Quaternion GetHeroRotation() => Quaternion.Identity;

    /// <summary>Before the heroes stand in the log: what has to be there by then.</summary>
    protected virtual void Prepare() { }

    /// <summary>A unit of the map stands there now.</summary>
    protected virtual void Placed(SceneObject unit) { }

    /// <summary>How strong a unit of the map is.</summary>
    protected abstract int RankOf(int unit, int wave);

    /// <summary>Seen from the middle of the lineup.</summary>
    /// <param name="ahead">In rows.</param>
    /// <param name="aside">In columns.</param>
    protected abstract Vector3 PlaceOf(float ahead, float aside);

    protected void Send(Command.Type type, params CommandParameters parameters) => Command.send(Command.KIND.HERO_INFO, manager.Object, type, parameters);
}
