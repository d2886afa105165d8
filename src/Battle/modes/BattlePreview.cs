namespace Fablemarch.Battle;

/// <summary>What the loading screen tells of the coming battle. Whatever is left empty it does not show.</summary>
public sealed record BattlePreview(GameMaster.SceneType Mode)
{
    /// <summary>Where it leads, or against whom.</summary>
    public string Title { get; init; } = "";

    /// <summary>How far it has come.</summary>
    public string Progress { get; init; } = "";

    public StageDataScript.ENV Weather { get; init; }

    /// <summary>Who waits there, by their figures.</summary>
    public IReadOnlyList<string> Enemies { get; init; } = [];

    /// <summary>The colossal's figure.</summary>
    public string SummonFigure { get; init; } = "";

    public Side? Own { get; init; }

    public Side? Other { get; init; }

    /// <summary>Between two blocks of a defence: the round that comes next.</summary>
    public int DefenceRound { get; init; }

    /// <summary>Two lineups, each under its banner.</summary>
    public static BattlePreview OfDuel(BattleMode mode, string ownBanner, string otherBanner, HeroInfo[] others)
    {
        return new(mode.Type)
        {
            Own = Lead(ownBanner, LineupManager.Instance.GetLineup(mode.Lineup, completed: false)!),
            Other = Lead(otherBanner, others.Select(info => new HeroData(info, isOwn: false))),
        };

        static Side Lead(string banner, IEnumerable<HeroData?> lineup) =>
            new(banner, GameMaster.GetTeamTemplateStrings(lineup), lineup.FirstOrDefault(hero => hero != null));
    }

    /// <param name="Banner">As the server has it.</param>
    /// <param name="Heroes">Their faces.</param>
    /// <param name="Captain">Stands before them.</param>
    public sealed record Side(string Banner, IReadOnlyList<string> Heroes, HeroData? Captain = null);
}
