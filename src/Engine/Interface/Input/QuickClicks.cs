namespace Fablemarch.Engine;

/// <summary>
/// Finds clicks that hit something the player can't have read yet. People often click twice. If the first click opens,
/// moves or removes something, the second one would reach a control that wasn't there when the player decided to click.
/// </summary>
sealed class QuickClicks(Interface ui)
{
    /// <summary>
    /// Seconds of real time within which a click belongs to the one before it. A frame counts as at most 0.1 s, however
    /// long it took: the player saw nothing new meanwhile.
    /// </summary>
    const double QuickClickSeconds = 0.4;

    /// <summary>
    /// Distance in interface units within which two clicks are at the same place. A finger is less exact than a mouse.
    /// </summary>
    const float SamePlaceDistance = 24;

    /// <summary>
    /// What was under the first click of the series. It alone answers further clicks, until the player pauses.
    /// </summary>
    (SceneObject? Control, object? Item, bool IsUsable) first;

    double clickedAt = double.MinValue;
    Vector2 clickedPlace;

    /// <summary>
    /// Whether a click counts. A click that quickly follows another one at the same place counts only if its control
    /// was under the first click of the series, too, with the same item of its list. Controls that stay in place
    /// therefore answer every click. A button that has been disabled since the first click doesn't tell the reason,
    /// because the player hasn't asked for it.
    /// </summary>
    /// <param name="control">The control under the pointer; null if there is none.</param>
    public bool Counts(SceneObject? control, Vector2 place)
    {
        double now = ui.Clock.RealNow;
        bool isQuick = now - clickedAt < QuickClickSeconds && Vector2.Distance(place, clickedPlace) < SamePlaceDistance;
        (clickedAt, clickedPlace) = (now, place);
        var (known, item, wasUsable) = first;
        var shown = VisualNode.ItemOf(control);
        bool isUsable = control.OrNull()?.Get<Button>() is not { Usable: false };
        if (isQuick) return ReferenceEquals(control, known) && Equals(shown, item) && (isUsable || !wasUsable);
        first = (control, shown, isUsable);
        return true;
    }

    /// <summary>
    /// Lets the next click begin a new series, because the player has dragged something or looked for a control.
    /// </summary>
    public void Forget() => (clickedAt, first) = (double.MinValue, default);
}
