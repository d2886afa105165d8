namespace Fablemarch.Lobby;

// What he does and says.
public sealed partial class Hero3DViewer
{
    const string Rest = "show", Raised = "ui_hero_evol_00", Won = "ui_hero_evol_02", Lost = "ui_hero_evol_03";
    const float Fading = 0.25f, Reading = 3.5f, GettingUp = 1.85f;

    Coroutine? acting;
    SceneObject? effect;
    double silentAt;

    /// <summary>What he says, in a bubble beside him.</summary>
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

    /// <summary>One of his three lines; while he speaks he does not interrupt himself.</summary>
    public void PlaySpeechSound()
    {
        if (Speaks || LastUpdateHeroData is not { } hero) return;
        int line = 1 + Loop.VisualDice.Below(3);
        string? clip = SoundManager.instance.GetHeroSound(hero, line);
        SoundManager.PlayAudioClip(Voice, clip, isStop: true);
        Say(hero.UNIT_SCRIPT.GetHeroSpeech(line), clip == null ? 0 : Loop.Sounds.LengthOf(clip));
    }

    /// <summary>The light that climbs around him and his cheer. Nobody has to wait for its end: whoever turns to another hero sees that one.</summary>
    public IEnumerator<Wait> ShowUpgradeSucceed(Action? end)
    {
        var hero = LastUpdateHeroData!;
        HeroPRT.UpgradeEnded(hero, isSuccess: true);
        UpdateHeroGrade(hero.Rank, hero.Tech);
        SoundManager.instance.PlayUISound(SoundManager.UISound.upgrade_succeed);
        Surround(Raised);
        yield return Wait.Seconds(1);
        if (LastUpdateHeroData != hero) yield break;
        PlayCheer();
        yield return Wait.Seconds(1);
        if (LastUpdateHeroData != hero) yield break;
        CloseEffect();
        end?.Invoke();
    }

    /// <summary>Gold and a cheer, or he kneels, shakes off the dust and stands up again.</summary>
    public IEnumerator<Wait> ShowOverclock(bool hasRisen)
    {
        IgnoreClicks.ON(3);
        SoundManager.instance.PlayUISound(hasRisen ? SoundManager.UISound.overclock_succeed : SoundManager.UISound.overclock_failed);
        Surround(hasRisen ? Won : Lost);
        if (hasRisen) PlayCheer();
        else PlayFail();
        yield return Wait.Seconds(GettingUp);
        if (!hasRisen) Say(LastUpdateHeroData!.UNIT_SCRIPT.GetHeroSpeech(1), 0);
        yield return Wait.Seconds(3 - GettingUp);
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

    /// <summary>An effect in his own picture, where he stands.</summary>
    void Surround(string name)
    {
        CloseEffect();
        if (HeroPlace.Model != null) effect = PortraitEffect.Show(HeroPlace.Model, name);
    }

    /// <summary>Does it once, then stands at ease again.</summary>
    void Act(string clip)
    {
        acting?.Stop();
        acting = Start(Play());

        IEnumerator<Wait> Play()
        {
            if (HeroPlace.Model == null) yield break;
            var player = HeroPlace.Model.Object.Get<ClipPlayer>()!;
            if (player.CrossFade(clip, Fading) is not { } state) yield break;
            state.Wrap = Wrap.Once;
            state.Time = 0;
            yield return Wait.Seconds(state.Length - Fading);
            if (player != null) player.CrossFade(Rest, Fading);
        }
    }

    /// <param name="seconds">At least; nobody reads faster than he does.</param>
    internal void Say(string words, float seconds = 0)
    {
        silentAt = Clock.RealNow + MathF.Max(seconds, Reading);
        if (Speech != null) Speech.Part<Label>("Words").Text = words;
    }
}
