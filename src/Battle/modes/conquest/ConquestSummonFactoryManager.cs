namespace Fablemarch.Battle;

/// <summary>Against a colossal that waits at a place of a march together.</summary>
public sealed class ConquestSummonFactoryManager : SummonFactory<ConquestSummonSettingManager>;
