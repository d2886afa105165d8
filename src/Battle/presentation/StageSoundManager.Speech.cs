/*
 * Lets heroes speak during a battle, with a bubble over the speaker. OnFrame counts a pause,
 * gathers the heroes and rolls the dice; getSpeechHero then picks one, and playHeroSound waits
 * until the battle allows it, starts the sound and hands the bubble to playSpeechImage. While
 * isSpeech is set, OnFrame neither counts nor chooses. SetHeros must run before getSpeechHero,
 * which cuts down the list it fills.
 */
namespace Fablemarch.Game;

// Who speaks, and when. The same hero never speaks twice in a row while others could.
public sealed partial class StageSoundManager
{
    const float Pause = 2, FadeSpeed = 0.5f;
    const int ChancePerHero = 8;

    /// <summary>
    /// speechUnits holds who has had a turn in this round; heros is a work list, refilled before
    /// each roll.
    /// </summary>
    readonly List<SceneObject> speechUnits = new(8), heros = new(8);
    readonly Steps<SceneObject?> speaking;
    readonly Steps<(SceneObject, SceneObject, float)> bubbling;
    SceneObject? beforeSpeechUnit, hero, bubble;
    float speechTime;
    bool isSpeech;

    public StageSoundManager() => (speaking, bubbling) = (new(playHeroSound), new(playSpeechImage, atOnce: 2));

    /// <summary>Shows or hides the speech bubble, unless one of these heroes speaks.</summary>
    [Named] public void turnSpeechImage(List<SceneObject> heroes, bool on)
    {
        if (bubble == null || hero != null && heroes.Contains(hero)) return;
        var visuals = new List<Visual>();
        bubble.CollectBelow(visuals, hiddenToo: true);
        foreach (var visual in visuals) visual.Enabled = on;
    }

    protected override void OnFrame()
    {
        if (isSpeech || Battle.Controller.OrNull() is not { isStart: true, isOver: false }) return;
        speechTime += Clock.Delta;
        if (speechTime <= Pause) return;
        SetHeros();
        // Five heroes give 40 chances in 100, none gives 0. The count is taken before
        // getSpeechHero strikes off those who have spoken, so the chance doesn't shrink during a
        // round.
        if (Loop.Dice.Below(100) < ChancePerHero * heros.Count) Start(speaking.With(getSpeechHero()));
        else speechTime = 0;
    }

    void SetHeros()
    {
        heros.Clear();
        Object.Get<StageResourceManager>()!.unitController.GetBlueTeam(false, heros);
        heros.RemoveAll(static unit => unit.Get<StageUnitStatus>()!.isEnd());
    }

    /// <summary>Nobody when all have spoken: then a new round begins.</summary>
    SceneObject? getSpeechHero()
    {
        foreach (var spoken in speechUnits) heros.Remove(spoken);
        if (heros.Count == 0)
        {
            speechUnits.Clear();
            return null;
        }
        // Within a round the loop above has already struck off the last speaker; this matters for
        // the first pick after speechUnits was cleared. A lone hero stays, or nobody would be left
        // to pick.
        if (heros.Count > 1 && beforeSpeechUnit != null) heros.Remove(beforeSpeechUnit);
        return Loop.Dice.Pick(heros);
    }

    static bool checkHeroSound() => Battle.Controller.OrNull() is { isPlay: true, isEvent: false };

    IEnumerable<Wait> playHeroSound(Given<SceneObject?> given)
    {
        var speaker = given.Value;
        // speechTime stays above Pause here, so OnFrame can roll for the new round without another
        // pause.
        if (speaker == null) yield break;
        isSpeech = true;
        try
        {
            while (!checkHeroSound())
            {
                if (Battle.Controller.OrNull() is not { isOver: false }) yield break; // Nobody will ask for silence any more.
                yield return Wait.Frame;
            }
            // Noted before the check below, so a hero who dies during the wait uses up the turn.
            speechUnits.Add(speaker);
            beforeSpeechUnit = speaker;
            if (speaker == null || !speaker.ActiveInScene || speaker.Get<StageUnitStatus>() is not { } status || status.isDie()) yield break;

            // One number from 1 to 3 picks both sound and text, which keeps them together.
            int index = 1 + Loop.Dice.Below(3);
            float length = StartHeroSound(status.GetHeroData(), index);
            if (length > 0)
            {
                if (initSpeechImage(status.getUnit().GetHeroSpeech(index)) is { } shown) Start(bubbling.With((speaker, shown, length)));
                for (float left = length; left > 0; left -= Clock.Delta)
                {
                    // Once the battle is over the voice fades: from volume 1 to silence in 2
                    // seconds.
                    if (Battle.Controller.OrNull() is not { isOver: false })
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

    IEnumerable<Wait> playSpeechImage(Given<(SceneObject, SceneObject, float)> given)
    {
        var (speaker, shown, seconds) = given.Value;
        (hero, bubble) = (speaker, shown);
        shown.Get<BubbleTalkHandler>()!.PlaceOver(speaker);
        try
        {
            while (seconds > 0 && speaker is { Destroyed: false, ActiveInScene: true } && !speaker.Get<StageUnitStatus>()!.isEnd())
            {
                yield return Wait.FrameEnd;
                seconds -= Clock.Delta;
            }
        }
        finally
        {
            ObjectPool.Instance.doDestroy(shown);
            // A later bubble may have taken over these fields; its entry must stay for
            // turnSpeechImage.
            if (ReferenceEquals(bubble, shown)) (hero, bubble) = (null, null);
        }
    }
}
