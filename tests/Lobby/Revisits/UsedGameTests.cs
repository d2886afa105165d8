using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;
using static Fablemarch.Lobby.Tests.StateComparison;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Each panel, page and row of a screen shows the same in a game in which everything was used as in one that was just
/// started. Both open the panels in opposite orders, and a panel that was closed is followed at once by its neighbour.
/// So values of another hero, item or letter that stay are found.
/// </summary>
public sealed class UsedGameTests : RevisitBed
{
    /// <summary>Controls that are pressed one after the other, and rows of a list that are pressed.</summary>
    const int MaxDepth = 3, MaxRows = 2;

    readonly List<string> wrong = [];

    State account = [];

    /// <summary>The panel that a control opens.</summary>
    /// <param name="Parent">The panel with the control; null for the screen itself.</param>
    /// <param name="Control">Path of the control.</param>
    /// <param name="Row">Index among the controls with this path.</param>
    sealed record Panel(Panel? Parent, string Control, int Row)
    {
        public int Depth => Parent == null ? 0 : Parent.Depth + 1;

        /// <summary>Texts and values that the panel shows in the used game.</summary>
        public State? Shown { get; set; }

        public override string ToString() =>
            $"{(Parent == null ? "" : $"{Parent} > ")}{Control.Split('/')[^1]}{(Row > 0 ? $"[{Row + 1}]" : "")}";
    }

    [TestCase("book weekly_reward click_school hero research")]
    [TestCase("world relayStation")]
    [TestCase("item mod")]
    [TestCase("lineup league WarIsland")]
    [TestCase("clan question message")]
    [TestCase("mission " + Popups)]
    public async Task Panel_of_a_used_game_shows_the_same_as_in_a_new_one(string groups)
    {
        await Begin();
        wrong.Clear();
        HashSet<string> known = [];
        List<(Place Place, List<Panel> Panels)> explored = [];
        foreach (var place in Places.Where(place => groups.Split(' ').Contains(place.Group) && place.Name != Chat))
            explored.Add((place, Explore(place, known)));
        foreach (var (place, panels) in explored)
            Open(place, panels.AsEnumerable().Reverse(), (panel, now) => panel.Shown = now);
        StartAgain();
        SignInAnew();
        foreach (var (place, panels) in explored) Open(place, panels, (panel, now) =>
        {
            if (panel.Shown != null)
                wrong.AddRange(Differences(now, panel.Shown).Select(line => $"{panel}, after use: {line}"));
        });
        Assert.That(wrong, Is.Empty,
            "what a panel shows in a new game, and in the used one:\n" + string.Join('\n', wrong));
        CheckCosts();
    }

    /// <summary>
    /// Presses everything below a screen. After each change of the player's data, the screen has to show the same as
    /// when it is opened again. Returns the panels that don't change the player's data.
    /// </summary>
    List<Panel> Explore(Place place, HashSet<string> known)
    {
        Open(place); // At the first visit, the game loads data.
        Leave();
        account = ReadPlayer();
        List<Panel> panels = [new(null, place.Name, 0)], more = [];
        for (int i = 0, tries = 0; i < panels.Count; i++)
        {
            var panel = panels[i];
            bool isOpen = Follow(place, panel);
            if (isOpen && tries == 0)
                more = panel.Depth < MaxDepth
                    ? [.. FindControls(place, known).Select(one => new Panel(panel, one.Path, one.Row))]
                    : [];
            List<State> seen = [StateReader.Read(Loop.Scenes.Current)];
            if (HasPlayerChanged(keep: true))
                for (int steps = 0; steps < 2 && !IsMainViewOpen; steps++)
                {
                    Ui.Press(Key.Back);
                    Settle();
                    seen.Add(StateReader.Read(Loop.Scenes.Current));
                }
            Leave();
            var belongings = account[Belongings].Values;
            if (!HasPlayerChanged())
            {
                if (isOpen) panels.AddRange(more);
                tries = 0;
                continue;
            }
            bool hasPaid = !account[Belongings].Values.SequenceEqual(belongings);
            if (isOpen) CheckRenewal(place, panel, seen);
            // Some data is only loaded when it is first shown. Other panels take or buy something each time.
            if (hasPaid || tries++ > 0) (panels, tries) = ([.. panels.Except([panel])], 0);
            i--;
        }
        return panels;
    }

    /// <summary>
    /// Compares the screens that were seen after a change, on the way back from a panel, with those that are opened
    /// anew.
    /// </summary>
    void CheckRenewal(Place place, Panel panel, List<State> seen)
    {
        for (var below = panel.Parent; below != null; below = below.Parent)
        {
            if (!Follow(place, below)) continue;
            var right = StateReader.Read(Loop.Scenes.Current);
            Leave();
            if (seen.Find(one => one.Keys.ToHashSet().SetEquals(right.Keys)) is { } now)
                wrong.AddRange(
                    Differences(right, now).Where(line => !line.Contains("ScrollArea.Offset", StringComparison.Ordinal))
                        .Select(line => $"{below}, after use of {panel.Control.Split('/')[^1]}: {line}"));
        }
    }

    /// <summary>Opens panels one after the other, and reads what they show.</summary>
    void Open(Place place, IEnumerable<Panel> panels, Action<Panel, State> read)
    {
        Open(place); // At the first visit, the game loads data.
        Leave();
        Panel? open = null;
        foreach (var panel in panels)
        {
            if (open == null || panel.Parent == null || panel.Parent != open.Parent || !Close(open) || !Press(panel))
            {
                Leave();
                // A control that has disappeared is among the differences of its screen.
                if (!Follow(place, panel)) continue;
            }
            read(panel, StateReader.Read(Loop.Scenes.Current));
            open = panel;
        }
        Leave();
    }

    /// <summary>
    /// Whether the player's data has changed since the last call. Then screens may show something else.
    /// </summary>
    /// <param name="keep">Whether the next call compares with the same data as this one.</param>
    bool HasPlayerChanged(bool keep = false)
    {
        var (before, now) = (account, ReadPlayer());
        if (!keep) account = now;
        return Differences(before, now).Any();
    }

    /// <summary>Waits until the view has changed.</summary>
    void Settle()
    {
        Seconds(0.6f);
        for (int i = 0; i < 20 && (UIViewManager.Instance.IsChangingView() || IgnoreClicks.isOn); i++) Seconds(0.1f);
    }

    /// <summary>
    /// Closes a panel with the back key. Returns whether the screen looks as before the panel was opened.
    /// </summary>
    bool Close(Panel panel)
    {
        if (panel.Parent!.Shown is not { } below) return false;
        Ui.Press(Key.Back);
        Settle();
        return !Differences(below, StateReader.Read(Loop.Scenes.Current)).Any();
    }

    bool Follow(Place place, Panel panel)
    {
        if (panel.Parent != null) return Follow(place, panel.Parent) && Press(panel);
        Open(place);
        return true;
    }

    void Open(Place place)
    {
        place.Open();
        Seconds(1);
    }

    bool Press(Panel panel)
    {
        if (ScreenReader.Controls().FindAll(control => $"{control}" == panel.Control)
            .ElementAtOrDefault(panel.Row) is not { IsUsable: true } control)
        {
            return false;
        }
        Use(control);
        Settle();
        return true;
    }

    /// <summary>The usable controls that no other panel has shown.</summary>
    List<(string Path, int Row)> FindControls(Place place, HashSet<string> known)
    {
        var found = new List<(string, int)>();
        var (rows, paths) = (new Dictionary<SceneObject, int>(), new Dictionary<string, int>());
        foreach (var control in ScreenReader.Controls())
        {
            string path = $"{control}";
            int row = paths[path] = paths.GetValueOrDefault(path, -1) + 1;
            if (!control.IsUsable || !control.Object.IsBelow(place.Top()) || LeavesLobby(control) || IsChoice(control)
                || control.Object.Name is "ChattingInfoButton" or "ToUpgrade"
                || path.Contains("TopBar/", StringComparison.Ordinal))
            {
                continue;
            }
            if (control.Object.GetAbove<ScrollArea>() is { } list
                && (rows[list.Object] = rows.GetValueOrDefault(list.Object) + 1) > MaxRows)
            {
                continue;
            }
            if (known.Add($"{path}[{row}]")) found.Add((path, row));
        }
        return found;
    }
}
