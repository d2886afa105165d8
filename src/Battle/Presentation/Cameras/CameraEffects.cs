namespace Fablemarch.Battle;

/// <summary>Effects on the whole screen during a battle: shaking, motion blur, rain and darkness.</summary>
public sealed class CameraEffects : CameraFeature
{
    double jarred = double.MinValue;
    float jarForce, jarSeconds;

    /// <summary>Shakes the camera for a moment, as when a super monster strikes.</summary>
    public void shakeCameraForSuperMonster() => Jar(2, 0.45f);

    /// <summary>
    /// Shakes the camera up and down for a quarter of a second. Returns false, and does nothing, if it was shaken
    /// shortly before.
    /// </summary>
    /// <param name="force">From 0 to 1.</param>
    /// <returns>
    /// False if the picture was shaken shortly before: with many attackers, it would shake all the time. True also if
    /// the player has turned shaking off.
    /// </returns>
    public bool Shake(float force)
    {
        const float ShakeInterval = 0.45f; // Least seconds between two hits that shake the picture.
        if (Clock.Now < jarred + ShakeInterval) return false;
        Jar(force, 0.26f);
        return true;
    }

    /// <summary>Shakes the camera for a second, as when a super monster falls.</summary>
    public void Quake() => Jar(2, 1);

    void Jar(float force, float seconds)
    {
        jarred = Clock.Now;
        jarSeconds = seconds;
        jarForce = SettingManager.Instance.GetBattleSettings(SettingPanel.SETTING_TYPE.SKILL_CAMERA_EFFECT) ? force : 0;
    }

    /// <summary>Colours the edges of the screen after the death of a hero.</summary>
    public void ShowDeathTint(Unit.RACE race, bool isShown)
    {
        if (isShown) Rig.mainCamera.Object.Get<CameraEffectManager>()?.playEffect(race);
    }

    public void SetCameraEnvironmentEffect(bool isOn)
    {
        SetRainEnviromentEffect(Rig.mainCamera.Object.Get<RainFilter>(), isOn);
        SetRainEnviromentEffect(Rig.skillCamera.Object.Get<RainFilter>(), isOn);
    }

    public static void SetRainEnviromentEffect(RainFilter? rain, bool isOn)
    {
        if (rain == null) return;
        if (isOn)
        {
            rain.Speed = 0.275f;
            rain.Fade = 0.55f;
            rain.Intensity = 0.41f;
            rain.Lean = -0.13f;
            rain.DropSize = 1.5f;
            rain.Storm = true;
        }
        rain.Enabled = isOn;
    }

    /// <summary>Whether the battle isn't drawn because of the power-saving mode.</summary>
    internal bool IsDark { get; private set; }

    /// <summary>Stops drawing the battle in power-saving mode, or starts drawing it again.</summary>
    public void onSavingMode(bool on)
    {
        if (Rig.mainCamera == null || Rig.uiCamera == null) return;
        Rig.mainCamera.Layers = on
            ? Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.light_set))
            : Rig.defaultMainCameraCullingMask;
        if (Rig.mainCamera.Object.Find("Night") is { } night) night.Active = on;
        IsDark = on;
        Rig.Film.SelectInterfaceLayers();
        Start(setSavingModeCameraActive(on));
    }

    public IEnumerator<Wait> setSavingModeCameraActive(bool on)
    {
        yield return Wait.Frame;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = !on;
    }

    public void ShowMotion(bool isOn)
    {
        if (Rig.mainCamera.Object.Get<SpeedLines>() is { } lines) lines.Enabled = isOn;
    }

    protected override void OnLate()
    {
        const float LargestShake = 0.016f; // Largest movement of the picture, as a share of half its height.
        // A larger shake is slower. Otherwise the picture would jump from frame to frame.
        float shakesPerSecond = 17 / MathF.Max(1, jarForce);
        if (jarSeconds == 0) return;
        float since = (float)Math.Min(Clock.Now - jarred, jarSeconds), left = 1 - since / jarSeconds;
        float beat = since * shakesPerSecond * MathF.Tau;
        float force = LargestShake * jarForce * left * left;
        Rig.mainCamera.Jar = new Vector2(0.35f * MathF.Sin(beat * 0.7f), MathF.Sin(beat)) * force;
    }
}
