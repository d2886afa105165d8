namespace Fablemarch.Battle;

// Taps, the arrow, the highlighted area, and speech bubbles.
public sealed partial class TalkEvent
{
    const float ArrowTop = -650; // Highest position of the arrow that moves up and down, in interface units.
    const float ArrowWay = 30; // Distance by which the arrow moves down before it starts again at the top.
    const float ArrowSpeed = 62.5f; // Speed of the arrow in interface units per second.
    // Position of the arrow along the x axis in languages that are written from right to left.
    const float ArrowXInRtl = -400;
    const float BubbleTime = 2; // Seconds for which a speech bubble is visible.

    static readonly Vector3 FocusPlace = new(41.5f, -335, 0), FocusScale = new(0.082f, 0.16f, 1);
    static readonly Vector2 FocusSize = new(45.1f, 88);

    BubbleTalkHandler? bubble;
    Coroutine? arrow;

    public void ArrowDeactive()
    {
        arrow?.Stop();
        if (ArrowDirectionObject != null) ArrowDirectionObject.Active = false;
    }

    public void OpenAlphaPanel()
    {
        if (AlphaRectGroup == null) return;
        Object.Active = true;
        ShowFocus(true);
        if (AlphaRectPanel != null)
        {
            AlphaRectPanel.Transform.LocalPosition = FocusPlace;
            AlphaRectPanel.GetOrAdd<Rect>().Size = FocusSize;
        }
        if (FocusRectAreaEffect != null)
        {
            FocusRectAreaEffect.Transform.LocalPosition = FocusPlace;
            FocusRectAreaEffect.Transform.LocalScale = FocusScale;
        }
    }

    public void CloseAlphaPanel() => ShowFocus(false);

    [FixedName] public void MakeBubble(string description, SceneObject? unit)
    {
        if (unit == null) return;
        Object.Active = true;
        bubble = BubbleTalkHandler.Take(isEventScene: true);
        if (bubble == null) return;
        bubble.SetBubbleText(description, isAbbreviation: false);
        bubble.Object.SetParent(BattleContext.Field.HeroHPUI, keepPlace: false);
        bubble.PlaceOver(unit);
        Start(Stay());

        IEnumerator<Wait> Stay()
        {
            for (double end = Clock.Now + BubbleTime; Clock.Now <= end && unit != null && bubble != null;)
                yield return Wait.FrameEnd;
            BubbleEnd();
        }
    }

    public void BubbleEnd()
    {
        if (bubble == null) return;
        bubble.ReturnToPool();
        bubble = null;
        Object.GetAbove<EventSceneHandler>()?.PlayNextEvent();
    }

    void ShowFocus(bool on)
    {
        if (AlphaRectGroup != null) AlphaRectGroup.Active = on;
        if (TalkGroup != null) TalkGroup.Active = !on;
    }

    void ShowArrow()
    {
        if (ArrowDirectionObject == null) return;
        ArrowDirectionObject.Active = true;
        arrow?.Stop();
        arrow = Start(Bounce(ArrowDirectionObject.Transform));

        IEnumerator<Wait> Bounce(Transform place)
        {
            float x = ContentManager.IsRTL ? ArrowXInRtl : place.LocalPosition.X;
            for (float way = 1; ; way = (way + Clock.Delta * ArrowSpeed) % ArrowWay)
            {
                place.LocalPosition = new(x, ArrowTop - way, 0);
                yield return Wait.Frame;
            }
        }
    }

    /// <summary>
    /// Starts to handle taps on the talk box. A tap completes the current text, or continues with the next one.
    /// </summary>
    void setTouch()
    {
        touches?.Stop();
        if (kind == KIND.EVENT_SCENE && textTyper != null) touches = Start(GetTouch());
    }

    /// <summary>Whether the player has just tapped the battlefield. Taps on buttons and popups don't count.</summary>
    internal static bool IsTouched(Loop loop)
    {
        var ui = Interface.Get(loop);
        if (!ui.Pointer.Pressed || ui.ScreenRay(ui.Pointer.At) is not (_, { Y: < 0 })) return false;
        return ui.Pointer.Under.OrNull() is not { } under
            || (under.GetAbove<Button>() == null && under.GetAbove<Popup>() == null);
    }

    IEnumerator<Wait> GetTouch()
    {
        while (true)
        {
            yield return Wait.Frame;
            if (!IsTouched(Loop)) continue;
            textTyper!.SetFullText();
            isClick = true;
        }
    }
}
