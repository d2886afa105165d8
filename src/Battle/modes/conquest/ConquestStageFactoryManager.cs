namespace Fablemarch.Battle;

/// <summary>Factory for the conquest places that are fought like a world stage.</summary>
public sealed class ConquestStageFactoryManager : WorldFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestStageSettingManager();
}
