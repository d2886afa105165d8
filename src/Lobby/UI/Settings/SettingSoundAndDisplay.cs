/*
 * Connects sliders and toggles to the stored settings. OnCreate fills each control with its stored
 * value through SetUpVolume or Switch, which also attach a handler that passes on a change and
 * then calls SaveSoon. Volume and graphics take effect at once, while the frame rate is only
 * stored. Push toggles send a request to the server, and a refusal sets them back.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Settings for volume, graphics, frame rate and push notifications.</summary>
public sealed class SettingSoundAndDisplay : Component
{
    const int FullVolume = 100; // The sliders show the volume in percent.

    static readonly IReadOnlyList<string> pushes = ["advertising", "notice", "mission_complete", "customer"];

    /// <summary>
    /// True while code sets a push toggle back, so that its handler doesn't send another request.
    /// </summary>
    bool isLock;

    public required SceneObject Sounds { get; set; }
    public required SceneObject Drummer { get; set; }
    public required SceneObject Push { get; set; }
    public required SceneObject Quality { get; set; }
    public required SceneObject Frame { get; set; }

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    protected override void OnCreate()
    {
        SetUpVolume("BGM", Settings.soundBGMVolume,
            volume => SoundManager.instance.SetBGMVolume(Settings.soundBGMVolume = volume));
        SetUpVolume("Effect", Settings.soundEffectVolume,
            volume => SoundManager.instance.SetEffectVolume(Settings.soundEffectVolume = volume));
        for (int i = 0; i < Quality.Children.Count; i++)
        {
            int level = i;
            Switch(Quality.Children[i].Get<Toggle>()!, Settings.graphic == i, on =>
            {
                // Ignores the toggle that goes off, so that only the newly chosen level is stored.
                if (!on) return;
                Settings.graphic = level;
                SettingManager.Instance.setGraphic(level);
            });
        }
        Switch(Frame.Part<Toggle>("Switch"), Settings.frame == 1, on => Settings.frame = on ? 1 : 0);
        // Only the platform of a phone can send push notifications.
        (Push.Active, Drummer.Active) = (PlatformService.IsThere, !PlatformService.IsThere);
        foreach (string kind in pushes)
        {
            var toggle = Push.Part<Toggle>($"{kind}/Switch");
            Switch(toggle, SettingManager.Instance.IsPushed(kind), on => Ask(kind, toggle, on));
        }
    }

    /// <summary>
    /// Asks the server to turn one kind of push notification on or off. If the server refuses, the toggle returns to
    /// the stored value.
    /// </summary>
    void Ask(string kind, Toggle toggle, bool on) => PushChange.Request(kind, on, WhileAlive((PushChange reply) =>
    {
        if (reply.IsSucceed()) return;
        isLock = true;
        // Reads the stored value instead of inverting the toggle, which the player may have tapped
        // again before the reply.
        toggle.On = SettingManager.Instance.IsPushed(kind);
        isLock = false;
    }));

    void SetUpVolume(string name, float now, Action<float> changed)
    {
        var (slider, value) = (Sounds.Part<Slider>($"{name}/Slider"), Sounds.Part<Label>($"{name}/Value"));
        // The stored volume is a share of 1: 0.456 appears as 46, and moving the slider to 37
        // stores 0.37. The value is set before the handler is attached, so opening the page
        // doesn't replace 0.456 with the rounded 0.46.
        slider.Value = MathF.Round(now * FullVolume);
        value.Show((int)slider.Value);
        slider.Changed = volume =>
        {
            value.Show((int)volume);
            changed(volume / FullVolume);
            SettingManager.Instance.SaveSoon();
        };
    }

    void Switch(Toggle toggle, bool now, Action<bool> changed)
    {
        // Set before the new handler is attached, so that showing the stored value neither calls
        // changed nor saves.
        toggle.On = now;
        toggle.Changed = on =>
        {
            if (isLock) return;
            changed(on);
            SettingManager.Instance.SaveSoon();
        };
    }
}
