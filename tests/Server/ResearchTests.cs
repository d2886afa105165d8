/*
 * Asks a running server for the rewards of researches and click school lessons, first on a new
 * account and then on one that HaveDoneAll has filled with progress through the database file. The
 * stored account is read before and after the claims, so that balances are checked as well as
 * error codes. One further test counts items on an account that exists only in memory.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class ResearchTests : ServerBed
{
    const int Much = 5000;

    [Test]
    public void Research_is_refused_without_its_conditions_and_granted_with_them()
    {
        Assert.That(
            Content.Researches.Keys.Select(id => Player.Error("Game/ResearchReward", ("research_id", id))).Distinct()
                .Except(["14", "13"]), Is.Empty);
        Change(HaveDoneAll);
        var failed = new List<string>();
        foreach (var (id, research) in Content.Researches.OrderBy(pair => pair.Value.Kind))
        {
            // The stock is set to one more than the price, so that exactly one piece is left after
            // paying: a price of 3 gives 4 before and 1 after. A hero that is the reward is taken
            // away first, and for a skin its hero is added.
            Change(account =>
            {
                foreach (var (thing, count) in research.Price.Mods) account.Mods[thing] = count + 1;
                foreach (var (thing, count) in research.Price.Items) account.Items[thing] = count + 1;
                foreach (var (thing, count) in research.Price.Sprays) account.Sprays[thing] = count + 1;
                if (research.Kind == ResearchKind.Hero) account.Heroes.RemoveAll(hero => hero.id == research.Reward);
                if (research.Kind == ResearchKind.Skin) account.AddHero(Content.Skins[research.Reward].Hero, Content);
            });
            var before = ReadAccount();
            string first = Player.Error("Game/ResearchReward", ("research_id", id));
            var now = ReadAccount();
            // A mod that is both price and reward is left out of the last check, since the reward
            // would raise its count above 1.
            bool isPaid = now.Gold == before.Gold - research.Price.Gold + research.RewardGold
                && now.Chip == before.Chip - research.Price.Chip + research.RewardChip
                && now.BallSuper == before.BallSuper + (research.Kind == ResearchKind.BallSuper ? research.Reward : 0)
                && research.Price.Mods.Where(one => research.Kind != ResearchKind.Mod || one.Id != research.Reward)
                    .All(one => now.Mods[one.Id] == 1);
            // Researches for mods and items aren't asked a second time. For the others a
            // repetition has to give 13.
            bool isRepeatable = research.Kind is ResearchKind.Mod or ResearchKind.Item;
            bool isOnce = isRepeatable || Player.Error("Game/ResearchReward", ("research_id", id)) == "13";
            if (first != "0" || !isPaid || !isOnce) failed.Add($"{id}: {first} {isPaid} {isOnce}");
        }
        Assert.That(failed, Is.Empty);
    }

    [Test]
    public void Each_click_school_lesson_pays_once_after_it_is_learnt()
    {
        string Claim(int lesson) => Player.Error("Game/ClickSchoolReward", ("click_school_id", lesson));
        const int Learning = 1;
        Assert.That(
            Content.ClickSchool.Where(pair => pair.Value.Sort != Learning && Claim(pair.Key) != "14")
                .Select(pair => pair.Key), Is.Empty, "lessons that aren't done pay nothing");
        Change(account =>
        {
            HaveDoneAll(account);
            foreach (int hero in Content.Heroes.Keys) account.AddHero(hero, Content);
            foreach (int mod in Content.ModRanks.Keys) account.Mods[mod] = 1;
            foreach (int item in Content.Items.Keys) account.Items[item] = 1;
            foreach (int dye in Content.SprayRanks.Keys) account.Sprays[dye] = 1;
            account.Skins = [.. Content.Skins.Keys];
        });
        var before = ReadAccount();
        var lessons = Content.ClickSchool.OrderBy(pair => pair.Value.Sort).ToList();
        Assert.That(lessons.Where(pair => Claim(pair.Key) != "0").Select(pair => pair.Key), Is.Empty);
        // Running the query sends each claim again. The balances are read only after this, so a
        // lesson that paid twice would also break the sums below.
        Assert.That(lessons.Select(pair => Claim(pair.Key)), Is.All.EqualTo("13"));
        var after = ReadAccount();
        Assert.That(
            (after.Gold - before.Gold, after.Chip - before.Chip, after.Ball - before.Ball,
                after.BallSuper - before.BallSuper),
                Is.EqualTo(
                    (lessons.Sum(pair => pair.Value.Gold), lessons.Sum(pair => pair.Value.Chip),
                        lessons.Sum(pair => pair.Value.Ball),
                    lessons.Sum(pair => pair.Value.BallSuper))));
        Assert.That(after.PassEnd, Is.GreaterThan(before.PassEnd), "the lessons also extend the pass");
    }

    /// <summary>
    /// The account owns items of rank 0 with grades 0 and 0, rank 2 with 1, 2 and 3, and rank 3
    /// with 1 and 2. Rank 2 with grade 0 counts all three, while grade 2 counts just the item of
    /// that grade and not the higher one.
    /// </summary>
    [TestCase(2, 0, 3)]
    [TestCase(2, 2, 1)]
    [TestCase(3, 2, 1)]
    [TestCase(0, 2, 2)]
    public void Different_items_are_counted_by_rank_and_the_fine_ones_also_by_grade(int rank, int grade, int count)
    {
        var account = new Account();
        // ContainsKey makes the second item of rank 0 and grade 0 a different one. Each is owned 5
        // times, yet counts once.
        foreach (var (owned, grades) in new[] { (0, (int[])[0, 0]), (2, [1, 2, 3]), (3, [1, 2]) })
            foreach (int one in grades)
                account.Items[Content.Items.First(item =>
                    (item.Value.Rank, item.Value.Grade) == (owned, one) && !account.Items.ContainsKey(item.Key)).Key] =
                    5;
        Assert.That(new AccountRulesAdapter(account, Content).GetItemRankGradeCount(rank, grade), Is.EqualTo(count));
    }

    void HaveDoneAll(Account account)
    {
        account.Gold = 100_000_000;
        account.Chip = 1_000_000;
        account.Exp = Much * 2;
        Fill(account.Records);
        Fill(account.School);
        account.Stages = [.. Content.Stages.Select(stage =>
            new StageInfo { id = stage.Key, stage_now = stage.Value.Pages + 1, s_f = [1, 1, 1, 1, 1, 1, 1, 1, 1, 1] })];
    }

    /// <summary>
    /// Sets the public int properties by reflection, so a new counter is filled without a change
    /// here. Properties of other types keep their values, and an int property without a setter
    /// would throw.
    /// </summary>
    static void Fill(object counts)
    {
        foreach (var count in counts.GetType().GetProperties())
            if (count.PropertyType == typeof(int)) count.SetValue(counts, Much);
    }
}
