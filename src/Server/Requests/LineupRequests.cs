using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests to save and buy lineups: heroes, formation and chain attack for each kind of battle. Slots are numbered
/// from 1.
/// </summary>
static class LineupRequests
{
    const int ChainAttackSize = 3; // Number of heroes in a chain attack.

    public static object HeroSetLineup(RequestContext context)
    {
        var (kind, lineup) = Lineup(context);
        int pos = OpenSlot(context, lineup);
        int[] members = context.Ints("lineup", PlayerLimits.LineupSize),
            chain = context.Ints("chain_attack", ChainAttackSize),
            cells = context.Ints("formation", PlayerLimits.LineupSize);
        CheckHeroes(context.Account, members);
        if (members.Any(id => id != 0 && context.Account.Work.exploration_hero.Contains(id)))
            throw new RequestRefusedException(ErrorCode.HeroAway);
        if (cells.Distinct().Count() != PlayerLimits.LineupSize || !Array.TrueForAll(cells, IsFree))
            throw new RequestRefusedException(ErrorCode.Unclear);
        chain = FindPossibleChain(context, members, chain);
        lineup.line_up[pos - 1] = Join(members);
        lineup.chain_attack[pos - 1] = Join(chain);
        lineup.formation[pos - 1] = Join(cells);
        context.Account.OwnLineups.Add(Account.LineupNumber(kind, pos - 1));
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
            followers = UpdateUnchangedLineups(context.Account),
        };

        bool IsFree(int cell) =>
            cell is >= 0 and < PlayerLimits.BoardCells
            && (kind != LineupKind.Summon || cell != PlayerLimits.SuperMonsterCell);
    }

    public static object HeroSetLineupPos(RequestContext context)
    {
        var (kind, lineup) = Lineup(context);
        lineup.pos = OpenSlot(context, lineup);
        return new { kind, lineup.pos, followers = UpdateUnchangedLineups(context.Account) };
    }

    /// <summary>Buys the next lineup slot. It starts as a copy of the first one.</summary>
    public static object HeroLineUpBuy(RequestContext context)
    {
        var (kind, lineup) = Lineup(context);
        int pos = context.Int("pos");
        if (pos > Account.LineupSlots || pos != lineup.line_up.Length + 1)
            throw new RequestRefusedException(ErrorCode.Unclear);
        context.Account.Pay(ballSuper: LineupSlotPrices.BallSuper(pos - 1));
        lineup.line_up = [.. lineup.line_up, lineup.line_up[0]];
        lineup.formation = [.. lineup.formation, lineup.formation[0]];
        lineup.chain_attack = [.. lineup.chain_attack, lineup.chain_attack[0]];
        if (context.Account.OwnLineups.Contains(Account.LineupNumber(kind, 0)))
            context.Account.OwnLineups.Add(Account.LineupNumber(kind, pos - 1));
        return context.WithTotals(
            new { pos, line_up = lineup.line_up[^1], formation = lineup.formation[^1],
                chain_attack = lineup.chain_attack[^1] });
    }

    /// <summary>Sets the chain attacks of several kinds of battle at once, each for the slot in use.</summary>
    public static object HeroSetAllChainAttack(RequestContext context)
    {
        string[] kinds = ["FRIENDLY_", "WORLD_", "LEAGUE_", "DEFENCE_", "SUMMON_", "CONQUEST_", "COMPETITION_",
            "PLUG_"];
        Dictionary<string, string>? wishes;
        try
        {
            wishes = JsonSerializer.Deserialize<Dictionary<string, string>>(context.Text("chain_attack"));
        }
        catch (JsonException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            if (wishes?.GetValueOrDefault(kinds[kind]) is not { Length: > 0 } wish) continue;
            int[] chain = RequestContext.Numbers(wish, ChainAttackSize);
            CheckHeroes(context.Account, chain);
            var lineup = context.Account.Lineups[kind];
            lineup.chain_attack[lineup.pos - 1] = Join(chain);
        }
        return new { chain_attack = wishes };
    }

    /// <summary>
    /// Copies the lineup of the world map to all lineups, in use or not, that the player has never changed.
    /// </summary>
    /// <returns>The lineups that have changed.</returns>
    static List<FollowingLineup> UpdateUnchangedLineups(Account account)
    {
        var (heroes, formation, chain) = account.Lineups[LineupKind.World].GetActiveLineup();
        var changed = new List<FollowingLineup>();
        foreach (var (kind, lineup) in account.Lineups.Index())
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                // The SuperMonster stands in the middle of its board.
                string cells = kind == LineupKind.Summon ? lineup.formation[slot] : formation;
                if (account.OwnLineups.Contains(Account.LineupNumber(kind, slot))
                    || (lineup.line_up[slot], lineup.chain_attack[slot], lineup.formation[slot]) == (heroes, chain,
                        cells))
                {
                    continue;
                }
                lineup.line_up[slot] = heroes;
                lineup.chain_attack[slot] = chain;
                lineup.formation[slot] = cells;
                changed.Add(new(kind, slot + 1, heroes, chain, cells));
            }
        return changed;
    }

    /// <summary>
    /// Returns the requested chain attack if these heroes can perform it; otherwise the first one that they can, or
    /// zeros if there is none.
    /// </summary>
    static int[] FindPossibleChain(RequestContext context, int[] members, int[] wish)
    {
        var all = ChainAttackRules.Of(members.Where(id => id != 0).Select(context.Account.GetHero)
            .Select(hero => (hero.id, (int)hero.r, context.Content.Heroes[hero.id].Chain)))
            .ToList();
        return all.Find(chain => chain.SequenceEqual(wish)) ?? all.FirstOrDefault(new int[ChainAttackSize]);
    }

    static (int Kind, LoginLineupInfo Lineup) Lineup(RequestContext context)
    {
        int kind = context.Int("kind");
        return kind >= 0 && kind < context.Account.Lineups.Length
            ? (kind, context.Account.Lineups[kind])
            : throw new RequestRefusedException(ErrorCode.Unclear);
    }

    static int OpenSlot(RequestContext context, LoginLineupInfo lineup)
    {
        int pos = context.Int("pos");
        return pos >= 1 && pos <= lineup.line_up.Length ? pos : throw new RequestRefusedException(ErrorCode.Locked);
    }

    /// <summary>
    /// Refuses a lineup with a hero whom the player doesn't own or who occurs twice. 0 is an empty slot.
    /// </summary>
    static void CheckHeroes(Account account, int[] heroes)
    {
        var named = heroes.Where(id => id != 0).ToList();
        foreach (int id in named) account.GetHero(id);
        if (named.Distinct().Count() != named.Count) throw new RequestRefusedException(ErrorCode.Unclear);
    }

    static string Join(int[] numbers) => string.Join(',', numbers);

    sealed record FollowingLineup(int kind, int pos, string line_up, string chain_attack, string formation);
}
