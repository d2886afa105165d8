namespace Fablemarch.Lobby;

/// <summary>Scrolling shelves with items or mods, with a tab for each division.</summary>
public sealed class InventoryPanel : Screen
{
    /// <summary>Height of one shelf.</summary>
    const float ShelfHeight = 168;

    /// <summary>Larger numbers are shown as "100+".</summary>
    const int MaxShownCount = 100;

    /// <summary>Largest number of listed things at which <see cref="Cat"/> is shown.</summary>
    const int MostThingsWithCat = 8;

    readonly List<int> things = [];
    IReadOnlyList<InventoryTab> tabs = [];
    InventoryTab? open;

    /// <summary>Parent of the tabs. Null if all things are in one list.</summary>
    public SceneObject? Tabs { get; set; }

    /// <summary>Pictures of a cat and other things that decorate empty boards.</summary>
    public SceneObject? Cat { get; set; }

    public required ScrollList View { get; set; }
    public required Rect Boards { get; set; }
    public required SceneObject Notice { get; set; }

    /// <summary>Called when a tab is opened, so that the selection can be reset.</summary>
    public Action? Turned { get; set; }

    /// <summary>Called after a tab was opened, with the first thing in it; 0 if it is empty.</summary>
    public Action<int>? Filled { get; set; }

    /// <summary>IDs of the things in the open tab, in their order.</summary>
    public IReadOnlyList<int> Things => things;

    IReadOnlyList<SceneObject> Buttons => Tabs == null ? [] : [.. Tabs.Children];

    public void Open(IReadOnlyList<InventoryTab> offered, int first, Action<SceneObject, int> fill)
    {
        tabs = offered;
        View.Show(things, fill);
        for (int i = 0; i < Buttons.Count; i++)
        {
            int tab = i;
            Buttons[i].Get<Button>()!.Tapped = () => TurnTo(tab);
        }
        OpenTab(first);
    }

    /// <summary>Reads the list of the open tab again.</summary>
    public void Recount()
    {
        things.Clear();
        things.AddRange(open!.Things());
        Notice.Active = things.Count == 0;
        if (Cat != null) Cat.Active = things.Count <= MostThingsWithCat;
        Refresh();
    }

    /// <summary>Redraws the listed items or mods, and the numbers on the tabs.</summary>
    public void Refresh()
    {
        View.Refresh();
        for (int i = 0; i < Buttons.Count; i++)
        {
            var (tab, count) = (Buttons[i], tabs[i].Count());
            tab.Part("HighlightImage").Active = tabs[i] == open;
            tab.Part<Label>("Text").Text =
                $"{Lang.MSG(tabs[i].Title)}\n({(count > MaxShownCount ? $"{MaxShownCount}+" : count.ToString(Lang.Notation))})";
        }
    }

    /// <summary>
    /// Moves the background picture of the shelves while the list scrolls, so that the shelves seem endless.
    /// </summary>
    protected override void OnLate()
    {
        float moved = View.Area.Offset.Y % ShelfHeight;
        Boards.Offset = new(0, moved < 0 ? moved + ShelfHeight : moved);
    }

    void TurnTo(int tab)
    {
        bool isOther = tabs[tab] != open;
        OpenTab(tab);
        if (!isOther) return;
        SlideIn.Play(View.Area.Content.Object);
    }

    void OpenTab(int tab)
    {
        open = tabs[tab];
        Turned?.Invoke();
        Recount();
        View.Area.RelativeOffset = Vector2.Zero;
        Filled?.Invoke(things.FirstOrDefault());
    }
}
