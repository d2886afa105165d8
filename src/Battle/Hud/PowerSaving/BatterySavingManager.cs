namespace Fablemarch.Battle;

/// <summary>
/// Controls the power-saving mode: battles repeat on a dark screen without sound. It overrides the player's settings
/// without changing them.
/// </summary>
public sealed class BatterySavingManager : Singleton<BatterySavingManager>
{
    readonly List<ResultUIData> results = [];
    BatterySavingMode? overlay;
    bool isDarkened;

    public bool isSavingMode { get; private set; }

    /// <summary>Whether the screen is dark now. Always false in the lobby.</summary>
    public bool IsDark =>
        isSavingMode
        && GameMaster.Instance.LoadedScene is not (GameMaster.SceneType.NONE or GameMaster.SceneType.UIFLOW);

    public void SetMode(bool isOn)
    {
        if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW) return;
        bool isComing = isOn && !isSavingMode && BattleContext.IsOpen;
        isSavingMode = isOn;
        Apply(isComing);
        if (BattleContext.IsOpen) ShowBattle();
    }

    /// <summary>
    /// Handles the back key: ends the mode if the screen is dark. Returns false if it isn't, or if a message box in
    /// front of the dark screen gets the key.
    /// </summary>
    public bool Wake()
    {
        if (!IsDark || overlay == null || PopupManager.Instance.IsAnyAbove(overlay.Object.Get<Canvas>()!.Order))
            return false;
        SetMode(false);
        return true;
    }

    /// <summary>Applies the mode to a new battle after loading, because the battle has its own camera.</summary>
    public void SetMode()
    {
        Apply();
        if (IsDark) ShowBattle();
    }

    /// <summary>
    /// Prepares the mode for the next scene. Removes the results of an earlier series, unless a defence only changes
    /// its battlefield.
    /// </summary>
    public void ResetMode(bool isBridgeLoad)
    {
        if (!isBridgeLoad && GameMaster.Instance.IsFirstAutoBattle()) results.Clear();
        isDarkened = false;
        Apply();
    }

    public void ResetModeReload() => ResetMode(isBridgeLoad: false);

    public void AddResultData(ResultUIData result)
    {
        results.Add(result);
        ShowResults();
    }

    /// <summary>Updates the dark screen with the state of the series.</summary>
    internal void ShowResults()
    {
        if (overlay != null) overlay.init(results);
    }

    /// <summary>Results of the series so far, without the running battle.</summary>
    internal List<ResultUIData> Results => results;

    [FixedName] public List<ResultUIData> GetResultData() => results;

    /// <summary>Shows or hides the dark screen, and applies the settings that belong to the mode.</summary>
    /// <param name="isComing">Whether the dark screen fades in over the battle.</param>
    void Apply(bool isComing = false)
    {
        if (IsDark && overlay == null)
            overlay = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy(Object).Get<BatterySavingMode>()!;
        if (overlay != null)
        {
            overlay.init(results);
            if (isComing && IsDark) overlay.FadeIn(ShowBattle);
            else overlay.SetActive(IsDark);
        }
        var settings = SettingManager.Instance;
        if (!isComing) settings.setFps();
        SoundManager.instance.SetBGMVolume(settings.MusicVolume);
        SoundManager.instance.SetEffectVolume(settings.EffectVolume);
    }

    /// <summary>
    /// Stops drawing the battle when the dark screen covers it, and draws it again when the mode has ended.
    /// </summary>
    void ShowBattle()
    {
        bool isCovered = IsDark && overlay != null && !overlay.IsComing;
        if (isDarkened == isCovered || !BattleContext.IsOpen) return;
        isDarkened = isCovered;
        SettingManager.Instance.setFps();
        BattleContext.Camera.onSavingMode(isDarkened);
        BattleDisplayOptions.ApplyAll();
    }
}
