namespace Fablemarch.Engine;

/// <summary>
/// Finds clicks that hit something the player can't have read yet. People often click several times. If the first click
/// opens, moves or removes something, the next one would reach a control that wasn't there when the player decided to
/// click. What counts is therefore how long a control has been under the resting pointer.
/// </summary>
sealed class QuickClicks(Interface ui)
{
    /// <summary>
    /// Seconds of real time for which a control must have been under the pointer before a click on it counts. A frame
    /// counts as at most 0.1 s, however long it took: the player saw nothing new meanwhile.
    /// </summary>
    const double ReadSeconds = 1;

    /// <summary>
    /// Replaces <see cref="ReadSeconds"/> for a control that looks like the one that the player has clicked.
    /// </summary>
    const double NextStepSeconds = 0.25;

    /// <summary>Seconds between two clicks up to which they may be meant as one.</summary>
    const double DoubleClickSeconds = 0.4;

    /// <summary>
    /// Seconds without a click after which the player has seen what is there now. Buttons that cost something always
    /// need this pause.
    /// </summary>
    const double PauseSeconds = 1.5;

    /// <summary>
    /// Distance in interface units within which two clicks are at the same place. A finger is less exact than a mouse.
    /// </summary>
    const float SamePlaceDistance = 24;

    bool isSeries;
    double clickedAt, shownSince;
    Vector2 clickedPlace;
    Target answered; // Control of the last click that counted, and its look at that time.
    string answeredLook = "";
    Target paid; // Control that costs something and has answered a click of this series.
    Target shown; // Control that is at the place of the last click in this frame.

    /// <summary>
    /// Whether a click counts. At another place than the last click, or after a pause, every click does.
    /// </summary>
    /// <param name="control">The control under the pointer; null if there is none.</param>
    public bool Counts(SceneObject? control, Vector2 place)
    {
        Watch();
        var target = Target.Of(control);
        double now = ui.Clock.RealNow;
        if (!isSeries) shownSince = double.MinValue;
        bool counts = !isSeries || Counts(target, now - clickedAt, now - shownSince);
        isSeries = true;
        (clickedAt, clickedPlace) = (now, place);
        shown = target; // A finger may hit what is beside the last place. That isn't new.
        if (counts) (answered, answeredLook) = (target, target.Look);
        if (counts && target.Costs) paid = target;
        return counts;
    }

    /// <summary>
    /// Notices when something else appears at the place of the last click. Call this once a frame.
    /// </summary>
    public void Watch()
    {
        if (!isSeries) return;
        double now = ui.Clock.RealNow;
        if (now - clickedAt >= PauseSeconds)
        {
            Forget();
            return;
        }
        var target = Target.Of(Pointer.ControlOf(ui.LaidOutAt(clickedPlace)));
        // A button that the game enables could be read before.
        if (target != shown && target != shown with { IsUsable = true }) shownSince = now;
        shown = target;
    }

    /// <summary>Call this when the pointer moves. At another place begins a new series.</summary>
    public void MoveTo(Vector2 place)
    {
        if (isSeries && Vector2.Distance(place, clickedPlace) >= SamePlaceDistance) Forget();
    }

    /// <summary>
    /// Lets the next click begin a new series, because the player has dragged something or looked for a control.
    /// </summary>
    public void Forget()
    {
        isSeries = false;
        answered = shown = paid = default;
    }

    /// <param name="pause">Seconds since the last click, whether it counted or not.</param>
    /// <param name="age">Seconds for which the control has been there.</param>
    bool Counts(in Target target, double pause, double age)
    {
        if (target.Answers(answered)) return !target.Undoes || pause >= DoubleClickSeconds;
        // The player knows the price if he has paid it before, such as for the ball whose contents he has just seen.
        if (target.Costs) return target.Answers(paid) && age >= NextStepSeconds;
        // A touch area covers the screen while a text is read, and leads to the next one.
        bool isNextStep = target.Control.OrNull()?.Get<TouchArea>() != null
            || (target.IsUsable && Equals(target.Purpose, answered.Purpose) && target.Look == answeredLook);
        return isNextStep ? age >= NextStepSeconds : age >= ReadSeconds && pause >= DoubleClickSeconds;
    }

    /// <summary>A control under the pointer, with what it does at the moment.</summary>
    /// <param name="Item">What the list row shows that contains the control; null if it isn't in a list.</param>
    readonly record struct Target(SceneObject? Control, object? Item, object? Purpose, bool IsUsable)
    {
        public static Target Of(SceneObject? control)
        {
            var button = control.OrNull()?.Get<Button>();
            return new(control, VisualNode.ItemOf(control), button.OrNull()?.Purpose,
                button.OrNull() is not { Usable: false });
        }

        public bool Costs => Control.OrNull()?.Get<Button>() is { Usable: true, Costs: true };

        public bool Undoes => Control.OrNull()?.Get<Button>() is { Undoes: true };

        /// <summary>
        /// The text on the control, or else its picture. The same button of the next row and the cross of another
        /// window look the same.
        /// </summary>
        public string Look
        {
            get
            {
                if (Control.OrNull() is not { } control) return "";
                if (control.GetBelow<Label>() is { } label) return label.DisplayedText;
                var icon = control.Children.Count > 0 ? control.Children[0] : control;
                return icon.GetBelow<Image>() is { Sprite: { } picture } ? picture.Name : "";
            }
        }

        /// <summary>
        /// Whether it is the control of an earlier click and still does the same. A button that has been disabled
        /// meanwhile doesn't: it would tell the reason, for which the player hasn't asked.
        /// </summary>
        public bool Answers(in Target earlier) =>
            ReferenceEquals(Control, earlier.Control) && Equals(Item, earlier.Item) && Equals(Purpose, earlier.Purpose)
            && (IsUsable || !earlier.IsUsable);
    }
}
