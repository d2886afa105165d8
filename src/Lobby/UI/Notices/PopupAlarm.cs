namespace Fablemarch.Lobby;

/// <summary>A notification that slides in from the left, stays for a while and has one button.</summary>
public sealed class PopupAlarm : Screen
{
    /// <summary>Longer titles and texts are cut to this number of characters.</summary>
    const int LongestText = 50;

    /// <summary>Seconds from a click on the button until the notification disappears.</summary>
    const float CloseSeconds = 0.2f;

    Action? action;
    SceneObject? topParent;
    bool isLeaving;

    public static bool IsAnyShown => Loop.Current.Scenes.Get<PopupAlarm>(hiddenToo: true) != null;

    /// <summary>Real seconds for which the notification stays.</summary>
    public float WaitTime { get; set; } = 5;

    /// <summary>Whether the notification stays until its button is clicked or <see cref="Leave"/> is called.</summary>
    public bool Stays { get; set; }

    public required Label TitleText { get; set; }
    public required Label DescText { get; set; }
    public required Button Okbutton { get; set; }
    public required Button Dismiss { get; set; }

    public string ButtonText { set => Okbutton.Object.GetBelow<Label>(hiddenToo: true)!.Text = value; }

    /// <summary>Lets a tap on any part of the notification do what its button does.</summary>
    public void TakeTaps()
    {
        var whole = Object.Get<Button>()!;
        // Okbutton.Tap would play a second sound.
        (whole.Usable, whole.Tapped) = (true, () => Okbutton.Tapped?.Invoke());
    }

    /// <summary>Shows a button that removes the notification, for one that stays for long.</summary>
    /// <param name="closed">Called when the player has clicked that button.</param>
    public void ShowCloseButton(Action closed)
    {
        Dismiss.Object.Active = true;
        Dismiss.Tapped = () =>
        {
            Leave();
            closed();
        };
    }

    /// <summary>Shows a notice that disappears by itself.</summary>
    /// <param name="parent">Null for the parent of all popups in the current scene. If the scene has none, the
    /// notification lies above everything.</param>
    /// <param name="isOkButton">Whether the button can be clicked.</param>
    public static PopupAlarm SHOW(SceneObject? parent, string title, string text, bool isOkButton, Action? action)
    {
        var place = parent.OrNull() ?? MessageBox.GetParent();
        if (place == null) return SHOW_TOP_PARENT(title, text, isOkButton, action);
        var toast = Resources.Load<SceneObject>("PopupAlarm")!.Copy(place).Get<PopupAlarm>()!;
        toast.action = action;
        (toast.TitleText.Text, toast.DescText.Text) = (Short(title), Short(text));
        toast.Okbutton.Usable = isOkButton;
        toast.Okbutton.Tapped = toast.ClickOk;
        toast.ButtonText = Lang.MSG(action == null ? "Ok" : "MOVE");
        toast.Object.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        return toast;
    }

    /// <summary>Shows a notification above all screens. It stays when the scene changes.</summary>
    public static PopupAlarm SHOW_TOP_PARENT(string title, string text, bool isOkButton, Action? action)
    {
        var top = MessageBox.GET_TOP_PARENT();
        var toast = SHOW(top, title, text, isOkButton, action);
        toast.topParent = top;
        return toast;
    }

    /// <summary>
    /// Whether the pointer is over the notification. It then stays longer, so that a click doesn't hit what lies below.
    /// </summary>
    bool IsPointedAt => Interface.Get(Loop).Pointer.IsOn(Object);

    /// <summary>Removes the notification early, for example because it would cover something important.</summary>
    public void Leave() => (isLeaving, Object.GetOrAdd<Group>().Touchable) = (true, false);

    protected override void OnShow() => Start(Stay());

    protected override void OnDestroy()
    {
        if (topParent != null) topParent.Destroy();
    }

    void ClickOk()
    {
        Okbutton.Tapped = null;
        action?.Invoke();
        After(CloseSeconds, Object.Destroy);
    }

    /// <summary>Shows the notice for a while and closes it.</summary>
    IEnumerator<Wait> Stay()
    {
        var moves = Object.Get<TweenPlayer>()!;
        double shown = Clock.RealNow + moves.LengthOf("on"); // WaitTime can still change.
        while (!isLeaving
            && (Stays || Clock.RealNow < shown + WaitTime || (IsPointedAt && Clock.RealNow < shown + 2 * WaitTime)))
            yield return Wait.Frame;
        moves.Play("off");
        while (!moves.Ended) yield return Wait.Frame;
        Object.Destroy();
    }

    static string Short(string text) => text.Length <= LongestText ? text : text[..LongestText];
}
