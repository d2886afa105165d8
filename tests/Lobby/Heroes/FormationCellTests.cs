/*
 * Presses on tile 17 in the formation gallery and releases the pointer a little to the right:
 * after a slip of 5 the grid still reports a click on 17, after 6 it reports nothing.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class FormationCellTests : GameBed
{
    [TestCase(5, "17")]
    [TestCase(6, "")]
    public void Formation_cell_ignores_a_touch_that_moves(float slip, string heard)
    {
        Gallery.Open("formation");
        Seconds(0.2f);
        string text = "";
        FormationModel.OnClickGridAction += (_, number) => text += number;
        var at = Ui.FromWorld(Loop.Scenes.Find("TilePanel/17")!.Transform.Position)!.Value;
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at + new Vector2(slip, 0));
        Assert.That(text, Is.EqualTo(heard));
        Assert.That(Loop.Scenes.Find("HeroCard/GoHeroViewUI/UpgradeText")!.Get<Label>()!.Text,
            Is.EqualTo(Lang.MSG("UPGRADE")), "tech level 49");
    }
}
