/*
 * Enters a fought battle in the account's records and, if it was won, lets it strengthen the bond.
 * Count adds the parcels, then changes the counters that belong to the kind of battle; Befriend
 * raises that kind's victories in account.Wins and adds to account.Exp only while their limit is
 * not reached. Every call adds anew, so a battle must come here once.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The record page of a player, by which errands, lessons and studies are judged, and the friends that battles make.</summary>
static class Tallies
{
    /// <summary>So many victories a day add to the bond.</summary>
    const int Tales = 10, TalesAgain = 20, Matches = 10, Rounds = 10, Hunts = 1;

    /// <summary>
    /// A run is paid on its first battle only, a round of Defence only when won. Summon and March
    /// battles pay even when lost.
    /// </summary>
    const int FriendshipOfRun = 5, FriendshipOfRound = 1, FriendshipOfHunt = 10;

    /// <summary>Together with others it grows fastest.</summary>
    public const int FriendshipOfMarch = 20;

    public static void Count(Call call, Fought one)
    {
        // As 1 or 0, won can be added everywhere: a defeat raises the number of battles but not
        // that of victories.
        var (account, records, won) = (call.Account, call.Account.Records, one.IsWon ? 1 : 0);
        account.School.s_b += one.Parcels;
        switch (one.Kind)
        {
            // The level decides which four totals grow; the line after the branches runs for both.
            // Its last value is replaced by ToldLevel, not counted up.
            case OpenBattle.Kind.World:
                if (one.Level > 0)
                    (records.t_w_c, records.t_w_c_w, records.t_w_c_k, records.t_w_c_d) =
                        (records.t_w_c + 1, records.t_w_c_w + won, records.t_w_c_k + one.Kills, records.t_w_c_d + one.Deaths);
                else
                    (records.t_w, records.t_w_w, records.t_w_k, records.t_w_d) =
                        (records.t_w + 1, records.t_w_w + won, records.t_w_k + one.Kills, records.t_w_d + one.Deaths);
                (records.d_w, records.d_w_w, records.a_c_c) = (records.d_w + 1, records.d_w_w + won, account.ToldLevel);
                break;
            case OpenBattle.Kind.League:
                (records.t_l, records.t_l_w, records.t_l_k, records.t_l_d) =
                    (records.t_l + 1, records.t_l_w + won, records.t_l_k + one.Kills, records.t_l_d + one.Deaths);
                (records.d_l, records.d_l_w) = (records.d_l + 1, records.d_l_w + won);
                // The counter moves only when the battle was won with Five - 1 deaths, because &&
                // stops before the ++ otherwise. The day is written when the counter stood at 0,
                // so later victories of this sort keep the first date.
                if (one is { IsWon: true, Deaths: GreenTable.Five - 1 } && account.School.l_o++ == 0) account.School.l_o_d = Day.Text(call.Now);
                break;
            case OpenBattle.Kind.Defence:
                // When the first battle is also won, both conditions apply one after the other,
                // and d_f_e grows by 5 + 1 = 6.
                if (one.IsFirst) (records.t_d, records.d_f_e) = (records.t_d + 1, records.d_f_e + FriendshipOfRun);
                (records.t_d_k, records.t_d_d) = (records.t_d_k + one.Kills, records.t_d_d + one.Deaths);
                if (one.IsWon)
                    (records.t_d_r, records.d_d, records.d_f_e) = (Math.Max(records.t_d_r, one.Step), records.d_d + 1, records.d_f_e + FriendshipOfRound);
                break;
            case OpenBattle.Kind.Summon:
                (records.t_s, records.t_s_w, records.t_s_k, records.t_s_d) =
                    (records.t_s + 1, records.t_s_w + won, records.t_s_k + one.Kills, records.t_s_d + one.Deaths);
                (records.d_s, records.d_s_w, records.s_f_e) = (records.d_s + 1, records.d_s_w + won, records.s_f_e + FriendshipOfHunt);
                break;
            // Neither this kind nor March has an arm in Befriend, so winning them leaves Exp as it
            // is.
            case OpenBattle.Kind.Tombstone:
                account.Tombstone.d_t_p++;
                break;
            case OpenBattle.Kind.March:
                (records.t_q_k, records.t_q_d, records.q_p_f_e) = (records.t_q_k + one.Kills, records.t_q_d + one.Deaths, records.q_p_f_e + FriendshipOfRound);
                break;
        }
        if (one.IsWon) Befriend(account, one, call.World.Economy.world.exp);
    }

    /// <summary>
    /// tale is the amount that a World victory adds to Exp, at any level; other kinds that count
    /// add 1.
    /// </summary>
    static void Befriend(Account account, Fought one, int tale)
    {
        var wins = account.Wins;
        var now = one.Kind switch
        {
            OpenBattle.Kind.World when one.Level > 0 => wins with { w_c_w = Math.Min(wins.w_c_w + 1, TalesAgain) },
            OpenBattle.Kind.World => wins with { w_n_w = Math.Min(wins.w_n_w + 1, Tales) },
            OpenBattle.Kind.League => wins with { l_w = Math.Min(wins.l_w + 1, Matches) },
            OpenBattle.Kind.Defence => wins with { d_w = Math.Min(wins.d_w + 1, Rounds) },
            OpenBattle.Kind.Summon => wins with { s_w = Math.Min(wins.s_w + 1, Hunts) },
            _ => wins,
        };
        // Equal means that the kind has no limit of its own or that Min held the count: with Hunts
        // at 1, a second Summon victory stays at 1 and adds nothing.
        if (now == wins) return; // Enough for today.
        account.Wins = now;
        account.Exp += one.Kind == OpenBattle.Kind.World ? tale : 1;
    }
}
