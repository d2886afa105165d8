namespace Fablemarch.Game;

/// <summary>
/// What all message boxes share: each finds its place, darkens what lies behind, is answered once and is gone. It lives in real
/// time, so that it also opens over a battle that stands still.
/// </summary>
public abstract class MessageBox : Screen
{
    /// <summary>Above every screen, every battle and whoever explains them, below the circle that waits for an answer.</summary>
    const int Order = 300;

    const int TopOrder = 10_000;

    bool isDone;
    SceneObject? topParent;

    /// <summary>How long it takes to grow dark, in real seconds.</summary>
    public float _totalTime { get; set; } = 0.2f;

    public float backMaxAlpha { get; set; } = 0.7f;

    public Image? Back { get; set; }

    /// <summary>A new canvas above everything, which lasts until its box is closed or the game starts afresh.</summary>
    public static SceneObject GET_TOP_PARENT()
    {
        var top = new SceneObject("TopCanvas", Loop.Current.Scenes.Persistent);
        top.Add<Canvas>().Order = TopOrder;
        GameEnd.AddSingleton(top);
        return top;
    }

    /// <summary>Where a box belongs in the scene that is shown; none for the top of the scene.</summary>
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

    protected static T Make<T>(string template) where T : MessageBox => Resources.Load<SceneObject>(template)!.Copy().Get<T>()!;

    /// <param name="parent">None for the place that <see cref="GetParent"/> finds.</param>
    /// <param name="modal">Whether what lies behind is dark and out of reach.</param>
    /// <param name="backKey">What the back key does: it presses the button that lets go of the matter.</param>
    protected void Open(SceneObject? parent, bool modal, Action backKey)
    {
        Back!.Object.Active = modal;
        Object.SetParent(parent.OrNull() ?? GetParent(), keepPlace: false);
        topParent = Object.Parent!.Get<Canvas>() is { Order: TopOrder } ? Object.Parent : null;
        if (topParent == null) Object.GetOrAdd<Canvas>().Order = Order;
        Object.Active = true;
        Object.Add<Popup>().CloseAction = backKey;
    }

    /// <summary>False when it has been answered before.</summary>
    protected bool Answer()
    {
        if (isDone) return false;
        isDone = true;
        hide();
        return true;
    }

    protected override void OnShow()
    {
        var dark = Back!.Color;
        Back.Color = dark with { A = 0 };
        Back.FadeTo(dark with { A = (byte)(backMaxAlpha * byte.MaxValue) }, _totalTime);
    }

    /// <summary>Answered, it does not come back with the screen on which it hung.</summary>
    protected override void OnHide()
    {
        if (isDone) SetOff();
    }

    protected override void OnDestroy()
    {
        if (topParent != null) topParent.Destroy();
    }
}
