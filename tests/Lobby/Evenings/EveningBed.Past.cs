using System.Reflection;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

public abstract partial class EveningBed
{
    /// <summary>
    /// Gives the player a long past. Nothing of what screens list is empty, and no two numbers are equal, so that a
    /// screen can't show one in place of another unnoticed.
    /// </summary>
    void AddPast() => AccountBed.Change(UserData.Instance.Nickname!, account =>
    {
        var content = GameContent.Find();
        var now = Loop.Clock.Utc;
        var name = account.Nickname;
        int number = 100;
        foreach (object counts in (object[])[account.Records, account.School])
            foreach (var count in counts.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
                if (count.PropertyType == typeof(int)
                    && (counts is SchoolInfo || count.Name.StartsWith("Total", StringComparison.Ordinal)))
                {
                    count.SetValue(counts, ++number);
                }
        account.Records.TotalLeagueRank = 3;
        account.Records.TotalConquestRank = 2;
        account.Records.TotalDefenceRound = 37;
        foreach (var (place, monster) in BannerRequests.SuperMonsters.Index())
        {
            account.Records.SetRankOf(monster, place + 1);
            account.SuperMonsterWins[monster] = [.. Enumerable.Range(0, SummonRanks.HighestRank).Select(_ => ++number)];
        }

        account.Skins = [.. content.Skins.Where(pair => !pair.Value.IsSpecial).Select(pair => pair.Key)];
        var mods = content.ModRanks.Keys.Order().ToArray();
        var sprays = content.SprayRanks.Keys.Order().ToArray();
        foreach (var (place, hero) in account.Heroes.Index())
        {
            (hero.r, hero.t) = (90 - place, 60 - place);
            hero.skin = account.Skins.Find(id => content.Skins[id].Hero == hero.id);
            hero.spray = (short)sprays[place % sprays.Length];
            hero.m0 = (short)mods[place];
            hero.m1 = (short)mods[place + 1];
            hero.m2 = (short)mods[place + 2];
        }
        foreach (var (place, stage) in account.Stages.Index()) stage.s_f[0] = stage.s_f[1] = place % 2;

        account.League.Matches = [new(name, "Pockets", 12, 0), new(name, "Quesito", 0, 0),
            new("TeaAndMaps", name, 0, 5)];
        account.League.Last = new(650, 4, 17, account.GetLineupIds(LineupKind.League),
            account.GetLineupSkins(LineupKind.League));
        account.Points[LeagueRanking.TableOf(account.League.Season)] = 321;
        foreach (bool isMonth in (bool[])[false, true])
            foreach (int kind in content.WeeklyRewards.Keys)
                account.Points[RankingPeriod.At(now, isMonth).TableOf((WeeklyRewardKind)kind)] = ++number;
        account.WeeklyRewards.Weekly = new([new() { id = 1, rank = 8 }, new() { id = 3, rank = 21 }], 1700, 90);
        account.WeeklyRewards.Monthly = new([new() { id = 2, rank = 5 }], 2900, 130);
        account.AddPass(3, now);
    });
}
