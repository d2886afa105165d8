namespace Fablemarch.Battle;

/// <summary>The bridge on the way.</summary>
public sealed class ConquestDefenceFactoryManager : DefenceFactory<ConquestDefenceSettingManager>;
