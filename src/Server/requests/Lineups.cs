/*
 * Stores, for each kind of battle, the heroes, their cells and their chain attack. Every kind has
 * its own LoginLineupInfo, whose three arrays hold one comma-joined text per slot and must stay
 * equally long. Requests name slots from 1, so the arrays are read at pos - 1. Lineup and OpenSlot
 * turn the request's numbers into a checked lineup and slot before anything is written.
 */
using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who goes into each kind of battle, where they stand and how they chain. Slots count from 1.</summary>
[Answers("Game")]
static class Lineups
{
    const int Members = 5, Chain = 3, Cells = 35;

    /// <summary>Against a colossal another one goes along: the middle of the board is his.</summary>
    const int Summon = 4, ColossalCell = 17;

    public static object HeroSetLineup(Call call)
    {
        var (kind, lineup) = Lineup(call);
        int pos = OpenSlot(call, lineup);
        int[] members = call.Ints("lineup", Members), chain = call.Ints("chain_attack", Chain), cells = call.Ints("formation", Members);
        CheckHeroes(call.Account, members);
        if (members.Any(id => id != 0 && call.Account.Work.exploration_hero.Contains(id))) throw new Refusal(ErrorCode.HeroAway);
        // Empty places need a cell of their own too: all five must differ and lie from 0 to 34, so
        // 0,1,2,3,3 is refused.
        if (cells.Distinct().Count() != Members || cells.Any(cell => cell is < 0 or >= Cells || (kind == Summon && cell == ColossalCell)))
            throw new Refusal(ErrorCode.Unclear);
        // The stored chain may differ from the one sent, so the reply carries the chain that was
        // kept.
        chain = Possible(call, members, chain);
        (lineup.line_up[pos - 1], lineup.chain_attack[pos - 1], lineup.formation[pos - 1]) = (Join(members), Join(chain), Join(cells));
        return new
        {
            kind,
            member1 = members[0],
            member2 = members[1],
            member3 = members[2],
            member4 = members[3],
            member5 = members[4],
            chain_attack = Join(chain),
            formation = Join(cells),
            pos,
        };
    }

    public static object HeroSetLineupPos(Call call)
    {
        var (kind, lineup) = Lineup(call);
        return new { kind, pos = lineup.pos = OpenSlot(call, lineup) };
    }

    /// <summary>Opens the next slot: it begins as a copy of the first.</summary>
    public static object HeroLineUpBuy(Call call)
    {
        var (_, lineup) = Lineup(call);
        int pos = call.Int("pos");
        // Slots open strictly in turn: with two open, only pos 3 is accepted.
        if (pos > Account.Slots || pos != lineup.line_up.Length + 1) throw new Refusal(ErrorCode.Unclear);
        call.Account.Pay(ballSuper: call.World.Economy.prices.lineup_slot_ball_super[pos - 1]);
        (lineup.line_up, lineup.formation, lineup.chain_attack) =
            ([.. lineup.line_up, lineup.line_up[0]], [.. lineup.formation, lineup.formation[0]], [.. lineup.chain_attack, lineup.chain_attack[0]]);
        return call.WithTotals(new { pos, line_up = lineup.line_up[^1], formation = lineup.formation[^1], chain_attack = lineup.chain_attack[^1] });
    }

    /// <summary>The chains of all kinds at once, each for the slot in use.</summary>
    public static object HeroSetAllChainAttack(Call call)
    {
        // The place of a name is its index in Account.Lineups, as SUMMON_ at 4 agrees with Summon.
        // Reordering would write chains into the wrong kind.
        string[] kinds = ["FRIENDLY_", "WORLD_", "LEAGUE_", "DEFENCE_", "SUMMON_", "CONQUEST_", "COMPETITION_", "PLUG_"];
        Dictionary<string, string>? wishes;
        try
        {
            wishes = JsonSerializer.Deserialize<Dictionary<string, string>>(call.Text("chain_attack"));
        }
        catch (JsonException)
        {
            throw new Refusal(ErrorCode.Unclear);
        }
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            // A kind that is missing or empty keeps its chain; JSON null leaves wishes null and
            // changes nothing.
            if (wishes?.GetValueOrDefault(kinds[kind]) is not { Length: > 0 } wish) continue;
            int[] chain = Call.Numbers(wish, Chain);
            CheckHeroes(call.Account, chain);
            var lineup = call.Account.Lineups[kind];
            lineup.chain_attack[lineup.pos - 1] = Join(chain);
        }
        return new { chain_attack = wishes };
    }

    /// <summary>The ending that was wished for; where these five cannot tell it, the first that they can.</summary>
    static int[] Possible(Call call, int[] members, int[] wish)
    {
        var all = Chains.Of(members.Where(id => id != 0).Select(call.Account.Hero).Select(hero => (hero.id, (int)hero.r, call.World.Heroes[hero.id].Chain)))
            .ToList();
        // Order counts: 3,1,2 doesn't match 1,2,3. If these members can form no chain at all,
        // three zeros are kept.
        return all.Find(chain => chain.SequenceEqual(wish)) ?? all.FirstOrDefault(new int[Chain]);
    }

    static (int Kind, LoginLineupInfo Lineup) Lineup(Call call)
    {
        int kind = call.Int("kind");
        return kind >= 0 && kind < call.Account.Lineups.Length ? (kind, call.Account.Lineups[kind]) : throw new Refusal(ErrorCode.Unclear);
    }

    static int OpenSlot(Call call, LoginLineupInfo lineup)
    {
        int pos = call.Int("pos");
        return pos >= 1 && pos <= lineup.line_up.Length ? pos : throw new Refusal(ErrorCode.Locked);
    }

    /// <summary>Each one once, and only who has joined; 0 is an empty place.</summary>
    static void CheckHeroes(Account account, int[] heroes)
    {
        // Zeros are dropped first, or two empty places would count as the same hero twice:
        // 4,0,0,7,9 passes, 4,4,0,0,0 is refused.
        var named = heroes.Where(id => id != 0).ToList();
        // Called only for its refusal of a hero the account doesn't have; the result isn't needed.
        foreach (int id in named) account.Hero(id);
        if (named.Distinct().Count() != named.Count) throw new Refusal(ErrorCode.Unclear);
    }

    static string Join(int[] numbers) => string.Join(',', numbers);
}
