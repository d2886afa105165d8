namespace Fablemarch.Game;

/// <summary>
/// Base class of message boxes. A box darkens the screen behind it and is destroyed after one answer. Its animations
/// run in real time, so that it also opens while a battle is paused.
/// </summary>
public abstract class MessageBox : Screen
{
    /// <summary>
    /// Drawing order of message boxes: above all screens, battles and tutorials, but below the loading circle for slow
    /// requests.
    /// </summary>
    const int CanvasOrder = 300;

    const int TopCanvasOrder = 10_000; // Drawing order of boxes that must be above everything else, see GET_TOP_PARENT.

    bool isDone;
    SceneObject? topParent;
    IKeyboardFocus? typing; // The text field behind the box, which gets the keyboard again after the answer.

    /// <summary>Duration of darkening the screen behind the box, in real seconds.</summary>
    public float _totalTime { get; set; } = 0.2f;

    public float backMaxAlpha { get; set; } = 0.7f;

    public Image? Back { get; set; }

    /// <summary>
    /// Creates a canvas that is drawn above all others, as parent of a box. It exists until the box is closed or the
    /// game restarts.
    /// </summary>
    public static SceneObject GET_TOP_PARENT()
    {
        var top = new SceneObject("TopCanvas", Loop.Current.Scenes.Persistent);
        top.Add<Canvas>().Order = TopCanvasOrder;
        GameEnd.AddSingleton(top);
        return top;
    }

    /// <summary>
    /// Finds the parent object for message boxes in the current scene; null if boxes are placed directly in the scene.
    /// </summary>
    public static SceneObject? GetParent()
    {
        var scenes = Loop.Current.Scenes;
        bool isLobby = IBattleState.Current.IsLobby && scenes.Current.Name is not ("StartFlow" or "TutorialFlow");
        return isLobby ? UIPopupManager.GET_TRANSFORM() : scenes.Find("PopCanvas");
    }

    public void hide()
    {
        if (Object.ActiveInScene) Close();
        else SetOff();
    }

    public void SetOff() => Object.Destroy();

    protected static T Make<T>(string template)
        where T : MessageBox => Resources.Load<SceneObject>(template)!.Copy().Get<T>()!;

    /// <summary>Shows the box.</summary>
    /// <param name="parent">Parent of the box; null for the one that <see cref="GetParent"/> finds.</param>
    /// <param name="modal">Whether the screen behind the box is dark and can't be touched.</param>
    /// <param name="backKey">Action of the back key: it presses the button that changes nothing.</param>
    protected void Open(SceneObject? parent, bool modal, Action backKey)
    {
        Back!.Object.Active = modal;
        Object.SetParent(parent.OrNull() ?? GetParent(), keepPlace: false);
        topParent = Object.Parent!.Get<Canvas>() is { Order: TopCanvasOrder } ? Object.Parent : null;
        if (topParent == null) Object.GetOrAdd<Canvas>().Order = CanvasOrder;
        Object.Active = true;
        Object.Add<Popup>().CloseAction = backKey;
        var ui = Interface.Get(Loop);
        if (modal) (typing, ui.Focus) = (ui.Focus, null);
    }

    /// <summary>Closes the box after an answer. Returns false if the box was already answered.</summary>
    protected bool Answer()
    {
        if (isDone) return false;
        isDone = true;
        if (typing is Component { Destroyed: false, Object.ActiveInScene: true }) Interface.Get(Loop).Focus ??= typing;
        hide();
        return true;
    }

    protected override void OnShow()
    {
        var dark = Back!.Color;
        Back.Color = dark with { A = 0 };
        Back.FadeTo(dark with { A = (byte)(backMaxAlpha * byte.MaxValue) }, _totalTime);
    }

    /// <summary>
    /// Destroys an answered box if its screen is hidden during the closing animation. Otherwise, it would appear again
    /// with the screen.
    /// </summary>
    protected override void OnHide()
    {
        if (isDone) SetOff();
    }

    protected override void OnDestroy()
    {
        if (topParent != null) topParent.Destroy();
    }
}
