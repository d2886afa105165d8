namespace Fablemarch.Game;

/// <summary>Somebody famous.</summary>
public sealed class ConquestSummonFactoryManager : SummonFactory<ConquestSummonSettingManager>;
