namespace Fablemarch.Battle;

/// <summary>
/// Static access to the managers of the current battle. The last battle stays accessible until the lobby opens.
/// </summary>
public static class BattleContext
{
    /// <summary>
    /// Whether a battle scene is loaded. Code that also runs outside of battles must check this before it uses the
    /// other members.
    /// </summary>
    public static bool IsOpen => FactoryManager.Instance is { } parts && parts.ResourceManager != null;

    public static bool IsOver => Controller is { isOver: true };

    /// <inheritdoc cref="BattleEnding.Phase"/>
    internal static EndingPhase Phase => Controller?.Ending.Phase ?? EndingPhase.Fight;

    /// <inheritdoc cref="StagePlayController.IsDecided"/>
    internal static bool IsDecided => Controller is { IsDecided: true };

    public static GameTimeManager Clock => Field.gameTimeManager;

    public static StageUnitController Units => Field.unitController;

    public static BattleTargetManager Targets => Field.targetmanager;

    public static CameraManager Camera => Parts.CameraManager;

    public static StageHeroManager Heroes => Parts.HeroManager;

    /// <summary>
    /// The interface of the battle. Null while the field has none, and when the battle's scene is destroyed.
    /// </summary>
    [NullIfDestroyed] public static BattleManager? Display => Field.battleManager;

    /// <summary>Manager of the battle scene's shared objects: template objects, walls and other managers.</summary>
    public static StageResourceManager Field => Parts.ResourceManager;

    /// <summary>Manager that builds the stage of the battle from its map.</summary>
    public static MapSettingManager MapSettings => Parts.SettingManager;

    /// <summary>
    /// Controller of the battle's course, from the heroes' entrance to the result. Null until the stage is set up, and
    /// when the battle's scene is destroyed.
    /// </summary>
    [NullIfDestroyed] public static StagePlayController? Controller
    {
        get => FactoryManager.Instance?.PlayController;
        internal set => Parts.PlayController = value;
    }

    /// <summary>Drops the references to the last battle when the lobby opens, so that its units can be freed.</summary>
    internal static void Forget()
    {
        FactoryManager.SetFactorMananger(null);
        CommandManager.Instance.ClearTargets();
        StageAIPattern.ResetStatics();
    }

    static FactoryManager Parts =>
        FactoryManager.Instance
        ?? throw new InvalidOperationException("There is no battle: a unit outside one lives in an Arena.");
}
