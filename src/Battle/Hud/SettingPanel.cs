namespace Fablemarch.Battle;

/// <summary>Display and sound settings of a battle, with buttons to pause and to leave it.</summary>
public sealed class SettingPanel : BattleDisplayOption
{
    const int HighQuality = 2, FairQuality = 1, LowQuality = 0;

    readonly Toggle?[] toggles = new Toggle?[SettingManager.SettingData.SETTING_COUNT];
    readonly Slider[] sliders = new Slider[2];

    BattleMenu Menu => Object.GetAbove<BattleMenu>()!;

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    public void Open()
    {
        Object.Get<Popup>()!.FinishLeaving();
        Object.Active = true;
    }

    /// <summary>Closes the panel. A paused battle stays paused.</summary>
    public new void Close() => Object.Get<Popup>()!.Leave();

    /// <summary>Shows the saved settings and applies them to the new battle.</summary>
    public void LoadSetting()
    {
        for (int i = 0; i < toggles.Length; i++)
            if (toggles[i] is { Destroyed: false } toggle)
                toggle.On = i == (int)SETTING_TYPE.CHAIN_EFFECT ? Settings.chainSkill == 1 : Settings.battleSettings[i];
        if (sliders[0] != null)
            (sliders[0].Value, sliders[1].Value) = (Settings.soundBGMVolume, Settings.soundEffectVolume);
        BattleDisplayOptions.ApplyAll();
    }

    public void SetEffect(int index)
    {
        if (toggles[index] is not { Destroyed: false } toggle) return;
        Settings.battleSettings[index] = toggle.On;
        if (index == (int)SETTING_TYPE.CHAIN_EFFECT) Settings.chainSkill = toggle.On ? 1 : 0;
        BattleDisplayOptions.Apply((SETTING_TYPE)index);
        Settings.graphic = Level();
        SettingManager.Instance.SaveSoon();
    }

    /// <summary>Sets a volume to the value of its slider.</summary>
    /// <param name="index">0 for music, 1 for effects.</param>
    public void SetVolume(int index)
    {
        float volume = sliders[index].Value;
        if (index == 0) SoundManager.instance.SetBGMVolume(Settings.soundBGMVolume = volume);
        else SoundManager.instance.SetEffectVolume(Settings.soundEffectVolume = volume);
        SettingManager.Instance.SaveSoon();
    }

    public void Stop()
    {
        if (Menu.IsLockPauseButton) return;
        bool goesOn = Clock.Scale == 0;
        ShowPause(willPause: !goesOn);
        Menu.ClickPauseButton();
        if (goesOn) Close(); // A player who continues the battle wants to see it.
    }

    public void AskToLeave() => Menu.ClickQuestionExitButton();

    protected override void OnCreate()
    {
        Object.Get<Popup>()!.CloseAction = Close;
        var sheet = Object.Part("SettingPanel");
        for (int i = 0; i < toggles.Length; i++)
        {
            int index = i;
            toggles[i] = sheet.Get<Toggle>($"toggles/Toggle{i}/Switch");
            toggles[i].OrNull()?.Changed = _ => SetEffect(index);
        }
        sliders[0] = sheet.Part<Slider>("sliders/Music/Slider");
        sliders[1] = sheet.Part<Slider>("sliders/Sounds/Slider");
        (sliders[0].Changed, sliders[1].Changed) = (_ => SetVolume(0), _ => SetVolume(1));
    }

    protected override void OnShow()
    {
        LoadSetting();
        ShowPause(willPause: Clock.Scale == 0 || Menu.OrNull()?.IsLockPauseButton == true);
        Object.Part<Button>("SettingPanel/EndButton").Usable = !ITutorial.Current.IsPlaying
            && !ITutorial.Current.IsPaused;
    }

    protected override void OnHide()
    {
        Settings.graphic = Level();
        SettingManager.Instance.SaveSetting();
    }

    /// <summary>Returns the graphics quality level that corresponds to the individual switches.</summary>
    static int Level()
    {
        int points = 0;
        for (int i = 0; i < Settings.qualityPoint.Length; i++)
            if (Settings.battleSettings[i]) points += Settings.qualityPoint[i];
        return points switch { > 24 => HighQuality, > 14 => FairQuality, _ => LowQuality };
    }

    /// <summary>
    /// Sets text and icon of the pause button: continue if the battle will be paused, otherwise pause.
    /// </summary>
    void ShowPause(bool willPause)
    {
        var line = Object.Part("SettingPanel/StopButton/Line");
        line.Part<Label>("Label").Text = Lang.MSG(willPause ? "ResumeBattle" : "Stop");
        line.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(willPause ? "nav/play" : "nav/pause");
    }
}
