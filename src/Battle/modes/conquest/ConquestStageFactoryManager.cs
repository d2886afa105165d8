namespace Fablemarch.Battle;

/// <summary>Paths, the gate and the hidden place are fought like a page of the world.</summary>
public sealed class ConquestStageFactoryManager : WorldFactory<ConquestStageSettingManager>;
