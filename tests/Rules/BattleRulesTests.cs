/*
 * Pins down the rules of the battlefield: positions and directions on it, ranks of enemies, the
 * text form of a recorded command, the factor for weekly missions and the check of a map for
 * flaws. X runs along the field and Z across it, and the geometry tests share the rule that a unit
 * keeps half a metre from the edge.
 */
namespace Fablemarch.Rules.Tests;

public sealed class BattleRulesTests
{
    /// <summary>
    /// The unit walks in the direction of its turn, so the way is measured backwards from where it
    /// will stand, in whole metres. At x 2.5 facing 90 degrees, 2 metres lead back to 0.5, the last
    /// allowed point, though 5 were wanted.
    /// </summary>
    [TestCase(10, 7, 90, 3, 3)]
    [TestCase(2.5f, 7, 90, 5, 2)]
    [TestCase(118, 7, 270, 5, 1)]
    [TestCase(10, 12, 180, 5, 2)]
    [TestCase(10, 3, 0, 5, 2)]
    public void Monster_walks_in_from_as_far_as_the_field_reaches(float x, float z, float turn, int wanted, int far) =>
        Assert.That(StageField.WalkIn(x, z, turn, wanted), Is.EqualTo(far));

    [TestCase(0.5f, 0.5f, true)]
    [TestCase(23.5f, 14.5f, true)]
    [TestCase(0.4f, 7, false)]
    [TestCase(23.6f, 7, false)]
    [TestCase(7, 0.4f, false)]
    [TestCase(7, 14.6f, false)]
    public void Section_ends_half_a_metre_before_its_edge(float x, float z, bool isInside) =>
    Assert.That(StageField.Contains(x, z, 24), Is.EqualTo(isInside));

    /// <summary>
    /// 0 degrees point towards growing Z and 90 towards growing X. Results stay positive: left is
    /// 270, not -90.
    /// </summary>
    [TestCase(1, 0, 90)]
    [TestCase(0, 1, 0)]
    [TestCase(-1, 0, 270)]
    [TestCase(-1, -1, 225)]
    public void Direction_is_clockwise(float right, float back, float degrees) =>
    Assert.That(StageField.Turn(5, 5, 5 + right, 5 + back), Is.EqualTo(degrees));

    /// <summary>
    /// The factor on the round grows in steps: 30 * 2 = 60, 40 * 3 = 120, 69 * 3 = 207, 70 * 4 =
    /// 280. An early round such as 4 gives -1 instead of a rank.
    /// </summary>
    [TestCase(4, -1)]
    [TestCase(10, 10)]
    [TestCase(30, 60)]
    [TestCase(40, 120)]
    [TestCase(69, 207)]
    [TestCase(70, 280)]
    public void Enemies_of_the_defence_grow_faster_in_later_rounds(int round, int rank) =>
    Assert.That(EnemyRanks.OfDefence(round), Is.EqualTo(rank));

    /// <summary>
    /// The parameters follow the &amp; and are split at commas, so 12,-3 are two; without an &amp;
    /// there are none. The target stays text because it can be a word such as pc.
    /// </summary>
    [TestCase("0,1250,7,7&12,-3", 0, 1250, "7", 7, 2)]
    [TestCase("-1,0,pc,28", -1, 0, "pc", 28, 0)]
    public void Battle_record_is_read(string text, int kind, int time, string target, int command, int parameters)
    {
        var record = CommandPacket.Read(text);
        Assert.That((record.kind, record.frameCount, record.target, record.command, record.parameter.Length),
            Is.EqualTo((kind, time, target, command, parameters)));
        Assert.That(() => CommandPacket.Read("0,1,2"), Throws.TypeOf<FormatException>());
    }

    /// <summary>
    /// Ten stages at a level are enough and nine aren't. From level 2 on the factor is 5 * (level -
    /// 1), so level 9 gives 40.
    /// </summary>
    [TestCase(1, 10, 1)]
    [TestCase(2, 9, 1)]
    [TestCase(2, 10, 5)]
    [TestCase(9, 10, 40)]
    public void Reward_of_weekly_missions_grows_with_the_level_of_enough_challenges(int level, int stages,
        int factor) =>
        Assert.That(ChallengeLevels.MissionFactor(ChallengeLevels.LevelOf(one => one <= level ? stages : 0)),
            Is.EqualTo(factor));

    /// <param name="units">Section, wave, X, Z and entrance of each unit.</param>
    [TestCase("1/0/5/5/0 2/0/30/5/0", 1, 2, false, "")]
    [TestCase("1/0/5/5/0 1/0/6/6/0 1/0/7.5/6/0 1/1/5/5/0", 1, 2, false, "Crowded 1 0")]
    [TestCase("1/0/5/5/0 1/0/5/5/5", 1, 1, false, "")]
    [TestCase("1/0/30/5/0 2/0/30/15/0", 1, 2, false, "Outside 0 1, Outside 1 2")]
    [TestCase("1/0/29/5/0", 2, 3, false, "")]
    [TestCase("1/0/5/5/0 3/0/53/5/0", 1, 2, false, "NeverStarts -1 2, Nobody -1 2")]
    [TestCase("1/0/101/5/0", 5, 6, false, "TooLong -1 5")]
    [TestCase("1/0/5/5/0 1/1/5/5/0", 1, 1, true, "")]
    [TestCase("1/0/5/5/0 1/3/5/5/0", 1, 1, true, "NeverStarts -1 2, Nobody -1 2, Nobody -1 3")]
    [TestCase("", 1, 9, false, "")]
    public void Map_that_would_spoil_its_battle_is_reported(string units, int first, int last, bool isWaves,
        string flaws)
    {
        var stands = units.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(unit => Array.ConvertAll(unit.Split('/'), float.Parse))
            .Select(unit => new MapFlaw.Stand((int)unit[0], (int)unit[1], unit[2], unit[3], (int)unit[4]));
        // A flaw is written as kind, unit and number. The unit is its index in the list, or -1
        // when no single unit is to blame. Crowded 1 0 names two units 1.41 metres apart, while
        // 1.5 metres pass.
        Assert.That(
            string.Join(", ",
                MapFlaw.Find([.. stands], first, last, waves: 3, isWaves)
                    .Select(flaw => $"{flaw.Kind} {flaw.Unit} {flaw.Number}")), Is.EqualTo(flaws));
    }
}
