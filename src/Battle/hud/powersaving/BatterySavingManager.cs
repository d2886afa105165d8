namespace Fablemarch.Battle;

/// <summary>Lets battles repeat on a dark and silent screen, and keeps what they brought. It lies over the player's settings and never changes one.</summary>
public sealed class BatterySavingManager : Singleton<BatterySavingManager>
{
    readonly List<ResultUIData> results = [];
    BatterySavingMode? overlay;
    bool isDarkened;

    public bool isSavingMode { get; private set; }

    /// <summary>In the lobby everything is the player's own.</summary>
    public bool IsDark => isSavingMode && GameMaster.Instance.LoadedScene is not (GameMaster.SceneType.NONE or GameMaster.SceneType.UIFLOW);

    public void SetMode(bool isOn)
    {
        if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW) return;
        isSavingMode = isOn;
        Apply();
        if (BattleContext.IsOpen) ShowBattle();
    }

    /// <summary>Once more as it is, after a load: the new battle has its own camera and knows nothing of it.</summary>
    public void SetMode()
    {
        Apply();
        if (IsDark) ShowBattle();
    }

    /// <summary>Before the old scene goes. Between two battles the dark stays.</summary>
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
        if (overlay != null) overlay.init(results);
    }

    [FixedName] public List<ResultUIData> GetResultData() => results;

    void Apply()
    {
        if (IsDark && overlay == null) overlay = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy(Object).Get<BatterySavingMode>()!;
        if (overlay != null)
        {
            overlay.init(results);
            overlay.SetActive(IsDark);
        }
        var settings = SettingManager.Instance;
        settings.setFps();
        SoundManager.instance.SetBGMVolume(settings.MusicVolume);
        SoundManager.instance.SetEffectVolume(settings.EffectVolume);
    }

    void ShowBattle()
    {
        if (isDarkened == IsDark) return;
        isDarkened = IsDark;
        BattleContext.Camera.onSavingMode(isDarkened);
        BattleDisplayOptions.ApplyAll();
    }
}
