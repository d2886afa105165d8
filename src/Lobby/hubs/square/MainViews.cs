/*
 * Wires the buttons of the square to their screens and keeps their "new" marks up to date.
 * OnCreate runs through the table of doors once and collects the mark beneath each button that
 * NewMarks knows. From OnShow to OnHide the screen listens to NewMarks.Changed and redraws the one
 * mark that is named.
 */
namespace Fablemarch.Lobby;

/// <summary>The square: the hub of the lobby, with a way into everything.</summary>
public sealed class MainViews : Screen
{
    /// <summary>What each button opens, and what that screen is handed.</summary>
    static readonly IReadOnlyList<(string Button, View View, string? Data)> doors =
    [
        ("Middle/World", View.world, null),
        ("Right/WarislandButton", View.WarIsland, null),
        ("Right/League", View.league, null),
        ("Right/Station", View.relayStation, null),
        ("Right/School", View.click_school, null),
        ("Shelf/Row/Heroes", View.hero, null),
        ("Shelf/Row/Items", View.item, null),
        ("Shelf/Row/Mods", View.mod, null),
        ("Shelf/Row/Research", View.research, null),
        ("Shelf/Row/Missions", View.mission, null),
        ("Shelf/Row/Book", View.book, null),
        ("Shelf/Row/ClanButton", View.clan, null),
        ("Left/WeeklyReward", View.weekly_reward, null),
        ("Shelf/Row/ETC/ETCContents/Rows/Message", View.message, "message"),
        ("Shelf/Row/ETC/ETCContents/Rows/Notice", View.message, "notice"),
        ("Shelf/Row/ETC/ETCContents/Rows/Question", View.question, null),
    ];

    /// <summary>
    /// By the button's name, not its path; a button without a mark has no entry.
    /// </summary>
    readonly Dictionary<string, SceneObject> marks = [];

    protected override void OnCreate()
    {
        foreach (var (path, view, data) in doors)
        {
            // Each path in the table must lead to a button in the scene, or this throws.
            var button = Object.Get<Button>(path)!;
            button.Object.Active = UIViewManager.Has(view);
            button.Tapped = () => UIViewManager.Instance.PushView(view, data);
        }
        foreach (string button in NewMarks.Buttons)
            if (Object.FindBelow(button)?.Children is { } parts)
                foreach (var part in parts)
                    if (part.Name.StartsWith("new", StringComparison.OrdinalIgnoreCase)) marks[button] = part;
    }

    protected override void OnShow()
    {
        // Must be paired with the removal in OnHide, or a mark would be drawn once more for each
        // showing. Changes while hidden go unheard, hence the full round that follows.
        NewMarks.Changed += ShowMark;
        foreach (string button in marks.Keys) ShowMark(button);
    }

    protected override void OnHide() => NewMarks.Changed -= ShowMark;

    void ShowMark(string button)
    {
        // The event may name buttons that have no mark here.
        if (marks.TryGetValue(button, out var mark)) mark.Active = NewMarks.Waits(button);
    }
}
