namespace Fablemarch.Battle;

/// <summary>Factory for battles on the conquest map that follow the rules of a defence.</summary>
public sealed class ConquestDefenceFactoryManager : DefenceFactoryManager
{
    protected override ISettingManager CreateStageSetup() => new ConquestDefenceSettingManager();
}
