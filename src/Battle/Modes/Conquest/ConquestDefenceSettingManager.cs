namespace Fablemarch.Battle;

/// <summary>
/// Stage setup for a conquest battle with thirteen waves of monsters, taken from the rounds of the defence from the
/// sixth one on.
/// </summary>
public sealed class ConquestDefenceSettingManager : DefenceSettingManager
{
    // Number of the defence's rounds that are left out. The first wave has the monsters of the next round.
    const int SkippedRounds = 5;

    protected override float Forward => 0;

    public override void AddPlayController(SceneObject parent) => parent.Add<ConquestDefencePlayController>();

    /// <summary>
    /// Returns the unit IDs of a wave's monsters. Every tenth round of the defence has only one wave, with its boss.
    /// </summary>
    protected override int[]? UnitsOf(int wave)
    {
        int round = DefenceManager.calculationRound(wave) + SkippedRounds;
        return DefenceWaveScript.GET_ROUND(round,
            round % 10 == 0
                ? DefenceWaveScript.WaveKind.WAVE1
                : (DefenceWaveScript.WaveKind)DefenceRounds.PlaceOf(wave));
    }

    protected override int RankOf(int unit, int wave) => ConquestGameManager.Instance.UnitRank;
}
