namespace Fablemarch.Battle;

/// <summary>Factory for the conquest places that are fought like a defence.</summary>
public sealed class ConquestDefenceFactoryManager : DefenceFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestDefenceSettingManager();
}
