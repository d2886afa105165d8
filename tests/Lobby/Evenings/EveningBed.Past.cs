/*
 * Builds the data behind three steps of an evening, "years pass", "rewards arrive" and "receipt",
 * which Act passes on to AddPast, CollectRewards and ShowReceipt. AddPast edits the account on the
 * server, so the running game sees nothing of it until it starts again. The other two work on the
 * running game itself: one fills its reward history, the other fills and opens a receipt. Values
 * come from running counters and positions in lists rather than from chance, so that the effects
 * can be compared with a recording. A change in the order of steps that share a counter therefore
 * changes the numbers on later screens.
 */
using System.Reflection;
using Fablemarch.Game.Net.Http;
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
        // Shared by the counts, the wins and the points below. It is raised before each use, so
        // the first value is 101.
        int number = 100;
        // A SchoolInfo gets a number in each public int property, the records only in those whose
        // names begin with "Total".
        foreach (object counts in (object[])[account.Records, account.School])
            foreach (var count in counts.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
                if (count.PropertyType == typeof(int)
                    && (counts is SchoolInfo || count.Name.StartsWith("Total", StringComparison.Ordinal)))
                {
                    count.SetValue(counts, ++number);
                }
        // These names begin with "Total" too, so the loop above would overwrite any int among them
        // if it ran later.
        account.Records.TotalLeagueRank = 3;
        account.Records.TotalConquestRank = 2;
        account.Records.TotalDefenceRound = 37;
        foreach (var (place, monster) in BannerRequests.SuperMonsters.Index())
        {
            // Places count from 0 and ranks from 1, so the first monster gets rank 1 and the
            // second rank 2.
            account.Records.SetRankOf(monster, place + 1);
            account.SuperMonsterWins[monster] = [.. Enumerable.Range(0, SummonRanks.HighestRank).Select(_ => ++number)];
        }

        account.Skins = [.. content.Skins.Where(pair => !pair.Value.IsSpecial).Select(pair => pair.Key)];
        // Sorted, because the order of keys in a dictionary is no firm basis for picking by
        // position.
        var mods = content.ModRanks.Keys.Order().ToArray();
        var sprays = content.SprayRanks.Keys.Order().ToArray();
        foreach (var (place, hero) in account.Heroes.Index())
        {
            (hero.r, hero.t) = (90 - place, 60 - place);
            // Searches only the skins given above. A hero without one among them gets the default
            // id.
            hero.skin = account.Skins.Find(id => content.Skins[id].Hero == hero.id);
            hero.spray = (short)sprays[place % sprays.Length];
            // Neighbours overlap, but no slot repeats a mod: the first hero gets mods 0, 1 and 2,
            // the second 1, 2 and 3. The index doesn't wrap as it does for sprays, so there must
            // be at least two more mods than heroes.
            hero.m0 = (short)mods[place];
            hero.m1 = (short)mods[place + 1];
            hero.m2 = (short)mods[place + 2];
        }
        // Stages alternate between 0 and 1, so both values occur in the list.
        foreach (var (place, stage) in account.Stages.Index()) stage.s_f[0] = stage.s_f[1] = place % 2;

        // The player stands first in two matches and second in the third, so that both positions
        // are shown.
        account.League.Matches = [new(name, "Pockets", 12, 0), new(name, "Quesito", 0, 0),
            new("TeaAndMaps", name, 0, 5)];
        account.League.Last = new(650, 4, 17, account.GetLineupIds(LineupKind.League),
            account.GetLineupSkins(LineupKind.League));
        account.Points[LeagueRanking.TableOf(account.League.Season)] = 321;
        foreach (bool isMonth in (bool[])[false, true])
            foreach (int kind in content.WeeklyRewards.Keys)
                account.Points[RankingPeriod.At(now, isMonth).TableOf((WeeklyRewardKind)kind)] = ++number;
        account.WeeklyRewards.Weekly = new(
            [new() { id = 4, rank = 8 }, new() { id = 1, rank = 8 }, new() { id = 3, rank = 21 },
                new() { id = 5, rank = 137 }], 1700, 90);
        account.WeeklyRewards.Monthly = new([new() { id = 2, rank = 5 }], 2900, 130);
        account.AddPass(3, now);
    });

    /// <summary>
    /// Adds a reward from each source to the history, with the words that the game stores for it. No two are equal.
    /// </summary>
    static void CollectRewards()
    {
        // None is removed before the numbering, so numbers run from 0 without a gap. The number
        // selects both the words and the gift.
        foreach (var (number, place) in Enum.GetValues<RewardPlace>().Except([RewardPlace.None]).Index())
        {
            // The form of the words depends on the place: a pair, an id, a name or plain text.
            // Places without a case get a number from 2 to 6, such as 5 for number 13.
            string words = place switch
            {
                RewardPlace.World => "3,2",
                RewardPlace.WorldFirstClear => "3,102",
                RewardPlace.Summon or RewardPlace.SummonLoot => $"{BannerRequests.SuperMonsters[1]},4",
                RewardPlace.Defence => "16,25",
                RewardPlace.Fellowship => "DEFENCE,7",
                RewardPlace.ToChips => "Spray",
                RewardPlace.Combination => "item",
                RewardPlace.Exploration => $"{HeroData.HEROES_LIST[0].ID},4",
                RewardPlace.Research => $"{Pick(ResearchScript.GET_LIST(), number).ID}",
                RewardPlace.Mission => $"{Pick(MissionScript.GET_LIST(), number).ID}",
                RewardPlace.ClickSchool => $"{Pick(ClickSchoolScript.GET_LIST(), number).id}",
                RewardPlace.TimeBox => "superpass",
                RewardPlace.MessageAdmin => "Lost socks\nThey are in the drum.",
                _ => $"{number % 5 + 2}",
            };
            RecordManager.Instance.ItemGet(place, CreateGift(number), words, recoedSave: true);
        }
    }

    /// <summary>One or two kinds of things. Which ones depends on the number.</summary>
    static AddResourceData CreateGift(int number) => (number % 8) switch
    {
        0 => new AddResourceData().AddGold(1000 + number).AddChip(number),
        1 => new AddResourceData().AddBall(number).AddBallSuper(number + 1),
        2 => new AddResourceData().AddMod(Pick(ModScript.GET_LIST(), number).ID, 2),
        3 => new AddResourceData().AddItem(Pick(ItemScript.GET_LIST(), number).ID, 3),
        4 => new AddResourceData().AddSkin(Pick(SkinScript.GET_LIST(), number).ID),
        5 => new AddResourceData().AddHero(Pick(HeroData.HEROES_LIST, number).ID),
        6 => new AddResourceData().AddSpray(Pick(SprayScript.GET_LIST(), number).ID, 4),
        _ => new AddResourceData().AddBanner(Pick(BannerScript.GET_LIST(), number).ID),
    };

    /// <summary>
    /// Wraps around at the end: number 7 in a list of five gives the entry at index 2. The list
    /// must not be empty.
    /// </summary>
    static T Pick<T>(IReadOnlyList<T> all, int number) => all[number % all.Count];

    /// <summary>
    /// Shows the receipt of the Yarn House for things of all kinds and ranks. No two numbers on it are equal.
    /// </summary>
    void ShowReceipt()
    {
        var found = new AddResourceData().AddGold(1100).AddChip(1200);
        // Runs on through mods, items and sprays. With four ranks of mods these get 2 to 5, and
        // the first item gets 6.
        int count = 1;
        foreach (var same in ModScript.GET_LIST().GroupBy(static mod => mod.Rank))
            found.AddMod(same.First().ID, ++count);
        foreach (var same in ItemScript.GET_LIST().GroupBy(static item => item.Rank))
            found.AddItem(same.First().ID, ++count);
        foreach (var same in SprayScript.GET_LIST().GroupBy(static spray => spray.Rank))
            found.AddSpray(same.First().ID, ++count);
        foreach (var skin in SkinScript.GET_LIST().DistinctBy(static skin => skin.Rank)) found.AddSkin(skin.ID);
        foreach (int id in (int[])[13, 8]) found.AddHero(id);
        // Three upgrades of one hero, each beginning where the last ended: rank 5 to 7, 7 to 9 and
        // 9 to 11, tech 30 to 31, 31 to 32 and 32 to 33.
        foreach (int raise in (int[])[0, 1, 2])
            found.AddHeroUpgrade(
                new()
                {
                    id = 18, rank = 5 + raise * 2, new_rank = 7 + raise * 2, tech = 30 + raise, new_tech = 31 + raise,
                });
        // The scenes must already contain a RelayStationView, since its absence isn't handled
        // here.
        var receipt = Loop.Scenes.Get<RelayStationView>()!.RewardHistory;
        receipt.AddResource(found, 1234);
        receipt.Show(BallChoice.BallKind.Normal, static () => { });
    }
}
