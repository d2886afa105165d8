using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Counts battles in the player's records, by which missions, lessons and research are judged, and adds sync and
/// fellowship points.
/// </summary>
static class RecordCounter
{
    // Number of victories in stages that can raise the player's sync (overall progress) in a day.
    const int SyncStages = 10;
    const int SyncChallenges = 20; // Number of victories in challenges that can raise the player's sync in a day.
    const int SyncMatches = 10; // Number of League victories that can raise the player's sync in a day.
    const int SyncRounds = 10; // Number of Defence rounds that can raise the player's sync in a day.
    const int SyncSummons = 1; // Number of Summon victories that can raise the player's sync in a day.

    const int FellowshipOfRun = 5; // Fellowship points for starting a Defence.
    // Fellowship points for each round that is won in a Defence, and for each fight in a conquest.
    const int FellowshipOfRound = 1;
    const int FellowshipOfSummon = 10; // Fellowship points for a Summon battle.

    /// <summary>Fellowship points for a finished conquest.</summary>
    public const int FellowshipOfConquest = 20;

    public static void Count(RequestContext context, FinishedBattle battle)
    {
        var account = context.Account;
        var records = context.Account.Records;
        var won = battle.IsWon ? 1 : 0;
        account.School.SupplyBreak += battle.SupplyBoxes;
        switch (battle.Kind)
        {
            case CurrentBattle.Kind.World:
                if (battle.Level > 0)
                {
                    records.TotalWorldChallenge++;
                    records.TotalWorldChallengeWin += won;
                    records.TotalWorldChallengeKill += battle.Kills;
                    records.TotalWorldChallengeDeath += battle.Deaths;
                }
                else
                {
                    records.TotalWorld++;
                    records.TotalWorldWin += won;
                    records.TotalWorldKill += battle.Kills;
                    records.TotalWorldDeath += battle.Deaths;
                }
                records.DailyWorld++;
                records.DailyWorldWin += won;
                records.ExtraTries = account.ChallengeLevel;
                break;
            case CurrentBattle.Kind.League:
                records.TotalLeague++;
                records.TotalLeagueWin += won;
                records.TotalLeagueKill += battle.Kills;
                records.TotalLeagueDeath += battle.Deaths;
                records.DailyLeague++;
                records.DailyLeagueWin += won;
                if (battle is { IsWon: true, Deaths: PlayerLimits.LineupSize - 1 }
                    && account.School.TotalLeagueOne++ == 0)
                {
                    account.School.LeagueObtainDate = MessageTime.Write(context.Now);
                }
                break;
            case CurrentBattle.Kind.Defence:
                records.TotalDefenceKill += battle.Kills;
                records.TotalDefenceDeath += battle.Deaths;
                if (battle.IsFirst)
                {
                    records.TotalDefence++;
                    records.FellowshipDefenceExp += FellowshipOfRun;
                }
                if (battle.IsWon)
                {
                    records.TotalDefenceRound = Math.Max(records.TotalDefenceRound, battle.Battle.Round);
                    records.DailyDefence++;
                    records.FellowshipDefenceExp += FellowshipOfRound;
                }
                break;
            case CurrentBattle.Kind.Summon:
                records.TotalSummon++;
                records.TotalSummonWin += won;
                records.TotalSummonKill += battle.Kills;
                records.TotalSummonDeath += battle.Deaths;
                records.DailySummon++;
                records.DailySummonWin += won;
                records.FellowshipSummonExp += FellowshipOfSummon;
                break;
            case CurrentBattle.Kind.Tombstone:
                account.Tombstone.DailyTombstone++;
                break;
            case CurrentBattle.Kind.Conquest:
                records.TotalConquestKill += battle.Kills;
                records.TotalConquestDeath += battle.Deaths;
                records.FellowshipConquestCompetitionExp += FellowshipOfRound;
                break;
        }
        if (battle.IsWon) AddSync(account, battle, context.Content.Economy.world.exp);
    }

    /// <summary>Raises the player's sync for a victory, until the day's limit for this kind of battle.</summary>
    /// <param name="syncOfStage">What a victory in a stage adds. Others add 1.</param>
    static void AddSync(Account account, FinishedBattle battle, int syncOfStage)
    {
        var wins = account.Wins with { };
        switch (battle.Kind)
        {
            case CurrentBattle.Kind.World when battle.Level > 0:
                wins.ExpChallengeWin = Math.Min(wins.ExpChallengeWin + 1, SyncChallenges);
                break;
            case CurrentBattle.Kind.World: wins.ExpWorldWin = Math.Min(wins.ExpWorldWin + 1, SyncStages); break;
            case CurrentBattle.Kind.League: wins.ExpLeagueWin = Math.Min(wins.ExpLeagueWin + 1, SyncMatches); break;
            case CurrentBattle.Kind.Defence: wins.ExpDefenceWin = Math.Min(wins.ExpDefenceWin + 1, SyncRounds); break;
            case CurrentBattle.Kind.Summon: wins.ExpSummonWin = Math.Min(wins.ExpSummonWin + 1, SyncSummons); break;
        }
        if (wins == account.Wins) return; // The daily limit is reached.
        account.Wins = wins;
        account.Exp += battle.Kind == CurrentBattle.Kind.World ? syncOfStage : 1;
    }
}
