namespace Fablemarch.Game.Tests;

/// <summary>
/// Plays battles at 60 frames a second, and checks that nothing jumps or flickers. To look for such faults elsewhere,
/// add a battle.
/// </summary>
public sealed class MotionTests : GameBed
{
    // Until the boss calls its guards.
    [TestCase("world", 45, "stage=1-3", "rank=6")]
    // Until the first cards.
    [TestCase("defence", 36)]
    public void Nothing_jumps_or_flickers_in_a_battle(string mode, int seconds, params string[] options)
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        AutoBattleExhibit battle = mode == "world" ? new BattleExhibit() : new DefenceExhibit();
        battle.Open(Loop, settings);
        var reader = new MotionReader(Loop);
        for (int i = 0; i < seconds * 60; i++)
        {
            Loop.Advance(1 / 60f);
            Draw();
            reader.Look();
        }
        Assert.That(reader.Faults, Is.Empty);
    }
}
