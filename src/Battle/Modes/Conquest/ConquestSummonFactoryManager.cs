namespace Fablemarch.Battle;

/// <summary>Factory for battles on the conquest map against a super monster.</summary>
public sealed class ConquestSummonFactoryManager : SummonFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestSummonSettingManager();
}
