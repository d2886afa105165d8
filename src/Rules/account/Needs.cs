namespace Fablemarch.Rules;

/// <summary>
/// All that a row of the table "click_school" or "research" asks for. The game shows by it what is still missing, the server pays by it:
/// <code>if (!lesson.AreMet(call.Facts, call.Facts)) throw new Refusal(ErrorCode.Missing);</code>
/// </summary>
public sealed partial class Needs
{
    /// <summary>The levels at which a tale is told again are written as 101 and so on.</summary>
    const int LevelsFrom = 100;

    readonly List<Need> all = [];

    Needs() { }

    public IReadOnlyList<Need> All => all;

    public bool AreMet(IBelongings has, IDeeds done) => FirstUnmet(has, done) == null;

    public Need? FirstUnmet(IBelongings has, IDeeds done) => all.Find(one => !one.IsMet(has, done));

    void AddStage(TableReader row)
    {
        int stage = row.Int("clear_world"), level = row.Int("clear_challenge_world");
        if (stage > 0) Add("clear_world", 1, (has, _) => has.HasTold(stage) ? 1 : 0);
        if (level > 0) Add("clear_challenge_world", 1, (has, _) => has.HasToldAgain(level - LevelsFrom) ? 1 : 0);
    }

    /// <summary>Of several grades the best counts; "0" is none.</summary>
    void AddGrades(TableReader row)
    {
        int giant = row.Int("clear_summon_id");
        Add("clear_league", Best("clear_league"), (_, done) => done.Records.TotalLeagueRank);
        if (giant > 0) Add("clear_summon", Best("clear_summon") + 1, (_, done) => done.Records.RankOf(giant));
        Add("clear_conquest", Best("clear_conquest"), (_, done) => done.Records.TotalConquestRank);
        Add("clear_defence", row.Int("clear_defence"), (_, done) => done.Records.TotalDefenceRound);

        int Best(string column) => row.Text(column).Split(';').Max(Grades.IndexOf);
    }

    void Add(string column, int needed, Func<IBelongings, IDeeds, int> count)
    {
        if (needed > 0) all.Add(new(column, needed, count));
    }
}
