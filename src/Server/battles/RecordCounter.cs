/*
 * Writes one finished battle into the player's account. Count picks the counters by the kind of
 * battle and, after a victory, hands over to AddFriendship, which raises the capped win counts in
 * account.Wins and pays sync into account.Exp. Neither notes which battles were already counted,
 * so a battle passed in twice counts twice. Nothing here sets the daily figures back to zero.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Counts battles in the player's records, by which missions, lessons and research are judged, and adds sync and fellowship points.</summary>
static class RecordCounter
{
    /// <summary>
    /// Tales: number of victories in stages that can raise the player's sync in a day. The others are the same limit for challenges,
    /// League, Defence and Summon.
    /// </summary>
    const int Tales = 10, TalesAgain = 20, Matches = 10, Rounds = 10, Hunts = 1;

    /// <summary>
    /// Fellowship points. A Defence run pays 5 when it begins and 1 for each round won, so a first
    /// round that is won brings 6. A Summon battle pays 10 and a Conquest battle 1, won or lost.
    /// </summary>
    const int FriendshipOfRun = 5, FriendshipOfRound = 1, FriendshipOfHunt = 10;

    /// <summary>Fellowship points for a finished conquest.</summary>
    public const int FellowshipOfConquest = 20;

    public static void Count(RequestContext context, FinishedBattle one)
    {
        var (account, records, won) = (context.Account, context.Account.Records, one.IsWon ? 1 : 0);
        // Stands before the switch, so parcels count whatever the kind and the result.
        account.School.SupplyBreak += one.Parcels;
        switch (one.Kind)
        {
            case CurrentBattle.Kind.World:
                // Challenges (level above 0) have totals of their own but share the daily counters
                // with plain battles. ExtraTries is overwritten, not added to, even after a
                // defeat.
                if (one.Level > 0)
                {
                    records.TotalWorldChallenge++;
                    records.TotalWorldChallengeWin += won;
                    records.TotalWorldChallengeKill += one.Kills;
                    records.TotalWorldChallengeDeath += one.Deaths;
                }
                else
                {
                    records.TotalWorld++;
                    records.TotalWorldWin += won;
                    records.TotalWorldKill += one.Kills;
                    records.TotalWorldDeath += one.Deaths;
                }
                records.DailyWorld++;
                records.DailyWorldWin += won;
                records.ExtraTries = account.ChallengeLevel;
                break;
            case CurrentBattle.Kind.League:
                records.TotalLeague++;
                records.TotalLeagueWin += won;
                records.TotalLeagueKill += one.Kills;
                records.TotalLeagueDeath += one.Deaths;
                records.DailyLeague++;
                records.DailyLeagueWin += won;
                // The ++ stands behind &&, so it runs only for a victory in which all but one of
                // the lineup died. It yields the old value: 0 writes the date, and later ones only
                // raise the count.
                if (one is { IsWon: true, Deaths: LeagueRanking.LineupSize - 1 } && account.School.TotalLeagueOne++ == 0)
                    account.School.LeagueObtainDate = DailyProgress.Text(context.Now);
                break;
            case CurrentBattle.Kind.Defence:
                records.TotalDefenceKill += one.Kills;
                records.TotalDefenceDeath += one.Deaths;
                if (one.IsFirst)
                {
                    records.TotalDefence++;
                    records.FellowshipDefenceExp += FriendshipOfRun;
                }
                if (one.IsWon)
                {
                    // Keeps the highest step won: after 9, a victory at step 7 leaves 9.
                    records.TotalDefenceRound = Math.Max(records.TotalDefenceRound, one.Step);
                    records.DailyDefence++;
                    records.FellowshipDefenceExp += FriendshipOfRound;
                }
                break;
            case CurrentBattle.Kind.Summon:
                records.TotalSummon++;
                records.TotalSummonWin += won;
                records.TotalSummonKill += one.Kills;
                records.TotalSummonDeath += one.Deaths;
                records.DailySummon++;
                records.DailySummonWin += won;
                records.FellowshipSummonExp += FriendshipOfHunt;
                break;
            case CurrentBattle.Kind.Tombstone:
                account.Tombstone.DailyTombstone++;
                break;
            case CurrentBattle.Kind.Conquest:
                records.TotalConquestKill += one.Kills;
                records.TotalConquestDeath += one.Deaths;
                records.FellowshipConquestCompetitionExp += FriendshipOfRound;
                break;
        }
        if (one.IsWon) AddFriendship(account, one, context.Content.Economy.world.exp);
    }

    /// <summary>
    /// stage is the sync that a World victory pays, not the number of a stage.
    /// </summary>
    static void AddFriendship(Account account, FinishedBattle one, int stage)
    {
        var wins = account.Wins;
        // Each arm copies wins with one count raised up to its limit. The tenth World victory
        // turns 9 into 10 and pays; the eleventh gives Min(11, 10) = 10, so nothing differs and
        // nothing is paid. The challenge arm must precede the plain World arm, which would match
        // its battles too.
        var now = one.Kind switch
        {
            CurrentBattle.Kind.World when one.Level > 0 => wins with { ExpChallengeWin = Math.Min(wins.ExpChallengeWin + 1, TalesAgain) },
            CurrentBattle.Kind.World => wins with { ExpWorldWin = Math.Min(wins.ExpWorldWin + 1, Tales) },
            CurrentBattle.Kind.League => wins with { ExpLeagueWin = Math.Min(wins.ExpLeagueWin + 1, Matches) },
            CurrentBattle.Kind.Defence => wins with { ExpDefenceWin = Math.Min(wins.ExpDefenceWin + 1, Rounds) },
            CurrentBattle.Kind.Summon => wins with { ExpSummonWin = Math.Min(wins.ExpSummonWin + 1, Hunts) },
            _ => wins,
        };
        if (now == wins) return; // The daily limit is reached.
        account.Wins = now;
        account.Exp += one.Kind == CurrentBattle.Kind.World ? stage : 1;
    }
}
