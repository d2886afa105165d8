namespace Fablemarch.Battle;

/// <summary>What this project asks of the lobby project and tells it. That project implements it once, and <see cref="BattleStartup"/> sets it.</summary>
public interface ILobby
{
    static ILobby Current { get; internal set; } = null!;

    /// <summary>Goes back by one screen. False if the hub is shown and has nothing to close.</summary>
    bool HandleBack();

    /// <param name="initData">Parameter for the view; null for none.</param>
    void OpenView(View view, string? initData);

    /// <summary>The parameter that opens a lobby view at a page or a table row.</summary>
    string GetViewParameter(View view, string page, int row);

    /// <summary>The parameter that opens the hero view at a hero of a lineup.</summary>
    string GetHeroViewParameter(int heroId, LineupManager.KIND lineup);

    /// <summary>The parameter that opens the book view at the lineups that have won a battle.</summary>
    string GetBookViewParameter(LineupRankingPage page);

    /// <summary>The player's progress in a stage, as text.</summary>
    /// <param name="subStage">Number of sub-stages completed.</param>
    string GetStageProgress(StageDataScript stage, int subStage);

    /// <summary>Templates of the enemies that the player meets next in a stage.</summary>
    string[] GetStageEnemies(StageDataScript stage);

    /// <summary>Shows the result of a league match. The first match of a new player first waits for the rest of the content.</summary>
    void ShowMatchResult(Action show);

    /// <summary>A locked world map can't be dragged.</summary>
    void LockWorldMap(bool isLocked);

    void ShowChatWindow(bool isShown);

    /// <summary>Sets the panel that shows new chat lines; null for none.</summary>
    void MoveChatToast(SceneObject? panel);

    void OnChallengeStarted(int stageId, int step);

    /// <summary>Called for each hero that starts a battle.</summary>
    void OnHeroFielded(LineupManager.KIND lineup, HeroData hero);

    void OnSceneLoadStarted(GameMaster.SceneType scene);

    /// <summary>Called when the scene is ready and its loading screen is gone.</summary>
    void OnSceneLoaded(GameMaster.SceneType scene);

    /// <summary>Called when the battle that the player asked for does not begin.</summary>
    void OnBattleRefused();

    /// <summary>Called for the result screen of each battle before it is first shown.</summary>
    void OnResultScreenCreated(ResultUIManager result);
}
