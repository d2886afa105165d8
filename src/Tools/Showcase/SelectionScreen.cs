namespace Fablemarch.Tools;

/// <summary>
/// Screen with one or two lists to choose from, in front of a page or of the 3D world. Development scenes use it.
/// </summary>
public sealed class SelectionScreen : Screen
{
    public ScrollList? Left { get; set; }
    public ScrollList? Right { get; set; }
    public Label? Title { get; set; }
    public SceneObject? Words { get; set; }

    /// <summary>Opens the screen.</summary>
    /// <param name="before">Whether the world is visible behind it.</param>
    public static SelectionScreen Open(Loop loop, string title, bool before = false)
    {
        var screen = loop.Assets.Load<SceneObject>("screens/tools/pick")!.Copy().Get<SelectionScreen>()!;
        screen.Title!.Text = title;
        screen.Object.Part("Scene").Active = !before;
        return screen;
    }

    public void GoBack() => Gallery.Start(Loop).Leave();

    public void ShowLeft(IReadOnlyList<(string Name, string About)> rows, Action<int> choose, int chosen = -1) =>
        Show(Left!, rows, choose, chosen);

    public void ShowRight(IReadOnlyList<(string Name, string About)> rows, Action<int> choose, int chosen = -1) =>
        Show(Right!, rows, choose, chosen);

    /// <summary>Shows a line at the lower edge; an empty text hides it.</summary>
    public void Say(string text)
    {
        Words!.Active = text != "";
        Words.GetBelow<Label>(hiddenToo: true)!.Text = text;
    }

    static void Show(ScrollList list, IReadOnlyList<(string Name, string About)> rows, Action<int> choose, int chosen)
    {
        list.Object.Parent!.Active = true;
        int[] numbers = [.. Enumerable.Range(0, rows.Count)];
        list.Show(numbers, (row, number) =>
        {
            row.Part<Label>("Name").Text = rows[number].Name;
            row.Part<Label>("About").Text = rows[number].About;
            // A name without description is vertically centred.
            row.Part<Rect>("Name").Offset = new(16, rows[number].About == "" ? -16 : -7);
            var mark = row.Get<Toggle>()!;
            mark.Changed = null;
            mark.On = number == chosen;
            mark.Changed = _ =>
            {
                chosen = number;
                list.Refresh();
                choose(number);
            };
        });
        if (chosen > 4) list.ScrollTo(chosen - 3);
    }
}
