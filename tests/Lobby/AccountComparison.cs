/*
 * Puts values of the stored account beside the same values in the running game, as triples of a
 * name, the server's value and the game's value. Both values are turned into JSON and compared as
 * text, so differing types on the two sides don't matter as long as they serialize alike, but the
 * order of elements does. Nothing is read until the caller enumerates the result. The game must
 * therefore be signed in to the account by then, and neither side may change in between.
 */
using System.Reflection;
using System.Text.Json;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Finds differences between the game's state and the stored account, which a new login would reveal. Values that both
/// sides count separately are compared one by one.
/// </summary>
static class AccountComparison
{
    /// <param name="kept">The account as stored on the server.</param>
    public static IEnumerable<string> Differences(Account kept) =>
        from one in All(kept)
        let there = JsonSerializer.Serialize(one.There)
        let here = JsonSerializer.Serialize(one.Here)
        where there != here
        select $"{one.What}, on the server | in the game: {string.Join("; ", TextDifferences.Find(there, here))}";

    /// <summary>
    /// Each pair must have the same shape and order on both sides. Where the order has no meaning,
    /// as in sets and dictionaries, both sides are sorted first; otherwise equal contents could be
    /// reported as a difference.
    /// </summary>
    static IEnumerable<(string What, object? There, object? Here)> All(Account kept)
    {
        var user = UserData.Instance;
        var record = UserRecord.Instance;
        var events = EventRecord.Instance;
        yield return ("purse", new[] { kept.Gold, kept.Chip, kept.Ball, kept.BallSuper, kept.Exp, kept.Banner },
            new[] { user.Gold, user.Chip, user.Ball, user.BallSuper, user.Exp, user.Banner });
        yield return ("records", kept.Records, ((IPlayerRecords)record).Records);
        yield return ("wins", kept.Wins, Of(record, "wins"));
        yield return ("school", kept.School, ((IPlayerRecords)record).School);
        yield return ("stones", kept.Tombstone, Of(record, "stones"));
        yield return ("points on the Green", LeagueSeason.Points(kept), record.LeagueWP);
        yield return ("favours", kept.Today.WorldMissions, record.WorldMissionList);
        // The server keeps the amount paid and the game only a flag, so amounts are reduced to
        // flags: 0 and 50 become false and true.
        yield return ("errands", kept.Today.MissionsPaid.Select(paid => paid > 0), Of(record, "missionComplete"));
        yield return ("studies", kept.Researches.Order(), ((HashSet<int>)Of(record, "researchList")!).Order());
        yield return ("lessons", kept.ClickSchool.Order(), ((HashSet<int>)Of(record, "schoolCompleteIDs")!).Order());
        // Only stages that the account lists are looked up in the game, so one that only the game
        // knows isn't reported.
        yield return ("tales", kept.Stages.Select(stage => stage.stage_now),
            kept.Stages.Select(stage => user.GetStageNow(stage.id)));
        yield return ("weapons", Sorted(kept.Items), Sorted(user.GetAllItems()));
        yield return ("bookmarks", Sorted(kept.Mods), Sorted(user.GetAllMods()));
        yield return ("dyes", Sorted(kept.Sprays), Sorted(user.GetAllSprays()));
        // Nine numbers for each hero: ID, rank, tech, item and five mods. ModID must therefore
        // yield five entries, and a hero whom the player owns must have an item, or reading its ID
        // throws.
        yield return ("heroes",
            kept.Heroes.OrderBy(hero => hero.id)
                .Select(hero => (int[])[hero.id, hero.r, hero.t, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4]),
            HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn).OrderBy(hero => hero.ID)
                .Select(hero =>
                    (int[])[hero.ID, hero.Rank, hero.Tech, hero.Item!.ID, .. hero.ModID.Select(mod => (int)mod)]));
        // The position in the account's array is cast to KIND, so the array must follow the
        // numbers of that enum.
        var lineups = kept.Lineups.Select((lineup, kind) =>
            (There: lineup.GetActiveLineup(), Here: LineupManager.Instance.GetLineupInfo((LineupManager.KIND)kind)!))
            .ToList();
        yield return ("lineups in use", lineups.Select(lineup => $"{lineup.There.Heroes} on {lineup.There.Formation}"),
            lineups.Select(lineup =>
                $"{string.Join(',', lineup.Here.line_up)} on {string.Join(',', lineup.Here.formation)}"));
        // "0,0,0" means that the player has chosen no chain attack. Game and server then each use a default, so these
        // aren't compared.
        var chosen = lineups.FindAll(lineup => lineup.There.Chain != "0,0,0");
        yield return ("chain attacks", chosen.Select(lineup => lineup.There.Chain),
            chosen.Select(lineup => string.Join(',', lineup.Here.chain_attack)));
        yield return ("who rambles", kept.Work.exploration_hero,
            Enumerable.Range(0, HeroData.EXPLORATION_MAX).Select(HeroData.GET_EXPLORATION_HERO));
        yield return ("events", kept.Events.Running.Select(run => (int)run.Kind),
            events.event_list.Select(one => one.id));
        // While an event isn't running, null is expected, so anything that the game still holds
        // from it is reported. The next two comparisons work the same way.
        yield return ("words", kept.Events.Runs(EVENT_KIND.WORD) ? kept.Events.Words : null,
            events.event_word_completion_info);
        yield return ("the blue hour", kept.Events.Runs(EVENT_KIND.JPN_WORD) ? kept.Events.JpnWords : null,
            events.event_play_point_completion);
        yield return ("the present", kept.Events.Runs(EVENT_KIND.JPN_DAZO_PRESENT) ? kept.Events.DrumPresent : null,
            events.event_dazo_present);
        yield return ("presents of tales", kept.Events.RewardedStages.Order(), events.event_world_clear.Order());
    }

    /// <summary>
    /// Finds only non-public instance fields, by their exact name. After a field is renamed, the
    /// code still compiles, but the comparison throws when it gets there.
    /// </summary>
    static object? Of(object owner, string field) =>
        owner.GetType().GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(owner);

    /// <summary>
    /// An entry with a count of 0 is the same as no entry: {7: 0, 3: 2} gives only "3 x 2".
    /// </summary>
    static IEnumerable<string> Sorted(IReadOnlyDictionary<int, int> things) =>
        things.Where(pair => pair.Value > 0).OrderBy(pair => pair.Key).Select(pair => $"{pair.Key} x {pair.Value}");
}
