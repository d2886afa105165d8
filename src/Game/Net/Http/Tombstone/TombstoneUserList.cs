namespace Fablemarch.Game.Net.Http;

/// <summary>Request for today's opponents in tombstone battles, which are lineups of other players.</summary>
public sealed class TombstoneUserList : BackgroundRequest
{
    public const int STAGE_LEVEL_MIN = 0; // Lowest grade of tombstones. Not used.
    public const int STAGE_LEVEL_MAX = 9; // Highest grade of tombstones. Not used.
    public const int LEVEL_MIN = 0; // Lowest difficulty within a grade. Not used.
    public const int LEVEL_MAX = 2; // Highest difficulty within a grade. Not used.

    public TombstoneUser[] list { get; set; } = [];

    protected override string[] Needed => ["list"];

    public static void Request(int stageLevel, int level, Action<TombstoneUserList>? callback) =>
        Ask(new { stageLevel, level }, callback);
}
