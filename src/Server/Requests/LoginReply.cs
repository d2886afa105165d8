/*
 * Assembles the login reply from the account alone, as one anonymous object whose property names
 * become the keys of the reply. It only reads, so anything that should appear at login must be in
 * the account before Of is called.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Creates the reply to the login: everything that the game needs at the start of a session.</summary>
static class LoginReply
{
    /// <summary>
    /// Sprays, mods and items become entries with the ID in i and the count in c, so seven sprays
    /// of ID 3 give i = 3, c = 7. The lineups are picked by the same LineupKind index that
    /// LineupRequests uses. The fellowship part is a new, unfilled object and takes nothing from
    /// the account.
    /// </summary>
    public static object Of(Account account) => new
    {
        nickname = account.Nickname,
        exp = account.Exp,
        banner = account.Banner,
        gold = account.Gold,
        chip = account.Chip,
        ball = account.Ball,
        ball_super = account.BallSuper,
        stage_info = account.Stages,
        tombstone_info = account.Tombstone,
        hero_info = account.Heroes,
        hero_work_info = account.Work,
        skin_list = account.Skins,
        research_list = account.Researches,
        school_list = account.ClickSchool,
        school_record_info = account.School,
        spray_info = account.Sprays.Select(pair => new SprayInfo { i = pair.Key, c = pair.Value }),
        mod_info = account.Mods.Select(pair => new ModInfo { i = pair.Key, c = pair.Value }),
        item_info = account.Items.Select(pair => new ItemInfo { i = pair.Key, c = pair.Value }),
        record_info = account.Records,
        exp_info = account.Wins,
        fellowship_info = new FellowshipInfo(),
        l_friendly = account.Lineups[LineupKind.Friendly],
        l_world = account.Lineups[LineupKind.World],
        l_league = account.Lineups[LineupKind.League],
        l_defence = account.Lineups[LineupKind.Defence],
        l_summon = account.Lineups[LineupKind.Summon],
        l_conquest = account.Lineups[LineupKind.Conquest],
        l_competition = account.Lineups[LineupKind.Competition],
        l_plug = account.Lineups[LineupKind.Plug],
        own_lineups = account.OwnLineups,
        option = account.Options,
    };
}
