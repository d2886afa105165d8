/*
 * Checks the player's account: item counts, sync levels, rewards, stage progress and pass time.
 * SignIn refills the shared UserData.Instance before each test, so expected values are that
 * starting state plus the calls in the test. The reward test also initialises HeroData and
 * RecordManager, because a reward changes heroes and history as well as the account.
 */
namespace Fablemarch.Game.Tests;

public sealed class AccountTests : StateBed
{
    static UserData Account => UserData.Instance;

    [SetUp]
    public void SignIn() =>
    Account.Init("Ada", 49, 1, 100, 10, 5, 1,
        [new() { id = 1, stage_now = 5, s_f = [1, 0, 1] }, new() { id = 2, stage_now = 6 }], [12],
        [new() { i = 1, c = 150 }], [new() { i = 3, c = 2 }, new() { i = 4, c = 1 }],
        [new() { i = 20, c = 3 }, new() { i = 99, c = 3 }]);

    [Test]
    public void Inventory_counts_up_to_99_and_removes_items_at_zero()
    {
        Account.GetSprayCount(1, out int sprays);
        Account.IncMod(3, 5);
        Account.GetModCount(3, out int mods);
        Assert.That(
            (sprays, mods, Account.GetModRankCount(2), Account.GetModCountForSuper(),
                Account.GetModCount((int)BuffScript.DIVISION.ATTACK)), Is.EqualTo((99, 7, 1, 1, 1)));
        // Mod 3 holds 2 + 5 = 7, so taking 100 removes the entry instead of leaving a negative
        // count, and its rank count falls to 0.
        Account.DecMod(3, 100);
        Account.DecMod(4, 1);
        Account.DecItem(20, 2);
        Assert.That(
            (Account.GetModCount(3, out _), Account.GetModRankCount(2), Account.GetModRankCount(3),
                Account.GetItemCount(20, out int left), left), Is.EqualTo((false, 0, 0, true, 1)));
        Account.DecItem(20, 1);
        // Clearing the returned collection must not touch the account, which still owns spray 1
        // afterwards.
        Account.GetAllSprays().Clear();
        Assert.That(
            (Account.GetAllItems().Count, Account.IsOwnSpray(1), Account.IsOwnSkin(12), Account.GetSkinRankCount(1)),
            Is.EqualTo((0, true, true, 1)));
    }

    [TestCase(1, 7, 0)]
    [TestCase(2, 0, 2)]
    [TestCase(2, 9, 1)]
    public void Item_grades_count_from_legendary_rank_on(int rank, int grade, int count)
    {
        Account.IncItem(21, 1);
        Account.IncItem(22, 1);
        Assert.That(Account.GetItemRankGradeCount(rank, grade), Is.EqualTo(count));
    }

    [TestCase(9, 1, 10)]
    [TestCase(10, 5, 50)]
    [TestCase(5999, 80, 6000)]
    [TestCase(6000, 99, 0)]
    public void Sync_level_grows_in_steps(int exp, int rate, int next)
    {
        Account.UpdateExp(exp);
        Assert.That((Account.GetSyncRate(exp), Account.GetNextSyncExp(), Account.IsSyncMax()),
            Is.EqualTo((rate, next, next == 0)));
        ITutorial.Current = new HiddenSync();
        Assert.That(Account.GetSync(), Is.EqualTo("?"));
    }

    [Test]
    public void Reward_updates_totals_heroes_and_history_in_order()
    {
        HeroData.INIT([new() { id = 1, r = 3 }], new());
        RecordManager.Instance.loginComplete();
        var events = new List<string>();
        // Each entry records gold, balls, super balls and the rank of hero 1 as a listener sees
        // them at that moment, so the list exposes the order in which the reward is applied.
        UserData.OnUpdateDataEvent += account =>
            events.Add($"{account.Gold}/{account.Ball}/{account.BallSuper}/{HeroData.GET(1)!.Rank}");
        UserData.Rewarded += (_, _, _) => events.Add($"history {RecordManager.Instance.History.Count}");
        // Gold goes from 100 to 125 because the negative amount is subtracted: 10 - 5 + 20. Spray
        // 0 and the null upgrade must be tolerated, and 150 sprays end up as 99.
        var bundle = new AddResourceData().AddGold([10, -5, 20]).AddBall(2).AddBallSuper(3).AddSpray(2, 150).AddSpray(0)
            .AddHero(2)
            .AddHeroUpgrade(new() { id = 1, new_rank = 4, new_tech = 1 }).AddHeroUpgrade(null);
        Account.IncResouce(RewardPlace.Ball, bundle, "", true);
        // An empty reward still raises three updates and one Rewarded event, but the history stays
        // at one entry.
        Account.IncResouce(RewardPlace.None, new(), "", true);
        Assert.That(events,
            Is.EqualTo(
                new[] { "125/7/1/3", "125/7/4/3", "125/7/4/4", "history 1", "125/7/4/4", "125/7/4/4", "125/7/4/4",
                    "history 1" }));
        Account.GetSprayCount(2, out int sprays);
        Assert.That((sprays, HeroData.GET(2)!.IsOwn, HeroData.GET(1)!.Power),
            Is.EqualTo((99, true, new HeroData(new() { id = 1, r = 4, t = 1 }, true).Power)));
    }

    [Test]
    public void Stage_is_complete_after_its_last_part_and_a_challenge_level_after_ten_stages()
    {
        Account.SetStageUpgradeOrDowngrade(1, 9);
        // Progress does not go backwards: stage 2 stays at 6, which counts as complete, whereas
        // stage 1 at 5 does not.
        Account.SetStageNow(2, 1);
        Assert.That(
            (Account.GetStageNow(1), Account.IsCompletedStage(1), Account.GetStageNow(2), Account.IsCompletedStage(2)),
            Is.EqualTo((5, false, 6, true)));
        for (int stage = 2; stage <= 10; stage++) Account.SetCompleteChallenge(stage, 3);
        Assert.That((Account.IsCompleteChallengeLevel(3), Account.GetChallengeLevel()), Is.EqualTo((true, 3)),
            "the first stage had reached this level before");
        Account.SetCompleteChallenge(2, 4);
        Assert.That(Account.GetChallengeLevel(), Is.EqualTo(3),
            "a stage that is completed at a higher level still counts for the lower ones");
        // Stage 1 stands at level 3, so level 4 may be tried but 5 may not. Stage 11 has no level
        // yet and cannot start at 2.
        Assert.That(
            (Account.IsEnableTryChallenge(1, 4), Account.IsEnableTryChallenge(1, 5),
                Account.IsEnableTryChallenge(11, 2)), Is.EqualTo((true, false, false)));
    }

    [TestCase(1.9, 1)]
    [TestCase(-0.5, 0)]
    public void Remaining_time_is_shown_in_whole_seconds(double ahead, int seconds)
    {
        Assert.That(Account.ValidStandardTime(), Is.False, "the server time is unknown");
        double now = TimeUtil.GetUnixTimestamp();
        Account.UpdateTime(now + 60, now + ahead);
        // Fractions are cut off, so 1.9 seconds shows as 1, and a pass that ended half a second
        // ago shows 0 rather than a negative number.
        Assert.That((Account.ValidStandardTime(), Account.ValidSuperPassTime(), Account.GetSuperPassRemainTime()),
            Is.EqualTo((true, ahead > 0, seconds)));
    }

    sealed class HiddenSync : TutorialService
    {
        public override int SyncStep => 0;
    }
}
