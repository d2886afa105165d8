namespace Fablemarch.Battle;

/// <summary>Mode of the battles on the conquest map. The selected place defines the kind of battle.</summary>
public sealed class ConquestMode : BattleMode
{
    /// <summary>
    /// Attack bonus of the heroes, such as 0.05 for 5 %. The index is the number of party members from the player's
    /// clan.
    /// </summary>
    public static IReadOnlyList<float> ClanAttackBonus { get; } = [0, 0, 0, 0.05f, 0.08f, 0.12f];

    /// <summary>Factor for the attack of super monsters, by rank of the party.</summary>
    static readonly IReadOnlyList<float> Blows = [0.51f, 0.74f, 1.06f, 1.27f, 1.82f, 2.5f];

    public override GameMaster.SceneType Type => GameMaster.SceneType.CONQUEST;

    public override LineupManager.KIND Lineup => LineupManager.KIND.CONQUEST;

    public override bool NeedsFullLineup => true;

    public override string Scene => Place switch
    {
        { stage_kind: ConquestScript.StageKind.CONTROL } => DefenceMode.SceneOf(round: 0),
        { stage_kind: ConquestScript.StageKind.NAMED } => SummonMode.Arena,
        { stage_kind: not ConquestScript.StageKind.None } place => WorldMode.SceneOf(place.map_name),
        _ => Get(GameMaster.SceneType.UIFLOW).Scene,
    };

    public override string Music => Place?.stage_kind switch
    {
        ConquestScript.StageKind.CONTROL => "BGM_Defence",
        ConquestScript.StageKind.NAMED or ConquestScript.StageKind.BOSS => "BGM_Boss",
        ConquestScript.StageKind.HIDDEN => "BGM_War_night",
        _ => base.Music,
    };

    public override bool HasWaves => IsDefence || IsSummon;

    public override bool IsDefence => Place?.stage_kind == ConquestScript.StageKind.CONTROL;

    public override bool IsSummon => Place?.stage_kind == ConquestScript.StageKind.NAMED;

    /// <summary>
    /// Whether the rewards come with the result. False, because they come at the end of the conquest.
    /// </summary>
    public override bool RewardsImmediately => false;

    protected override string ResultTitle => $"{Lang.MSG("CONQUEST")}\n{Place?.name}";

    /// <summary>Table row of the selected place. Null if none is selected.</summary>
    internal static ConquestScript? Place => ConquestScript.GET(March.SelectStageId);

    static ConquestGameManager March => ConquestGameManager.Instance;

    public override int Price(int count, float discount) => BattlePrices.Conquest(March.rank);

    /// <summary>
    /// Prepares the battle without a request to the server, because the party has already paid for the conquest.
    /// </summary>
    public override void Request(int run, Action<BattlePreview?> answered)
    {
        if (March.IsOver || Place is not { stage_kind: not ConquestScript.StageKind.None } place
            || March.GetSelectStageData() is not { } state)
        {
            PopupMessage.MSG_WARNING(null, Lang.MSG("CONQUEST_OVER"), modal: true, null);
            answered(null);
            return;
        }
        if (state.IsComplete || March.ActionPoint == 0)
        {
            if (state.IsComplete) PopupMessage.MSG_WARNING(null, Lang.MSG("CONQUEST_PASSED"), modal: true, null);
            else March.AskToRestoreActionPoints();
            answered(null);
            return;
        }
        GameMaster.Instance.SelectedBattle.Seed = Digits.Text(Loop.Current.VisualDice.Below(int.MaxValue));
        answered(Choose(place, state));
    }

    /// <summary>
    /// Selects the defence waves or the super monster of the place, and returns the data for the loading screen.
    /// </summary>
    static BattlePreview Choose(ConquestScript place, ConquestGameManager.Stage state)
    {
        var (weather, strength) = state.GetWeather(March.rank);
        string superMonster = "";
        if (place.stage_kind == ConquestScript.StageKind.CONTROL)
        {
            DefenceManager.Instance.SetStartRound(1);
            DefenceManager.Instance.SetEnvironment(weather, strength);
        }
        else if (place.stage_kind == ConquestScript.StageKind.NAMED)
        {
            var monster = GameMaster.Instance.SelectedBattle.SummonTarget = state.GetSummonTarget(March.rank);
            superMonster = monster.Script.template;
        }
        bool isStage = place.stage_kind is not (ConquestScript.StageKind.CONTROL or ConquestScript.StageKind.NAMED);
        var enemies = isStage ? place.map_face.Select(StageUnitScript.GET).OfType<StageUnitScript>() : [];
        return new(GameMaster.SceneType.CONQUEST)
        {
            Title = place.name,
            Progress = state.IsOneFoe
                ? Lang.Format("LOADING_HEALTH", state.Health)
                : Lang.Format("LOADING_FIGHT", state.NextFight, state.Wins),
            Weather = strength < 1 ? weather : StageDataScript.ENV.NONE,
            Enemies = [.. enemies.Select(static unit => unit.template)],
            SummonFigure = superMonster,
        };
    }

    /// <summary>
    /// Returns the factors for a unit's strength. They include attack bonuses for heroes, and adapt enemies to the rank
    /// of the party.
    /// </summary>
    public override Handicap HandicapOf(HeroData unit, bool isBlue)
    {
        if (isBlue) return Handicap.None with { Atk = FindHeroAttack() };
        var (hp, atk, def, damage) = IsDefence ? DefenceMode.GetHandicap(unit) : Handicap.None;
        if (IsSummon)
        {
            const float Divisor = ConquestRanks.SuperMonsterDivisor;
            return new(hp / Divisor, atk / Divisor * Blows[March.rank], def, damage);
        }
        float lead = LeadOf(unit.ID), strength = ConquestRanks.EnemyStrength[March.rank];
        hp = hp / lead * strength;
        atk = atk / lead * strength;
        if (unit.UNIT_SCRIPT.kind == Unit.KIND.BOSS && March.GetSelectStageData() is { IsOneFoe: true } state)
        {
            hp = hp * state.Health / 100;
            if (Place!.stage_kind == ConquestScript.StageKind.BOSS) atk *= 1 + March.SkeletonKingFury;
        }
        return new(hp, atk, def, damage);
    }

    /// <summary>Returns the heroes' attack factor, which the place and members of their clan raise.</summary>
    static float FindHeroAttack()
    {
        float bonusOfPlace = BuffScript.GET(March.GetSelectStageData()?.buff ?? 0)?.Value ?? 0;
        return 1 + bonusOfPlace / 100f + ClanAttackBonus[Math.Min(March.ClanMemberCount, ClanAttackBonus.Count - 1)];
    }

    /// <summary>
    /// Returns the heading of the result page. It has no retry button if the place is complete or the conquest is over.
    /// </summary>
    internal override ResultHeader CreateHeader(ResultUIData result) =>
        base.CreateHeader(result) is var head && (March.IsOver || March.GetSelectStageData() is { IsComplete: true })
            ? head with { Start = "" }
            : head;

    public override Collider Wall(StageResourceManager field)
    {
        if (IsDefence) return field.defenceWall;
        return IsSummon ? field.summonWall : field.worldWall;
    }

    public override LineupRankingPage Page(ResultUIData result) => new(5, 0, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.ConquestLoader(March.SelectStageId);

    /// <summary>Returns to the conquest map, or to the lobby's WarIsland view if the conquest is over.</summary>
    public override void Leave()
    {
        if (March.IsOnConquest) GameMaster.Instance.SceneToConquestMain();
        else GameMaster.Instance.ToWarIsland("conquest");
    }

    /// <summary>
    /// Returns the divisor for a monster's health and attack. Monsters from later stages have a larger one.
    /// </summary>
    static float LeadOf(int unit) =>
        1 + 0.14f * Math.Clamp(unit / 1000 - 1, 0, 5) + 0.17f * Math.Max(unit / 1000 - 7, 0);

    /// <summary>
    /// Returns the current and full health of the boss, or of the super monster's core and then each of its parts.
    /// </summary>
    static IReadOnlyList<(int Now, int Whole)> Master()
    {
        SceneObject?[] body = BattleContext.Units.GetSuperMonster() is { } monster
            ? [monster, .. monster.Get<SuperMonsterController>()!.subParts]
            : [BattleContext.Units.boss];
        return [.. from one in body let status = one.OrNull()?.Get<StageUnitStatus>() where status != null
            select (status.GetCurrentHP(), status.GetBaseHP())];
    }

    /// <summary>Adds the battle to the progress of the place, and returns a result without rewards.</summary>
    internal static ResultUIData Tell(bool isWin)
    {
        March.AddRecord(isWin, Master());
        var result = new ResultUIData();
        result.initConquest();
        result.isWin = isWin;
        result.exp = 1;
        result.gold = 2;
        result.ball = 3;
        result.mod_id = 100;
        return result;
    }
}
