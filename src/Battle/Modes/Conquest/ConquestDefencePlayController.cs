namespace Fablemarch.Battle;

/// <summary>
/// Controls a battle on the conquest map that follows the rules of a defence. It has no story scenes, and its rounds
/// aren't reported to the server.
/// </summary>
public sealed class ConquestDefencePlayController : DefencePlayController
{
    const int WavesToWin = 13; // Number of waves after which the heroes have won the battle.

    /// <summary>The round in which the player wins, after its first wave.</summary>
    public static int LastRound { get; } = DefenceManager.calculationRound(WavesToWin);

    protected override bool HasStories => false;

    protected override int Waves => WavesToWin;

    protected override float Radius => 14;

    protected override void Report(bool isWin) => ShowWhenDue(ConquestMode.Tell(isWin));

    protected override IEnumerator<Wait> TellRound()
    {
        yield break;
    }

    protected override IEnumerator<Wait> defenceWin() => End(WonCode);

    protected override IEnumerator<Wait> defenceDefeat() => End(LostCode);

    IEnumerator<Wait> End(int how)
    {
        yield return Wait.Frame;
        Command.send(Object, Command.Type.commandDefenceRound, [Manager.round]);
        Command.send(Object, Command.Type.commandPlayHeroScene, [how]);
    }
}
