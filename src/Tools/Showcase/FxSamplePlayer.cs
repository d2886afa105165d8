/*
 * Runs one sample in an endless loop: it builds a set, begins the effect, waits for its length
 * plus the pause and destroys the set. Show replaces the running loop, and null only ends it.
 */
namespace Fablemarch.Tools;

/// <summary>Repeats the sample of a timed effect, each time on a new figure or card.</summary>
sealed class FxSamplePlayer : Component
{
    const float StepPause = 0.6f; // Seconds between the end of an effect and the next one.

    SceneObject? set;

    public void Show(FxSample? step)
    {
        StopAll();
        Clear();
        if (step != null) Start(Repeat(step));
    }

    IEnumerator<Wait> Repeat(FxSample step)
    {
        var camera = Loop.View.Main!;
        float view = camera.FieldOfView;
        for (; ; Clear())
        {
            // Effects such as FxZoom change the shared camera, which Clear doesn't touch, so each
            // round first puts back the value read when the loop began.
            camera.FieldOfView = view;
            // Cards belong below this component's own object, while figures get a set without a
            // parent.
            set = new SceneObject("Set", step.OnCard ? Object : null);
            step.Begin(step.OnCard ? Card(set) : Figure(set));
            yield return Wait.Seconds(step.Length + StepPause);
        }
    }

    void Clear()
    {
        if (set != null) set.DestroyNow();
    }

    static SceneObject Figure(SceneObject below)
    {
        // The depth matches the end points in FxSample, and the turn matches the start of its
        // FxRotate entry.
        var figure = new SceneObject("Figure", below);
        (figure.Transform.Position, figure.Transform.Euler) = (new(0, 0, -1), new(0, 180, 0));
        figure.Add<Figure>().Model = below.Loop.Assets.Load<Model>("hare");
        figure.Add<ClipPlayer>().Play("idle");
        return figure;
    }

    static SceneObject Card(SceneObject below)
    {
        var card = new SceneObject("Card", below);
        var image = card.Add<Image>();
        image.Sprite = below.Loop.Assets.Load<Sprite>("panel/popup");
        image.Rect.AnchorTo(Anchor.Center, new(40, 0), new(220, 150));
        return card;
    }
}
