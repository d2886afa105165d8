/*
 * Lists the other exhibits of the Gallery with their About texts, and opens the chosen one by its
 * name.
 */
namespace Fablemarch.Tools;

public sealed class ScenesExhibit : Exhibit
{
    public override string About => "this list";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        var all = Gallery.All.Where(exhibit => exhibit != this && exhibit.Name != Name).ToList();
        var screen = SelectionScreen.Open(loop, "Scenes to look at");
        // The chosen index points into all, so the rows must keep its order.
        screen.ShowLeft([.. all.Select(exhibit => (exhibit.Name, exhibit.About))],
            chosen => Gallery.Start(loop).Open(all[chosen].Name));
        screen.Left!.Object.Parent!.Get<Rect>()!.AnchorTo(Anchor.Center, new(0, -33), new(620, 620));
    }
}
