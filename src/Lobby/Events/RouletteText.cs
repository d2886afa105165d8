namespace Fablemarch.Lobby;

/// <summary>Shows a number with rolling digits that stop one after another, beginning with the ones.</summary>
public sealed class RouletteText : Component
{
    /// <summary>
    /// Speed of a digit while it rolls (RollSpeed) and while it stops (StopSpeed), in units per physics step, and the
    /// distance between two digits (DigitDistance).
    /// </summary>
    const float RollSpeed = 5, StopSpeed = 3.5f, DigitDistance = 25;

    /// <summary>
    /// Seconds until the ones digit begins to stop (FirstStop), and additional seconds for each further digit
    /// (NextStop).
    /// </summary>
    const float FirstStop = 0.4f, NextStop = 0.1f;

    readonly List<DigitReel> reels = [];

    /// <summary>Objects of the digits, beginning with the ones. Each has two labels, one below the other.</summary>
    public List<SceneObject> Rect { get; set; } = [];

    /// <summary>Starts the reels, which stop at this number.</summary>
    /// <param name="num">Must not have more digits than <see cref="Rect"/> has entries.</param>
    public void SetText(int num)
    {
        reels.Clear();
        for (int i = 0, rest = num; i < Rect.Count; i++, rest /= 10)
        {
            Rect[i].Active = i == 0 || rest > 0;
            if (Rect[i].Active) reels.Add(new(Rect[i], rest % 10, FirstStop + NextStop * i));
        }
    }

    protected override void OnStep()
    {
        foreach (var reel in reels) reel.Step();
    }

    sealed class DigitReel(SceneObject holder, int digit, float stopAfter)
    {
        int upper;
        float moved, time;
        bool isStopping;

        public bool Ended { get; private set; }

        int Lower => (upper + 9) % 10;

        public void Step()
        {
            if (Ended) return;
            time += Clock.StepLength;
            moved += isStopping ? StopSpeed : RollSpeed;
            if (moved > DigitDistance)
            {
                moved = 0;
                upper = (upper + 1) % 10;
                if (!isStopping && time >= stopAfter) (isStopping, upper) = (true, (digit + 8) % 10);
                else if (isStopping && Lower == digit) Ended = true;
            }
            for (int i = 0; i < 2; i++)
            {
                var label = holder.Children[i].Get<Label>()!;
                label.Show(i == 0 ? upper : Lower);
                label.Rect.Offset = new(0, (i == 0 ? DigitDistance : 0) - moved);
            }
        }
    }
}
