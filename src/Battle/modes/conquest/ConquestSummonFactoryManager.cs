namespace Fablemarch.Battle;

/// <summary>Factory for the conquest places where a super monster waits.</summary>
public sealed class ConquestSummonFactoryManager : SummonFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestSummonSettingManager();
}
