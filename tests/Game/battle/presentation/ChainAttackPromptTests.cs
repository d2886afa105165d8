/*
 * Places a hero and a boss, makes a chain attack possible and checks how the display announces it.
 * The first time, one fanfare plays and a lure moves towards the raised button. After the button
 * is turned off and on again, neither may start anew.
 */
namespace Fablemarch.Game.Tests;

public sealed class ChainAttackPromptTests : BattleBed
{
    const int Alexander = 1, OldMotherOven = 1004;

    int Fanfares => Loop.Sounds.Playing.ToArray().Count(one => Path.GetFileNameWithoutExtension(one.File) == "chain_start");

    [Test]
    public void Possible_chain_attack_is_announced_once_by_sound_and_effect()
    {
        var (hero, boss) = (Place(Alexander, true, 8, 7), Place(OldMotherOven, false, 14, 7));
        Loop.View.HasWindow = true;
        var display = Field.battleManager;
        // The hero gets place 0, the same number that TurnChainButton is given below.
        display.SetHero(hero, hero.Get<StageUnitStatus>()!.herodata, 0);
        Seconds(0.1f);
        Field.chainAttackManager.AddChainAttackTarget(isBlue: true, boss.Get<StageUnitStatus>()!);
        display.TurnChainButton(0);
        Seconds(0.3f);
        var lure = display.Object.Part("EndingOffer/Lure");
        Assert.That((Fanfares, lure.Active), Is.EqualTo((1, true)));
        // Measured twice, half a second apart, since only a shrinking distance shows that the lure
        // is on its way.
        float far = Away();
        Seconds(0.5f);
        Assert.That(Away(), Is.LessThan(far));
        display.TurnChainButton(-1); // As if a hero were stunned for a moment.
        Seconds(0.3f);
        display.TurnChainButton(0);
        Seconds(0.3f);
        Assert.That((Fanfares, lure.Active), Is.EqualTo((1, false)), "the announcement isn't repeated");

        // Reads both positions at each call, so it follows the lure and the button as they move.
        float Away() => Vector3.Distance(lure.Transform.Position, display.RaisedChainButton!.Transform.Position);
    }
}
