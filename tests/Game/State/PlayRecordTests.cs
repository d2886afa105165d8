/*
 * Feeds UserRecord with hand-made login records and checks the numbers it derives from them. The
 * first test follows one record through Init and later updates, so its steps build on each other;
 * the second checks the limits between league grades.
 */
namespace Fablemarch.Game.Tests;

public sealed class PlayRecordTests : GameBed
{
    static UserRecord Record => UserRecord.Instance;

    [Test]
    public void Remaining_tries_are_free_and_bought_ones_minus_those_used()
    {
        // ExtraTries raises the daily limit from 5 to 7 for all three challenges below.
        // DailySummon and DailyDefencePlay are the used tries, and DailySummonPlayCharge is a
        // bought one.
        var records = new RecordInfo
        {
            ExtraTries = 2, DailySummon = 8, DailySummonPlayCharge = 1, DailyDefence = 9, DailyDefencePlay = 3,
            SummonHP = "700,20,30", TotalConquestMission = 4,
        };
        Record.Init(records, new(), [5], null, [6], new() { OverclockFail = 2 }, 7,
            new() { TombstoneDecryptionLegendaryTime = "1893456000" }, 8);
        // Summon: 7 + 1 bought - 8 used = 0. Defence: 7 - 3 = 4. Tombstone: 7 - 0 = 7.
        Assert.That(
            (Record.GetRemainSummonChallengeCount(), Record.IsMaxDailySummon(), Record.GetRemainDefenceChallengeCount(),
                Record.GetRemainTombStoneChallengeCount()),
            Is.EqualTo((0, true, 4, 7)));
        // The charge is added to the one already bought: 7 + 2 - 8 leaves one try.
        Record.UpdatePlayCharge(1);
        Record.UpdateSuperUP(2);
        Assert.That((Record.GetRemainSummonChallengeCount(), Record.TombstoneSuperUP), Is.EqualTo((1, true)));
        Record.SetDailySuperUP();
        Assert.That((Record.GetMaxSummonChallengeCount(), Record.TombstoneSuperUP), Is.EqualTo((7, false)));
        // The core's HP is the first number of SummonHP, and the time arrives as text but is read
        // as a number.
        Assert.That(
            (Record.GetSummonCoreHP(), Record.TotalConquestMission, Record.OverclockFail, Record.JoeTreasureShipPos,
                Record.TombstoneDecryptionLegendaryTime),
            Is.EqualTo((700, 4, 2, 7, 1893456000L)));
        Assert.That((Record.IsCompleteResearch(5), Record.IsAlreadyRewardSchool(6), Record.WorldMissionList.Count),
            Is.EqualTo((true, true, 6)));
    }

    /// <summary>
    /// The cases lie on both sides of a limit: 29 and 30 part E from D, 999 and 1000 part A from S.
    /// Letter and number must change at the same points.
    /// </summary>
    [TestCase(29, "E", 0)]
    [TestCase(30, "D", 1)]
    [TestCase(999, "A", 4)]
    [TestCase(1000, "S", 5)]
    public void League_points_give_a_grade(int points, string grade, int number)
    {
        Assert.That((UserRecord.LEAGUE_GRADE(points), UserRecord.LEAGUE_GRADE_TO_INT(points)),
            Is.EqualTo((grade, number)));
        Assert.That((UserRecord.LEAGUE_GRADE_XS(points), UserRecord.LEAGUE_GRADE_XL(points)),
            Is.Not.EqualTo((null as Sprite, null as Sprite)));
    }
}
