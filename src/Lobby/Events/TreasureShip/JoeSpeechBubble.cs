namespace Fablemarch.Lobby;

/// <summary>Speech bubble of the ship's captain. After a pause, it shows another random tip.</summary>
public sealed class JoeSpeechBubble : Component
{
    const float BubbleSeconds = 3.5f; // Seconds for which a speech bubble is shown.
    const float SilentSeconds = 4; // Seconds between two speech bubbles.
    const int TipCount = 7; // Number of texts from which the next speech bubble is drawn.

    Coroutine? talk;

    public required Label JoeSpeechText { get; set; }

    public void Say(string key)
    {
        talk?.Stop();
        talk = Start(Talk(key));
    }

    protected override void OnShow() => Say("JOE_TREASURE_SHIP_WELCOME_MSG");

    IEnumerator<Wait> Talk(string key)
    {
        var bubble = Object.GetOrAdd<Group>();
        while (true)
        {
            (JoeSpeechText.Key, bubble.Alpha) = (key, 1);
            yield return Wait.RealSeconds(BubbleSeconds);
            bubble.Alpha = 0;
            yield return Wait.RealSeconds(SilentSeconds);
            key = $"JOE_TREASURE_SHIP_TIP_{Loop.VisualDice.Below(TipCount)}";
        }
    }
}
