namespace Fablemarch.Lobby;

// Animations, speech and effects.
public sealed partial class Hero3DViewer
{
    const string RestClip = "show", RaisedEffect = "ui_hero_evol_00", WonEffect = "ui_hero_evol_02",
        LostEffect = "ui_hero_evol_03";
    // Seconds in which the hero's figure changes smoothly from one animation to another.
    const float FadeSeconds = 0.25f;
    const float ReadingSeconds = 3.5f; // Least seconds for which a text of the hero is shown.
    const float GetUpSeconds = 1.85f; // Seconds until the hero speaks after a failed overclock.

    Coroutine? acting;
    SceneObject? effect;
    double silentAt;

    /// <summary>Speech bubble beside the hero.</summary>
    public SceneObject? Speech { get; set; }

    public Button? SpeechButton { get; set; }

    SoundChannel Voice => Object.GetOrAdd<SoundChannel>();

    bool Speaks => Clock.RealNow < silentAt;

    public void PlayCheer()
    {
        SoundManager.PlayAudioClip(Voice, SoundManager.instance.GetCheerSoundForUI(LastUpdateHeroData!), isStop: true);
        Act("cheer");
    }

    public void PlayFail() => Act("fail");

    /// <summary>Plays one of the hero's three lines at random. Does nothing while he is still speaking.</summary>
    public void PlaySpeechSound()
    {
        if (Speaks || LastUpdateHeroData is not { } hero) return;
        int line = 1 + Loop.VisualDice.Below(3);
        string? clip = SoundManager.instance.GetHeroSound(hero, line);
        SoundManager.PlayAudioClip(Voice, clip, isStop: true);
        Say(hero.UNIT_SCRIPT.GetHeroSpeech(line), clip == null ? 0 : Loop.Sounds.LengthOf(clip));
    }

    /// <summary>
    /// Plays an effect and the hero's cheer after an upgrade. If the player selects another hero meanwhile, or upgrades
    /// this one again, it stops without calling <c>end</c>.
    /// </summary>
    public IEnumerator<Wait> ShowUpgradeSucceed(Action? end)
    {
        var hero = LastUpdateHeroData!;
        HeroPRT.UpgradeEnded(hero, isSuccess: true);
        UpdateHeroGrade(hero.Rank, hero.Tech);
        SoundManager.instance.PlayUISound(SoundManager.UISound.upgrade_succeed);
        Surround(RaisedEffect);
        var shown = effect;
        yield return Wait.Seconds(1);
        if (LastUpdateHeroData != hero || effect != shown) yield break;
        PlayCheer();
        yield return Wait.Seconds(1);
        if (LastUpdateHeroData != hero || effect != shown) yield break;
        CloseEffect();
        end?.Invoke();
    }

    /// <summary>
    /// Plays the animation for the result of an overclock (an upgrade that can fail): a cheer in golden light, or the
    /// hero kneels down and gets up again.
    /// </summary>
    public IEnumerator<Wait> ShowOverclock(bool hasRisen)
    {
        IgnoreClicks.ON(3);
        SoundManager.instance.PlayUISound(
            hasRisen ? SoundManager.UISound.overclock_succeed : SoundManager.UISound.overclock_failed);
        Surround(hasRisen ? WonEffect : LostEffect);
        if (hasRisen) PlayCheer();
        else PlayFail();
        yield return Wait.Seconds(GetUpSeconds);
        if (!hasRisen) Say(LastUpdateHeroData!.UNIT_SCRIPT.GetHeroSpeech(1), 0);
        yield return Wait.Seconds(3 - GetUpSeconds);
        var hero = LastUpdateHeroData!;
        HeroPRT.UpgradeEnded(hero, isSuccess: true);
        UpdateHeroGrade(hero.Rank, hero.Tech);
    }

    public void CloseEffect()
    {
        if (effect != null) effect.Destroy();
        effect = null;
    }

    protected override void OnFrame()
    {
        if (Speech != null) Speech.Active = Speaks;
        if (SpeechButton != null) SpeechButton.Object.Active = !Speaks;
    }

    /// <summary>Shows an effect around the hero, within his portrait.</summary>
    void Surround(string name)
    {
        CloseEffect();
        if (HeroPlace.Model != null) effect = PortraitEffect.Show(HeroPlace.Model, name);
    }

    /// <summary>Plays an animation once, then returns to the resting pose.</summary>
    void Act(string clip)
    {
        acting?.Stop();
        acting = Start(Play());

        IEnumerator<Wait> Play()
        {
            if (HeroPlace.Model == null) yield break;
            var player = HeroPlace.Model.Object.Get<ClipPlayer>()!;
            if (player.CrossFade(clip, FadeSeconds) is not { } state) yield break;
            state.Wrap = Wrap.Once;
            state.Time = 0;
            yield return Wait.Seconds(state.Length - FadeSeconds);
            if (player != null) player.CrossFade(RestClip, FadeSeconds);
        }
    }

    /// <summary>Shows a text in the hero's speech bubble.</summary>
    /// <param name="seconds">Seconds for which the text is shown at least. It always stays long enough to be
    /// read.</param>
    internal void Say(string words, float seconds = 0)
    {
        silentAt = Clock.RealNow + MathF.Max(seconds, ReadingSeconds);
        if (Speech != null) Speech.Part<Label>("Words").Text = words;
    }
}
