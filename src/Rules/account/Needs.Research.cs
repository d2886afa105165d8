/*
 * Turns one research row into a list of needs, each pairing a least amount with a function that
 * counts what the player has. Nothing is counted while the list is built; that happens when AreMet
 * or FirstUnmet runs the functions. Add drops amounts of zero or less, so empty columns ask for
 * nothing.
 */
namespace Fablemarch.Rules;

public sealed partial class Needs
{
    const int Ingredients = 3, Costumes = 3;

    /// <summary>What is done once and no more is for its kind to tell.</summary>
    public static Needs OfResearch(TableReader row)
    {
        var all = new Needs();
        int reward = row.Int("reward");
        // Only this kind needs an owner for its reward; "wearer" is just the need's name, not a
        // column read here.
        if (row.Int("kind") == Costumes) all.Add("wearer", 1, (has, _) => has.HasWearer(reward) ? 1 : 0);
        all.Add("sync", row.Int("sync"), (has, _) => Bond.RateOf(has.Exp));
        all.AddThing(row, "spray_id", "spray_count", (has, id) => has.CountSpray(id));
        for (int i = 1; i <= Ingredients; i++) all.AddThing(row, $"mod{i}", $"mod_count{i}", (has, id) => has.CountMod(id));
        for (int i = 1; i <= Ingredients; i++) all.AddThing(row, $"item{i}", $"item_count{i}", (has, id) => has.CountItem(id));

        // Both totals count together: 30 and 20 meet a need of 50.
        all.Add("total_world", row.Int("total_world"), (_, done) => done.Records.TotalWorld + done.Records.TotalWorldChallenge);
        all.Add("total_league", row.Int("total_league"), (_, done) => done.Records.TotalLeague);
        all.Add("total_league_kill", row.Int("total_league_kill"), (_, done) => done.Records.TotalLeagueKill);
        all.Add("total_league_one", row.Int("total_league_one"), (_, done) => done.School.TotalLeagueOne);
        all.Add("total_league_box", row.Int("total_league_box"), (_, done) => done.School.LeagueBoxOpen);
        all.Add("total_defence", row.Int("total_defence"), (_, done) => done.Records.TotalDefence);
        all.Add("total_summon", row.Int("total_summon"), (_, done) => done.Records.TotalSummon);
        all.Add("total_conquest", row.Int("total_conquest"), (_, done) => done.Records.TotalConquest);
        all.Add("total_conquest_mission", row.Int("total_conquest_mission"), (_, done) => done.Records.TotalConquestMission);
        all.Add("total_conquest_hidden", row.Int("total_conquest_hidden"), (_, done) => done.Records.TotalConquestHidden);
        all.AddStage(row);
        all.AddGrades(row);

        // FirstUnmet goes by list order, so a missing price is reported only once all needs above
        // are met.
        all.Add("gold", row.Int("gold"), (has, _) => has.Gold);
        all.Add("chip", row.Int("chip"), (has, _) => has.Chip);
        all.Add("ball_super", row.Int("ball_super"), (has, _) => has.BallSuper);
        return all;
    }

    /// <summary>
    /// An id of 0 drops the need whatever its count says; the need carries the id's column, not the
    /// count's.
    /// </summary>
    void AddThing(TableReader row, string column, string countColumn, Func<IBelongings, int, int> owned)
    {
        int id = row.Int(column);
        if (id > 0) Add(column, row.Int(countColumn), (has, _) => owned(has, id));
    }
}
