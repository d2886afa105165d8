namespace Fablemarch.Rules;

/// <summary>
/// The conditions in a row of the table "click_school" or "research". The game shows what is still missing, and the
/// server checks the conditions before it gives the reward:
/// <code>
/// if (!lesson.Requirements.AreMet(context.RulesAdapter, context.RulesAdapter)) throw new
/// RequestRefusedException(ErrorCode.Missing);
/// </code>
/// </summary>
public sealed partial class Requirements
{
    /// <summary>Offset of challenge levels in the table: level 1 is written as 101.</summary>
    const int LevelsFrom = 100;

    readonly List<Requirement> all = [];

    Requirements() { }

    public IReadOnlyList<Requirement> All => all;

    public bool AreMet(IPlayerInventory has, IPlayerRecords done) => FirstUnmet(has, done) == null;

    /// <summary>Whether at most gold, chips or balls are missing.</summary>
    public bool AreMetButForMoney(IPlayerInventory has, IPlayerRecords done) =>
        all.TrueForAll(requirement =>
            requirement.Column is "gold" or "chip" or "ball_super" || requirement.IsMet(has, done));

    public Requirement? FirstUnmet(IPlayerInventory has, IPlayerRecords done) =>
        all.Find(requirement => !requirement.IsMet(has, done));

    void AddStage(TableReader row)
    {
        int stage = row.Int("clear_world"), level = row.Int("clear_challenge_world");
        if (stage > 0) Add("clear_world", 1, (has, _) => has.HasCleared(stage) ? 1 : 0);
        if (level > 0) Add("clear_challenge_world", 1, (has, _) => has.HasClearedChallenge(level - LevelsFrom) ? 1 : 0);
    }

    /// <summary>
    /// Adds the conditions for grades. If a cell contains several grades, the highest one counts; "0" is no condition.
    /// </summary>
    void AddGrades(TableReader row)
    {
        int monster = row.Int("clear_summon_id");
        Add("clear_league", Best("clear_league"), (_, done) => done.Records.TotalLeagueRank);
        if (monster > 0) Add("clear_summon", Best("clear_summon") + 1, (_, done) => done.Records.RankOf(monster));
        Add("clear_conquest", Best("clear_conquest"), (_, done) => done.Records.TotalConquestRank);
        Add("clear_defence", row.Int("clear_defence"), (_, done) => done.Records.TotalDefenceRound);

        int Best(string column) => row.Text(column).Split(';').Max(LeagueGrades.IndexOf);
    }

    void Add(string column, int needed, Func<IPlayerInventory, IPlayerRecords, int> count)
    {
        if (needed > 0) all.Add(new(column, needed, count));
    }

    const int IngredientCount = 3; // Number of different mods, and of different items, that a research can need.
    const int SkinResearchKind = 3; // Value of the column "kind" for research that unlocks a skin.

    /// <summary>Reads the conditions for a research. Whether it was already completed is checked elsewhere.</summary>
    public static Requirements OfResearch(TableReader row)
    {
        var all = new Requirements();
        int reward = row.Int("reward");
        if (row.Int("kind") == SkinResearchKind) all.Add("wearer", 1, (has, _) => has.HasHeroForSkin(reward) ? 1 : 0);
        all.Add("sync", row.Int("sync"), (has, _) => SyncLevels.RateOf(has.Exp));
        all.AddThing(row, "spray_id", "spray_count", (has, id) => has.CountSpray(id));
        for (int i = 1; i <= IngredientCount; i++)
            all.AddThing(row, $"mod{i}", $"mod_count{i}", (has, id) => has.CountMod(id));
        for (int i = 1; i <= IngredientCount; i++)
            all.AddThing(row, $"item{i}", $"item_count{i}", (has, id) => has.CountItem(id));

        all.Add("total_world", row.Int("total_world"),
            (_, done) => done.Records.TotalWorld + done.Records.TotalWorldChallenge);
        all.Add("total_league", row.Int("total_league"), (_, done) => done.Records.TotalLeague);
        all.Add("total_league_kill", row.Int("total_league_kill"), (_, done) => done.Records.TotalLeagueKill);
        all.Add("total_league_one", row.Int("total_league_one"), (_, done) => done.School.TotalLeagueOne);
        all.Add("total_league_box", row.Int("total_league_box"), (_, done) => done.School.LeagueBoxOpen);
        all.Add("total_defence", row.Int("total_defence"), (_, done) => done.Records.TotalDefence);
        all.Add("total_summon", row.Int("total_summon"), (_, done) => done.Records.TotalSummon);
        all.Add("total_conquest", row.Int("total_conquest"), (_, done) => done.Records.TotalConquest);
        all.Add("total_conquest_mission", row.Int("total_conquest_mission"),
            (_, done) => done.Records.TotalConquestMission);
        all.Add("total_conquest_hidden", row.Int("total_conquest_hidden"),
            (_, done) => done.Records.TotalConquestHidden);
        all.AddStage(row);
        all.AddGrades(row);

        all.Add("gold", row.Int("gold"), (has, _) => has.Gold);
        all.Add("chip", row.Int("chip"), (has, _) => has.Chip);
        all.Add("ball_super", row.Int("ball_super"), (has, _) => has.BallSuper);
        return all;
    }

    void AddThing(TableReader row, string column, string countColumn, Func<IPlayerInventory, int, int> owned)
    {
        int id = row.Int(column);
        if (id > 0) Add(column, row.Int(countColumn), (has, _) => owned(has, id));
    }
}
