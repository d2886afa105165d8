namespace Fablemarch.Battle;

/// <summary>
/// Draws the player's attention to a possible chain attack: plays a sound, marks the possible targets, and lets an icon
/// fly to the button.
/// </summary>
public sealed class ChainAttackPrompt : Component
{
    /// <summary>
    /// Seconds for which the chain attack button must have been hidden before the prompt is shown again.
    /// </summary>
    const float HiddenSeconds = 6;

    readonly List<(SceneObject Victim, SceneObject Ring)> rings = [];
    double offered = double.NegativeInfinity;
    bool isUp, isAwaited;

    public AttentionMarker AttentionMarker { get; set; } = null!;

    /// <summary>Darkens everything except the button while the fight waits for the player to press it.</summary>
    public TweenPlayer Shade { get; set; } = null!;

    protected override void OnLate()
    {
        var button = BattleContext.IsOpen ? BattleContext.Display!.RaisedChainButton.OrNull() : null;
        if (button != null && !isUp && Clock.RealNow > offered + HiddenSeconds) AttractAttention(button);
        isUp = button != null;
        if (isUp) offered = Clock.RealNow;
        bool isWaiting = isUp && BattleContext.Field.chainAttackManager.IsOfferedByStory;
        if (isWaiting != isAwaited) ShowWaiting(isWaiting);
        if (isUp || rings.Count > 0) UpdateRings();
    }

    /// <summary>
    /// Darkens the screen while the fight waits. The texts of the story stay in front, because they may explain the
    /// button.
    /// </summary>
    void ShowWaiting(bool isOn)
    {
        const int BeforeShade = 2; // Difference to the usual order of the story's canvas.
        isAwaited = isOn;
        Shade.Play(isOn ? "in" : "out");
        if (BattleContext.Field.stageEvent.OrNull()?.Object.Get<Canvas>() is { } story)
            story.Order += isOn ? BeforeShade : -BeforeShade;
    }

    void AttractAttention(Button button)
    {
        SkillMessage.PlaySound(SoundManager.UISound.chain_start);
        if (Loop.View.HasWindow && Victim(0) is { } victim) AttentionMarker.FlyToButton(victim, button.Transform);
    }

    /// <summary>
    /// Returns one of the possible targets of the chain attack, by its number from 0. Null if there are fewer targets.
    /// </summary>
    static SceneObject? Victim(int place)
    {
        var endings = BattleContext.Field.chainAttackManager;
        if (endings.isPlayingChainAttack) return place == 0 ? BattleContext.Units.boss : null;
        foreach (var lying in endings.blueChainAttackTargetStatus)
            if (lying != null && lying.IsChainAttackTargetOK() && place-- == 0) return lying.Object;
        return null;
    }

    void UpdateRings()
    {
        for (int i = rings.Count - 1; i >= 0; i--)
            if (!isUp || !IsVictim(rings[i].Victim))
            {
                ObjectPool.Instance.doDestroy(rings[i].Ring);
                rings.RemoveAt(i);
            }
        for (int place = 0; isUp && Victim(place) is { } victim; place++)
            if (!IsMarked(victim)
                && StageActorFxEventManager.ShowHit(Resources.Load<SceneObject>("fx_ending_near"), victim) is { } ring)
            {
                rings.Add((victim, ring));
            }
    }

    bool IsMarked(SceneObject victim)
    {
        foreach (var (marked, _) in rings)
            if (marked == victim) return true;
        return false;
    }

    /// <summary>Whether the chain attack could hit a unit.</summary>
    static bool IsVictim(SceneObject unit)
    {
        for (int place = 0; Victim(place) is { } victim; place++)
            if (victim == unit) return true;
        return false;
    }
}
