namespace Fablemarch.Lobby;

/// <summary>Speech bubble of the ship's captain. After a pause, it shows another random tip.</summary>
public sealed class JoeSpeechBubble : Component
{
    const float BubbleSeconds = 3.5f; // Seconds for which a speech bubble is shown.
    const float SilentSeconds = 4; // Seconds between two speech bubbles.
    const float ArrivalSeconds = 0.3f; // Seconds in which the captain enters before he speaks.
    const float FadeSeconds = 0.12f; // Seconds in which a speech bubble appears or disappears.
    const int TipCount = 7; // Number of texts from which the next speech bubble is drawn.

    Coroutine? talk;

    public required Label JoeSpeechText { get; set; }

    Group Bubble => Object.GetOrAdd<Group>();

    public void Say(string key)
    {
        talk?.Stop();
        talk = Start(Talk(key, 0));
    }

    protected override void OnShow()
    {
        Bubble.Alpha = 0;
        talk?.Stop();
        talk = Start(Talk("JOE_TREASURE_SHIP_WELCOME_MSG", ArrivalSeconds));
    }

    /// <param name="pause">Seconds before the first bubble.</param>
    IEnumerator<Wait> Talk(string key, float pause)
    {
        yield return Wait.RealSeconds(pause);
        var bubble = Bubble;
        while (true)
        {
            JoeSpeechText.Key = key;
            float before = bubble.Alpha; // Above 0 if the captain is interrupted.
            yield return Wait.Over(FadeSeconds, share => bubble.Alpha = MathF.Max(before, share), isReal: true);
            yield return Wait.RealSeconds(BubbleSeconds);
            yield return Wait.Over(FadeSeconds, share => bubble.Alpha = 1 - share, isReal: true);
            yield return Wait.RealSeconds(SilentSeconds);
            key = $"JOE_TREASURE_SHIP_TIP_{Loop.VisualDice.Below(TipCount)}";
        }
    }
}
