namespace Fablemarch.Lobby;

/// <summary>The strip of further ways that rolls out of its button, and shows itself for a moment when something waits on it.</summary>
public sealed class MoreMenu : Component
{
    const float Glance = 1, Rolling = 0.5f;
    const float Edge = 30, Line = 60;

    /// <summary>Behind which of its buttons something waited when it last showed itself.</summary>
    static HashSet<string> shown = [];

    public static IReadOnlyList<string> Buttons => ["Message", "Notice", "State", "SparkNote", "Question"];

    /// <summary>It has rolled out over the street: news wait.</summary>
    public static bool IsOut { get; private set; }

    public required SceneObject ETCContents { get; set; }
    public required SceneObject Rows { get; set; }

    bool IsOpen => ETCContents.Active && !IsPending(Hide);

    /// <summary>Who touches it while it only shows itself wants it to stay.</summary>
    public void Toggle()
    {
        if (IsOpen && !IsPending(Close)) Close();
        else Open();
    }

    /// <summary>The back key's first wish; answers whether there was anything to roll up.</summary>
    public static bool RollUp()
    {
        if (Loop.Current.Scenes.Get<MoreMenu>() is not { IsOpen: true } menu) return false;
        menu.Close();
        return true;
    }

    /// <summary>Whether something waits behind that one of its buttons.</summary>
    public static bool Waits(string button) => LobbyDestinations.All[button].IsThere() && NotificationBadges.HasBadge(button);

    /// <summary>Whoever has just come sees that there is something new, once for each thing.</summary>
    public void Peep()
    {
        var waiting = Buttons.Where(Waits).ToHashSet();
        bool isNew = !waiting.IsSubsetOf(shown);
        shown = waiting;
        if (!isNew) return;
        Open();
        Cancel(Close);
        After(Glance, Close);
    }

    protected override void OnCreate()
    {
        Object.Get<Button>()!.Tapped = Toggle;
        ETCContents.Active = false;
    }

    protected override void OnHide()
    {
        CancelAll();
        Hide();
    }

    protected override void OnFrame()
    {
        var pointer = Interface.Get(Loop).Pointer;
        if (IsOpen && pointer.Pressed && !pointer.IsOn(Object)) Close();
    }

    void Open()
    {
        CancelAll();
        int ways = 0;
        foreach (var row in Rows.Children)
            if (row.Active) ways++;
        var strip = ETCContents.Get<Rect>()!;
        strip.Extra = strip.Extra with { Y = Edge + ways * Line };
        ETCContents.Active = IsOut = true;
        ETCContents.Get<TweenPlayer>()!.Play("on");
    }

    void Close()
    {
        if (!IsOpen) return;
        CancelAll();
        ETCContents.Get<TweenPlayer>()!.Play("Off");
        After(Rolling, Hide);
    }

    void Hide() => ETCContents.Active = IsOut = false;

    internal static void ResetStatics()
    {
        shown = [];
        IsOut = false;
    }
}
