namespace Fablemarch.Battle;

public sealed class SummonFactoryManager : SummonFactory<SummonSettingManager>;
