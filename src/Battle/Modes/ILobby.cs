namespace Fablemarch.Battle;

/// <summary>
/// Interface through which this project calls the lobby project. The lobby project implements it, and
/// <see cref="BattleStartup"/> sets the instance.
/// </summary>
public interface ILobby
{
    static ILobby Current { get; internal set; } = null!;

    /// <summary>
    /// Goes back by one screen of the lobby. Returns false if the main screen is shown and nothing can be closed.
    /// </summary>
    bool HandleBack();

    /// <summary>Opens a view of the lobby.</summary>
    /// <param name="initData">Parameter for the view; null for none.</param>
    void OpenView(View view, string? initData);

    /// <summary>Returns the parameter that opens a lobby view at a page or a table row.</summary>
    string GetViewParameter(View view, string page, int row);

    /// <summary>Returns the parameter that opens the hero view at a hero of a lineup.</summary>
    string GetHeroViewParameter(int heroId, LineupManager.KIND lineup);

    /// <summary>Returns the parameter that opens the book view at the lineups that have won a battle.</summary>
    string GetBookViewParameter(LineupRankingPage page);

    /// <summary>Returns a text about the player's progress in a stage.</summary>
    /// <param name="subStage">Number of sub-stages completed.</param>
    string GetStageProgress(StageDataScript stage, int subStage);

    /// <summary>Returns the names of the enemies' template objects for the player's next battle in a stage.</summary>
    string[] GetStageEnemies(StageDataScript stage);

    /// <summary>
    /// Shows the result of a league match. For a new player's first match, waits until the remaining game data is
    /// downloaded.
    /// </summary>
    void ShowMatchResult(Action show);

    /// <summary>Locks the world map, so that it can't be dragged, or unlocks it.</summary>
    void LockWorldMap(bool isLocked);

    /// <summary>Opens the chat, or closes it if it is open.</summary>
    void ToggleChatWindow();

    void CloseChatWindow();

    /// <summary>Sets the panel in which new chat lines appear. Null for none.</summary>
    void MoveChatToast(SceneObject? panel);

    void OnChallengeStarted(int stageId, int step);

    /// <summary>Informs the lobby about each hero that starts a battle.</summary>
    void OnHeroFielded(LineupManager.KIND lineup, HeroData hero);

    void OnSceneLoadStarted(GameMaster.SceneType scene);

    /// <summary>Informs the lobby that a scene is ready and its loading screen has closed.</summary>
    void OnSceneLoaded(GameMaster.SceneType scene);

    /// <summary>Informs the lobby that a requested battle can't start.</summary>
    void OnBattleRefused();

    /// <summary>Informs the lobby about a new result screen, before it is first shown.</summary>
    void OnResultScreenCreated(ResultUIManager result);
}
