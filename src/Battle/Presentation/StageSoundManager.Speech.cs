namespace Fablemarch.Battle;

// Speech of the heroes. While others can speak, no hero speaks twice in a row.
public sealed partial class StageSoundManager
{
    const float SpeechInterval = 2; // Seconds between two moments at which a hero may speak.
    // Share of the full volume by which a speech becomes quieter per second when the battle is over.
    const float FadeSpeed = 0.5f;
    const int ChancePerHero = 8; // Chance in percent that one of the heroes speaks, for each hero.

    readonly List<SceneObject> speechUnits = new(8), heros = new(8);
    readonly PooledCoroutine<SceneObject?> speaking;
    readonly PooledCoroutine<(SceneObject, SceneObject, float)> bubbling;
    SceneObject? beforeSpeechUnit, hero, bubble;
    float speechTime;
    bool isSpeech;

    public StageSoundManager() => (speaking, bubbling) = (new(playHeroSound), new(playSpeechImage, atOnce: 2));

    /// <summary>
    /// Shows or hides the speech bubble of the hero who is speaking. Does nothing if this hero is in the given list.
    /// </summary>
    [FixedName] public void turnSpeechImage(List<SceneObject> heroes, bool on)
    {
        if (bubble == null || hero != null && heroes.Contains(hero)) return;
        var visuals = new List<Visual>();
        bubble.CollectBelow(visuals, hiddenToo: true);
        foreach (var visual in visuals) visual.Enabled = on;
    }

    protected override void OnFrame()
    {
        if (isSpeech || BattleContext.Controller is not { isStart: true, isOver: false }) return;
        speechTime += Clock.Delta;
        if (speechTime <= SpeechInterval) return;
        SetHeros();
        if (Loop.VisualDice.Below(100) < ChancePerHero * heros.Count) Start(speaking.With(getSpeechHero()));
        else speechTime = 0;
    }

    /// <summary>Finds the living heroes who have landed.</summary>
    void SetHeros()
    {
        heros.Clear();
        Object.Get<StageResourceManager>()!.unitController.GetBlueTeam(false, heros);
        // Before a defence, the heroes fall from the sky.
        heros.RemoveAll(static unit =>
            unit.Get<StageUnitStatus>()!.isEnd() || unit.Get<StageAIHandler>()?.IsInitORCome() == true);
    }

    /// <summary>
    /// Chooses the next hero who speaks. Returns null if all heroes have spoken, and then starts a new round.
    /// </summary>
    SceneObject? getSpeechHero()
    {
        foreach (var spoken in speechUnits) heros.Remove(spoken);
        if (heros.Count == 0)
        {
            speechUnits.Clear();
            return null;
        }
        if (heros.Count > 1 && beforeSpeechUnit != null) heros.Remove(beforeSpeechUnit);
        return Loop.VisualDice.Pick(heros);
    }

    static bool checkHeroSound() => BattleContext.Controller is { isPlay: true, isEvent: false };

    IEnumerable<Wait> playHeroSound(CoroutineArguments<SceneObject?> arguments)
    {
        var speaker = arguments.Value;
        if (speaker == null) yield break;
        isSpeech = true;
        try
        {
            while (!checkHeroSound())
            {
                // No hero begins to speak after the battle.
                if (BattleContext.Controller is not { isOver: false }) yield break;
                yield return Wait.Frame;
            }
            speechUnits.Add(speaker);
            beforeSpeechUnit = speaker;
            if (speaker == null || !speaker.ActiveInScene || speaker.Get<StageUnitStatus>() is not { } status
                || status.isDie())
            {
                yield break;
            }

            int index = 1 + Loop.VisualDice.Below(3);
            float length = StartHeroSound(status.GetHeroData(), index);
            if (length > 0)
            {
                if (initSpeechImage(status.getUnit().GetHeroSpeech(index)) is { } shown)
                    Start(bubbling.With((speaker, shown, length)));
                for (float left = length; left > 0; left -= Clock.Delta)
                {
                    if (BattleContext.Controller is not { isOver: false })
                        heroAudioSource.Volume = MathF.Max(0, heroAudioSource.Volume - FadeSpeed * Clock.Delta);
                    yield return Wait.Frame;
                }
            }
            speechTime = 0;
        }
        finally
        {
            isSpeech = false;
        }
    }

    static SceneObject? initSpeechImage(string text)
    {
        if (BubbleTalkHandler.Take(isEventScene: false) is not { } talk) return null;
        talk.SetBubbleText(text, true);
        return talk.Object;
    }

    IEnumerable<Wait> playSpeechImage(CoroutineArguments<(SceneObject, SceneObject, float)> arguments)
    {
        var (speaker, shown, seconds) = arguments.Value;
        (hero, bubble) = (speaker, shown);
        shown.Get<BubbleTalkHandler>()!.PlaceOver(speaker);
        try
        {
            while (seconds > 0 && speaker is { Destroyed: false, ActiveInScene: true }
                && !speaker.Get<StageUnitStatus>()!.isEnd())
            {
                yield return Wait.FrameEnd;
                seconds -= Clock.Delta;
            }
        }
        finally
        {
            ObjectPool.Instance.doDestroy(shown);
            if (ReferenceEquals(bubble, shown)) (hero, bubble) = (null, null);
        }
    }
}
