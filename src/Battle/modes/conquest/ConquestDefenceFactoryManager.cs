namespace Fablemarch.Game;

/// <summary>The bridge on the way.</summary>
public sealed class ConquestDefenceFactoryManager : DefenceFactory<ConquestDefenceSettingManager>;
