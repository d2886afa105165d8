namespace Fablemarch.Battle;

/// <summary>Data about the next battle for the loading screen. Empty properties are not shown.</summary>
public sealed record BattlePreview(GameMaster.SceneType Mode)
{
    /// <summary>Name of the stage or opponent.</summary>
    public string Title { get; init; } = "";

    /// <summary>Text about the player's progress in the stage, or about the enemy's remaining health.</summary>
    public string Progress { get; init; } = "";

    public StageDataScript.ENV Weather { get; init; }

    /// <summary>Names of the enemies' figures.</summary>
    public IReadOnlyList<string> Enemies { get; init; } = [];

    /// <summary>Name of the super monster's figure.</summary>
    public string SummonFigure { get; init; } = "";

    public Side? Own { get; init; }

    public Side? Other { get; init; }

    /// <summary>
    /// Number of the next round if the loading screen appears between two rounds of a defence. 0 otherwise.
    /// </summary>
    public int DefenceRound { get; init; }

    /// <summary>Creates the preview of a battle between two lineups.</summary>
    public static BattlePreview OfDuel(BattleMode mode, string ownBanner, string otherBanner, HeroInfo[] others)
    {
        return new(mode.Type)
        {
            Own = Lead(ownBanner, LineupManager.Instance.GetLineup(mode.Lineup, completed: false)!),
            Other = Lead(otherBanner, others.Select(info => new HeroData(info, isOwn: false))),
        };

        static Side Lead(string banner, IEnumerable<HeroData?> lineup)
        {
            var faces = GameMaster.GetTeamTemplateStrings(lineup);
            // Starts to draw the portraits before the loading screen appears.
            foreach (string face in faces) _ = HeroFace.GET_FACE_SPRITE(face);
            return new(banner, faces, lineup.FirstOrDefault(hero => hero != null));
        }
    }

    /// <summary>One of both lineups.</summary>
    /// <param name="Banner">Banner as the server stores it.</param>
    /// <param name="Heroes">Names of the heroes' faces.</param>
    /// <param name="Captain">First hero of the lineup, shown large.</param>
    public sealed record Side(string Banner, IReadOnlyList<string> Heroes, HeroData? Captain = null);
}
