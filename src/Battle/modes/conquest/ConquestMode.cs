namespace Fablemarch.Battle;

/// <summary>A place on the march of a party. What kind of battle it is depends on the place.</summary>
public sealed class ConquestMode : BattleMode
{
    /// <summary>How much harder the heroes hit with three, four and five of one company at the fire.</summary>
    public static IReadOnlyList<float> ClanAttackBonus { get; } = [0, 0, 0, 0.05f, 0.08f, 0.12f];

    /// <summary>What weapons and bookmarks make of heroes who are up to each class. Enemies have none, and are worth as much.</summary>
    static readonly IReadOnlyList<float> Equipment = [1.22f, 1.55f, 2, 2.2f, 2.95f, 3.65f];

    /// <summary>The same of a colossal's blows, class by class: on Drumrock it wakes for heroes who have come further.</summary>
    static readonly IReadOnlyList<float> Blows = [0.51f, 0.74f, 1.06f, 1.27f, 1.82f, 2.5f];

    /// <summary>How much more a colossal is worth than its rank says.</summary>
    const float Colossal = 1.2f;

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

    /// <summary>The march pays at its end.</summary>
    public override bool RewardsImmediately => false;

    protected override string ResultTitle => $"{Lang.MSG("CONQUEST")}\n{Place?.name}";

    /// <summary>The one that was chosen on the map.</summary>
    internal static ConquestScript? Place => ConquestScript.GET(March.SelectStageId);

    static ConquestGameManager March => ConquestGameManager.Instance;

    public override int Price(int count, float discount) => BattlePrices.Conquest(March.rank);

    /// <summary>Nobody is asked: the party has paid, and what happens on its way only its games know.</summary>
    public override void Request(int run, Action<BattlePreview?> answered)
    {
        if (March.IsOver || Place is not { stage_kind: not ConquestScript.StageKind.None } place || March.GetSelectStageData() is not { } state)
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

    /// <summary>Sets up what the battle reads of the place.</summary>
    static BattlePreview Choose(ConquestScript place, ConquestGameManager.Stage state)
    {
        var (weather, superMonster) = (place.env_kind, "");
        if (place.stage_kind == ConquestScript.StageKind.CONTROL)
        {
            DefenceManager.Instance.SetStartRound(1);
            DefenceManager.Instance.SetEnvironment(weather, place.env_value[March.rank]);
        }
        else if (place.stage_kind == ConquestScript.StageKind.NAMED)
        {
            var monster = GameMaster.Instance.SelectedBattle.SummonTarget = state.GetSummonTarget(March.rank);
            (weather, superMonster) = (SummonScript.GET(monster.Unit)?.envKind ?? StageDataScript.ENV.NONE, monster.Script.template);
        }
        return new(GameMaster.SceneType.CONQUEST)
        {
            Title = place.name,
            Progress = state.IsOneFoe ? Lang.FORMAT("LOADING_HEALTH", state.Health) : Lang.FORMAT("LOADING_FIGHT", state.NextFight, state.Wins),
            Weather = weather,
            Enemies = place.stage_kind is not (ConquestScript.StageKind.CONTROL or ConquestScript.StageKind.NAMED)
                ? [.. place.map_face.Select(StageUnitScript.GET).OfType<StageUnitScript>().Select(unit => unit.template)]
                : [],
            SummonFigure = superMonster,
        };
    }

    /// <summary>What the map promises: the blessing of the place and of good company, a master whose fury burns, and what is left of him.</summary>
    public override Handicap HandicapOf(HeroData unit, bool isBlue)
    {
        if (isBlue)
            return Handicap.None with { Atk = 1 + (BuffScript.GET(March.GetSelectStageData()?.buff ?? 0)?.Value ?? 0) / 100f
                + ClanAttackBonus[Math.Min(March.ClanMemberCount, ClanAttackBonus.Count - 1)] };
        var (hp, atk, def, damage) = IsDefence ? DefenceMode.Many(unit) : Handicap.None;
        float lead = IsSummon ? Colossal : LeadOf(unit.ID);
        (hp, atk) = (hp / lead, atk / lead * (IsSummon ? Blows : Equipment)[March.rank]);
        if (!IsSummon) hp *= Equipment[March.rank]; // A colossal is large enough, and says itself what it has left.
        if (!IsSummon && unit.UNIT_SCRIPT.kind == Unit.KIND.BOSS && March.GetSelectStageData() is { IsOneFoe: true } state)
            (hp, atk) = (hp * state.Health / 100, Place!.stage_kind == ConquestScript.StageKind.BOSS ? atk * (1 + March.SkeletonKingFury) : atk);
        return new(hp, atk, def, damage);
    }

    /// <summary>Whoever has beaten a place goes back to the map.</summary>
    internal override ResultHeader Head(ResultUIData result) =>
        base.Head(result) is var head && March.GetSelectStageData() is { IsComplete: true } ? head with { Start = "" } : head;

    public override Collider Wall(StageResourceManager field) => IsDefence ? field.defenceWall : IsSummon ? field.summonWall : field.worldWall;

    public override LineupRankingPage Page(ResultUIData result) => new(5, 0, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.ConquestLoader(March.SelectStageId);

    /// <summary>Whoever has no party any more stands before the milestone.</summary>
    public override void Leave()
    {
        if (March.IsOnConquest) GameMaster.Instance.SceneToConquestMain();
        else GameMaster.Instance.ToWarIsland("conquest");
    }

    /// <summary>The same of a monster. In its own tale it meets heroes of a higher rank than its own, the more
    /// so the later the tale; here all have the rank of the class.</summary>
    static float LeadOf(int unit) => 1 + 0.14f * Math.Clamp(unit / 1000 - 1, 0, 5) + 0.05f * Math.Max(unit / 1000 - 7, 0);

    /// <summary>How he who holds the place has come out of the fight, and a colossal's parts after him.</summary>
    static IReadOnlyList<(int Now, int Whole)> Master()
    {
        SceneObject?[] body = BattleContext.Units.GetSuperMonster() is { } monster ? [monster, .. monster.Get<SuperMonsterController>()!.subParts]
            : [BattleContext.Units.boss];
        return [.. from one in body let status = one.OrNull()?.Get<StageUnitStatus>() where status != null select (status.GetCurrentHP(), status.GetBaseHP())];
    }

    /// <summary>The end of a fight: it marks the map, and brings nothing yet.</summary>
    internal static ResultUIData Tell(bool isWin)
    {
        March.AddRecord(isWin, Master());
        var result = new ResultUIData();
        result.initConquest();
        (result.isWin, result.exp, result.gold, result.ball, result.mod_id) = (isWin, 1, 2, 3, 100);
        return result;
    }
}
