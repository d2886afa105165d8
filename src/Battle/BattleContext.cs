namespace Fablemarch.Battle;

/// <summary>The one way to the parts of the battle now played, or played last.</summary>
public static class BattleContext
{
    /// <summary>Its field still stands. Ask this first wherever there may be none.</summary>
    public static bool IsOpen => FactoryManager.Instance is { } parts && parts.ResourceManager != null;

    public static bool IsOver => Controller is { Destroyed: false, isOver: true };

    public static GameTimeManager Clock => Field.gameTimeManager;

    public static StageUnitController Units => Field.unitController;

    public static BattleTargetManager Targets => Field.targetmanager;

    public static CameraManager Camera => Parts.CameraManager;

    public static StageHeroManager Heroes => Parts.HeroManager;

    public static BattleManager Display => Field.battleManager;

    /// <summary>What its scene has besides: templates, walls and the other managers.</summary>
    public static StageResourceManager Field => Parts.ResourceManager;

    /// <summary>Who sets up the stage, and knows its map.</summary>
    public static MapSettingManager MapSettings => Parts.SettingManager;

    /// <summary>Its course; null until everybody is placed.</summary>
    public static StagePlayController? Controller { get => FactoryManager.Instance?.PlayController; internal set => Parts.PlayController = value; }

    /// <summary>Its field is gone, and nobody who stood there is kept for the evening.</summary>
    internal static void Forget()
    {
        FactoryManager.SetFactorMananger(null);
        CommandManager.Instance.Forget();
        StageAIPattern.ResetStatics();
    }

    static FactoryManager Parts => FactoryManager.Instance ?? throw new InvalidOperationException("There is no battle: a unit outside one lives in an Arena.");
}
