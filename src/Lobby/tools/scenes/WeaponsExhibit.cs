/*
 * Stands up to eight heroes side by side in front of a fixed camera, each with a weapon of the
 * kind he has by default, and plays the same clip on all. It all happens once in Open, which loads
 * the scripts first because the lists of units and items are read from them.
 */
namespace Fablemarch.Lobby;

public sealed class WeaponsExhibit : Exhibit
{
    const int Shown = 8;

    public override string About => "every hero with a weapon in his hand: rank=0 to 3, grade=4 to 8 for a glow, clip=idle, from=0";

    public override void Open(Loop loop, Settings settings)
    {
        ScriptManager.LoadAllScripts(true);
        new SceneObject("Stage").Add<StageView>().Stage = loop.Assets.Load<Stage>("forest");
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 2.2f, -10);
        camera.LookAt(new(0, 1.15f, 0));
        int rank = (int)settings.Number("rank", 0), grade = (int)settings.Number("grade", 8), first = (int)settings.Number("from", 0);
        // Index comes last, so i counts the heroes shown from 0, however many were skipped.
        foreach (var (i, unit) in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO).Skip(first).Take(Shown).Index())
        {
            var hero = Resources.Load<SceneObject>($"{unit.template}_ui")!.Copy();
            // Eight places centred on 0: the first is at -3.5 * 1.65 = -5.775, the last at 5.775.
            // Fewer heroes leave the right end empty.
            hero.Transform.Position = new((i - (Shown - 1) / 2f) * 1.65f, 0, 0);
            hero.Transform.Euler = new(0, 180 - 18, 0);
            var own = ItemScript.GET(unit.default_item)!;
            // The rank must match exactly, the grade only as nearly as possible; if the kind has
            // nothing of that rank, he keeps his default item.
            var item = ItemScript.GET_LIST().Where(item => item.KindID == own.KindID && (int)item.Rank == rank).MinBy(item => Math.Abs(item.Grade - grade)) ?? own;
            ItemTransfromScript.EQUIP_ITEM(hero, unit.id, item, ItemTransfromScript.Part.Auto, IsChangeItem: true);
            hero.Get<ClipPlayer>()!.Play(settings.Text("clip", "idle"));
        }
    }
}
