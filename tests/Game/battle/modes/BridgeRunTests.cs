/*
 * Plays a whole defence run by itself with a fixed seed, answers each round's report at once, and
 * weighs the memory whenever a scene has loaded. The run must stop at wave 280 with round 100
 * cleared after ten loads, and the tenth weight may exceed the third only by the allowance.
 */
namespace Fablemarch.Game.Tests;

/// <summary>A run on the bridge from its first candle to its last.</summary>
public sealed class BridgeRunTests : GameBed
{
    const int Longest = 6000, Hair = 20_000; // Bytes: others stand there than at first.

    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public void All_rounds_are_held_over_nine_new_piers_and_nothing_is_left_behind()
    {
        BattleGuest.Enter([7, 2, 53, 58, 42], 400);
        var weights = new List<long>();
        GameMaster.Instance.isAutoPlaying = true;
        // Added before LoadScene, so that the first pier is weighed as well and the ten weights
        // have the indices 0 to 9.
        GameMaster.Instance.SceneLoaded += _ => weights.Add(Census.Weigh(Loop).Values.Sum());
        Run.SetStartRound(1);
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.Seed = "1";
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, "", null, CommandManager.Mode.RECODING);
        for (int i = 0; i < Longest && !(Battle.IsOpen && Battle.IsOver); i++) Seconds(1);
        Assert.That((Run.wave, Run.lastClearRound, weights.Count), Is.EqualTo((280, 100, 10)));
        Assert.That(weights[9], Is.LessThan(weights[2] + Hair), string.Join(" ", weights));
    }
}
