namespace Fablemarch.Battle;

/// <summary>Factory for battles on the conquest map that follow the rules of a world stage.</summary>
public sealed class ConquestStageFactoryManager : WorldFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestStageSettingManager();
}
