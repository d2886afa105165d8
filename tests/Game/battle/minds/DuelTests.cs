/*
 * Lets two units fight on their own for twenty seconds and writes their state to the test output
 * once a second, next to the lines of the game's log. The output is meant to be read when a mind
 * behaves oddly.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Units that are left to their own wits.</summary>
public sealed class DuelTests : BattleBed
{
    [Test]
    public void Two_units_meet_and_one_falls()
    {
        // Attached before the units are placed, so that lines from their creation are caught too.
        // The trace is cut at 300 characters, and Math.Min keeps the range valid for a shorter
        // one.
        Loop.Log.Written += line => TestContext.Out.WriteLine($"{line.Kind} {line.Text} {line.Owner} {line.Trace[..Math.Min(300, line.Trace.Length)]}");
        var joan = Place(3, isBlue: true, x: 6, z: 7);
        var foe = Place(1, isBlue: false, x: 18, z: 7);
        Fight();
        for (int i = 0; i < 20; i++)
        {
            Seconds(1);
            // A unit that has been destroyed compares equal to null and is passed over.
            foreach (var u in new[] { joan, foe })
                if (u != null) TestContext.Out.Write($"{u.Name} hp {u.Get<StageUnitStatus>()!.curHp}/{u.Get<StageUnitStatus>()!.GetBaseHP()} x {u.Transform.Position.X:0.0} {u.Get<StageAnimationHandler>()!.GetNowState()} bp {u.Get<StageAnimationHandler>()!.battlePoint3}/{u.Get<StageAnimationHandler>()!.maxBattlePoint3} d {u.Get<StageAnimationHandler>()!.GetDistance((u == joan ? foe : joan).Get<StageAnimationHandler>()!):0.0} tgt {u.Get<StageAIHandler>()!.target} routine {u.Get<StageAIHandler>()!.extensionAI.isAIRoutine} fx {u.Get<ActorFxEvent>()!._fxEffects.Count}  |  ");
            TestContext.Out.WriteLine();
        }
    }
}
