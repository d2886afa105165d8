using System.Globalization;

namespace Fablemarch.Rules;

public sealed partial class Requirements
{
    const int LearningKind = 1; // Value of the column "sort" for lessons that explain something.
    const int FirstDiplomaKind = 5; // Value of the column "sort" for the lesson that is complete when all of these are.

    /// <summary>
    /// Reads the conditions for completing a lesson. The conditions for unlocking it are not included.
    /// </summary>
    public static Requirements OfClickSchool(TableReader row)
    {
        var all = new Requirements();
        if (row.Int("sort") == FirstDiplomaKind)
        {
            all.Add("sort", 1, (_, done) => done.IsAllClickSchoolSortClear(LearningKind) ? 1 : 0);
            return all; // A player who has completed all lessons of that sort meets the other conditions of the row.
        }
        all.AddStage(row);
        all.AddGrades(row);
        // Every player starts with grade E: the condition is one battle instead.
        if (row.Text("clear_league") == "E") all.Add("clear_league", 1, (_, done) => done.Records.TotalLeague);
        if (row.Text("clear_conquest") == "E") all.Add("clear_conquest", 1, (_, done) => done.Records.TotalConquest);
        all.AddBelongings(row);
        all.AddCounts(row);
        return all;
    }

    /// <summary>Adds the heroes and the equipment that are required.</summary>
    void AddBelongings(TableReader row)
    {
        foreach (string hero in row.Text("get_hero").Split(';'))
            if (int.TryParse(hero, CultureInfo.InvariantCulture, out int id) && id > 0)
                Add("get_hero", 1, (has, _) => has.HasHero(id) ? 1 : 0);
        foreach (var (rank, name) in (ReadOnlySpan<(int, string)>)[(0, "normal"), (1, "rare"), (2, "legendary"),
            (3, "super")])
        {
            int grade = rank < 2 ? 0 : row.Int($"{name}_item_grade");
            Add($"{name}_mod", row.Int($"{name}_mod"), (has, _) => has.GetModRankCount(rank));
            Add($"{name}_item", row.Int($"{name}_item"), (has, _) => has.GetItemRankGradeCount(rank, grade));
            if (rank < 3) Add($"{name}_spray", row.Int($"{name}_spray"), (has, _) => has.GetSprayRankCount(rank));
            if (rank is 1 or 2) Add($"{name}_skin", row.Int($"{name}_skin"), (has, _) => has.GetSkinRankCount(rank));
        }
        Add("gold", row.Int("gold"), (has, _) => has.Gold);
        Add("chip", row.Int("chip"), (has, _) => has.Chip);
        Add("exp", row.Int("exp"), (has, _) => has.Exp);
    }

    void AddCounts(TableReader row)
    {
        Count("ball_open", done => done.School.BallOpen);
        Count("ball_super_open", done => done.School.BallSuperOpen);
        Count("league_box_open", done => done.School.LeagueBoxOpen);
        Count("attendance", done => done.School.TotalAttendance);
        Count("supply_box_break", done => done.School.SupplyBreak);
        Count("normal_mod_split", done => done.School.NormalModSplitCount);
        Count("rare_mod_split", done => done.School.RareModSplitCount);
        Count("legendary_mod_split", done => done.School.LegendaryModSplitCount);
        Count("normal_item_split", done => done.School.NormalItemSplitCount);
        Count("rare_item_split", done => done.School.RareItemSplitCount);
        Count("normal_spray_split", done => done.School.NormalSpraySplitCount);
        Count("rare_spray_split", done => done.School.RareSpraySplitCount);
        Count("super_mod_mix", done => done.School.ModCombineCount);
        Count("hero_mix", done => done.School.HeroCombineCount);
        Count("item_mix", done => done.School.ItemCombineCount);
        Count("overclock_fail", done => done.School.OverclockFail);
        Count("mod_research", done => done.School.ModResearchCount);
        Count("item_research", done => done.School.ItemResearchCount);
        Count("exploration", done => done.School.TotalExplorationCount);
        Count("exploration_history", done => done.School.HistoryExplorationCount);
        Count("exploration_myth", done => done.School.MythologyExplorationCount);
        Count("exploration_literature", done => done.School.LiteratureExplorationCount);

        void Count(string column, Func<IPlayerRecords, int> count) =>
            Add(column, row.Int(column), (_, done) => count(done));
    }
}
