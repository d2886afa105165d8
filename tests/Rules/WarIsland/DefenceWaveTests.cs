/*
 * Checks the arithmetic of the defence mode: waves and rounds, where the next run starts, what a
 * round pays, and the small calculator that turns a formula into points. Each test calls static
 * methods with numbers worked out by hand.
 */
namespace Fablemarch.Rules.Tests;

public sealed class DefenceWaveTests
{
    /// <summary>
    /// Nine rounds of three waves and a tenth with a single wave make 28 waves for ten rounds. Wave
    /// 29 therefore begins round 11, and wave 280 is round 100.
    /// </summary>
    [TestCase(1, 1, 1, false)]
    [TestCase(3, 1, 3, true)]
    [TestCase(4, 2, 1, false)]
    [TestCase(27, 9, 3, true)]
    [TestCase(28, 10, 1, true)]
    [TestCase(29, 11, 1, false)]
    [TestCase(31, 11, 3, true)]
    [TestCase(56, 20, 1, true)]
    [TestCase(280, 100, 1, true)]
    public void Wave_number_gives_round_and_position(int wave, int round, int place, bool isLast) =>
        Assert.That(
            (DefenceRounds.RoundOf(wave), DefenceRounds.PlaceOf(wave), DefenceRounds.FirstWaveOf(round),
                DefenceRounds.IsLastOfRound(wave)), Is.EqualTo((round, place, wave - place + 1, isLast)));

    /// <summary>
    /// With 12 rounds held, 10 count as complete, so the run starts at 11 and its boss waits at 20.
    /// After 100 rounds the start stays at 96, as there is no block beyond.
    /// </summary>
    [TestCase(0, 1, 10)]
    [TestCase(4, 1, 10)]
    [TestCase(5, 6, 10)]
    [TestCase(12, 11, 20)]
    [TestCase(99, 96, 100)]
    [TestCase(100, 96, 100)]
    public void Next_defence_run_starts_after_the_last_complete_five_rounds(int held, int start, int boss) =>
        Assert.That((DefenceRounds.StartAfter(held), DefenceRounds.BossAfter(held)), Is.EqualTo((start, boss)));

    [TestCase(10, 250, 1)]
    [TestCase(11, 500, 1)]
    [TestCase(30, 580, 3)]
    [TestCase(51, 1890, 30)]
    [TestCase(100, 2560, 30)]
    public void Each_block_of_rounds_pays_its_gold_and_balls(int round, int gold, int balls) =>
        Assert.That((DefencePayout.GoldOf(round), DefencePayout.BallsOf(DefencePayout.BlockOf(round))),
            Is.EqualTo((gold, balls)));

    /// <summary>
    /// The first formula makes 4500 + 120 + 580.15 = 5200.15, and the fraction is dropped. The
    /// second shows that numbers with an exponent are read.
    /// </summary>
    [TestCase("(3*1500+12*10+(4567.5+1234)/10)*1", 5200)]
    [TestCase("(0*1500+0*10+(1.234568E+08+0)/10)*1", 12345680)]
    public void Formula_gives_the_points(string text, int points) =>
    Assert.That(PointText.Evaluate(text), Is.EqualTo(points));

    /// <summary>
    /// TypeOf asks for exactly this exception, so a division by zero or an overflow must not come
    /// through as its own type. Deep nesting is refused even where the brackets match.
    /// </summary>
    [TestCase("")]
    [TestCase("1-2")]
    [TestCase("1/0")]
    [TestCase("9E99")]
    [TestCase("2)")]
    [TestCase("((((((((((1))))))))))")]
    [TestCase("System.Exit(1)")]
    public void Invalid_formula_is_refused(string text) =>
    Assert.That(() => PointText.Evaluate(text), Throws.TypeOf<FormatException>());
}
