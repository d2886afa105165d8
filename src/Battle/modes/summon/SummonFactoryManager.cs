namespace Fablemarch.Game;

public sealed class SummonFactoryManager : SummonFactory<SummonSettingManager>;
