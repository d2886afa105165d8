/*
 * Reports members that are still unasked in the JSON files of world and world/texts once the other
 * readers are done, except notes and names that Served lists for the file. Check fetches the list
 * of a file and Look goes down the tree with it. The result depends on shared state: the nodes of
 * World remember what was asked for, so a member whose reader runs after this check is reported as
 * unread.
 */
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that everything in the sources is read. A misspelt name would be a 0 that nobody notices. This check comes
/// last, as the others do the reading.
/// </summary>
public sealed class Unread(World world, Faults faults) : RuleBook(world, faults)
{
    /// <summary>Names of notes for people who draw, balance or continue the world.</summary>
    public static readonly string[] Notes = ["note", "idea", "look", "does", "theme"];

    /// <summary>Names that only the server reads, by file.</summary>
    static readonly Dictionary<string, string> Served = new()
    {
        ["economy"] = """
            A B C D E S advisor amount ball ball_super balls box boxes challenge challenge_balls challenge_gold chip chip_long chip_short choose company
            conquest defence drop drop_mod errand event_stage exp exploration extra_play_ball_super first_clear gold gold_by_rank gold_loss_share
            grade_gold hero_again heroes hours item item_legendary_grade kind last_sub_stage league legendary legendary_mod
            long_errand loot_gold loss mod name normal players price price_in_hunt price_per_hour prices r_chip r_gold r_item_id r_mod_id r_spray_id
            rank rare_mod roll_call second_card spray stages start summon super_pass tech third_card time_box tombstone treasure_point weapon win world
            """,
        ["events"] = """
            0 1 2 3 ball ball_super bingo_cells box_hours chip copies event first gold hold_days i id item kind last letters m_c mod openings
            scraps_a_tale second spray stops super_pass tale9 trade_days value
            """,
        ["goals"] = "from_stage super_pass_days",
        ["heroes"] = "damage desc",
        ["people"] = """
            challenge defence_best defence_round exp grade greeting hours lang lines_a_day match_damage notice plays_a_day rank reached stage tier tiers visible wp
            """,
        ["reviews"] = "bad days_ago good id",
        ["talk"] = "talks voice",
        ["tutorial"] = "left right starter_pairs",
    };

    public override void Check()
    {
        // Files in texts keep the prefix "texts/", which no key of Served has, so nothing but
        // notes is excused in them. Splitting at a null separator cuts at any white space, line
        // breaks of the raw strings included.
        foreach (string file in (string[])[.. World.Names("world", "*.json"),
            .. World.Names("world/texts", "*.json").Select(name => $"texts/{name}")])
            Look(World[file],
                [.. Served.GetValueOrDefault(file, "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)]);
    }

    /// <summary>
    /// Names are compared without their path, so a served name is excused at any depth of its file.
    /// It excuses only itself: its unasked members need to be listed too. A note is skipped with
    /// all it holds, and an unknown member is reported once, without going into it.
    /// </summary>
    void Look(Node at, HashSet<string> served)
    {
        foreach (var member in at.Unasked.Where(member => !Notes.Contains(member.Name)))
            if (served.Contains(member.Name)) Look(member, served);
            else
                Need(false, member,
                    $"neither the build nor the server reads {member.Name}. If the server does, add the name to {nameof(Unread)}.cs");
    }
}
