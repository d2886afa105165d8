namespace Fablemarch.Battle;

/// <summary>Places the monsters of thirteen waves. They are those of the defence from its sixth round on.</summary>
public sealed class ConquestDefenceSettingManager : DefenceSettingManager
{
    const int RoundsBefore = 5;

    public override void AddPlayController(SceneObject parent) => parent.Add<ConquestDefencePlayController>();

    /// <summary>Every tenth round of the defence has a single wave with its boss.</summary>
    protected override int[]? UnitsOf(int wave)
    {
        int round = DefenceManager.calculationRound(wave) + RoundsBefore;
        return DefenceWaveScript.GET_ROUND(round, round % 10 == 0 ? DefenceWaveScript.WaveKind.WAVE1 : (DefenceWaveScript.WaveKind)DefenceRounds.PlaceOf(wave));
    }

    protected override int RankOf(int unit, int wave) => ConquestGameManager.Instance.UnitRank;
}
