/*
 * Shows the interface's pictures in shelves, one for each folder part of their names. Open groups
 * the names from AllNames, lists the shelves with their picture counts, and lets Offer fill the
 * sheet with the chosen shelf. A name such as icons/item/sword belongs to the shelf icons/item.
 */
namespace Fablemarch.Tools;

public sealed class PicturesExhibit : Exhibit
{
    public override string About => "all pictures of the interface by name: shelf=hero, shelf=icons/item";

    public override void Open(Loop loop, Settings settings)
    {
        (string Name, string[] Pictures)[] shelves =
        [
            .. from name in AllNames(loop)
               group name by name[..name.LastIndexOf('/')] into shelf
               orderby shelf.Key
               select (shelf.Key, shelf.ToArray()),
        ];
        var screen = SelectionScreen.Open(loop, "Pictures");
        var sheet = loop.Assets.Load<SceneObject>("kit/sheet")!.Copy(screen.Object);
        var list = sheet.GetBelow<ScrollList>()!;
        // FindIndex gives -1 for an unknown shelf, which Max turns into the first one.
        int first = Math.Max(0, Array.FindIndex(shelves, shelf => shelf.Name == settings.Text("shelf", "face")));
        screen.ShowLeft([.. shelves.Select(shelf => (shelf.Name, $"{shelf.Pictures.Length}"))], Offer, first);
        Offer(first);

        // The index comes from the list made above, so both must keep the order of shelves.
        void Offer(int chosen) => list.Show(shelves[chosen].Pictures, (cell, name) =>
        {
            cell.Part<Image>("Picture").Sprite = loop.Assets.Load<Sprite>(name);
            cell.Part<Label>("Name").Text = name[(name.LastIndexOf('/') + 1)..];
        });
    }

    /// <summary>Names of all pictures: those in files, and the portraits that are drawn from figures.</summary>
    public static IEnumerable<string> AllNames(Loop loop)
    {
        string[] drawn = [.. Interface.Get(loop).PictureAtlas.Names];
        string[] figures = [.. UnitsExhibit.Everybody(loop).Select(one => one.Figure)];
        // Each name needs a slash, since the grouping in Open cuts at the last one and would throw
        // without it.
        return [.. drawn, .. figures.Select(figure => $"face/f_{figure}"),
            .. figures.Select(figure => $"hero/{figure}")];
    }
}
