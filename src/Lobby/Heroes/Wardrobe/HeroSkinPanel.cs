/*
 * Lists a hero's skins as tappable faces. The base class's SetData calls Fill, then Refresh; a tap
 * goes through TryOn, which applies the preview and calls Refresh again to move the mark. Skins
 * the player doesn't own can be previewed, but CanApply blocks requesting them.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Panel with the skins (costumes) of a hero. Those that the player doesn't own are dimmed.</summary>
public sealed class HeroSkinPanel : WardrobePanel
{
    /// <summary>
    /// Same order as the rail's cells: PlaceOf turns an index into a scroll position, and Refresh
    /// uses it to find the cell.
    /// </summary>
    int[] skins = [];

    public required Label SkinTitle { get; set; }

    protected override int Worn => Hero!.GetSkinID();

    protected override int Tried => Hero!.GetPreviewSkinID();

    protected override bool IsOwn(int id) => UserData.Instance.IsOwnSkin(id);

    protected override int PlaceOf(int id) => Array.IndexOf(skins, id);

    protected override void ApplyPreview(HeroData hero, int id) => hero.ApplyPreviewSkin(id);

    protected override void RequestChange(HeroData hero, int id, Action answered) =>
        HeroEquipSkin.Request(hero.ID, id, WhileAlive((HeroEquipSkin _) => answered()));

    protected override void Fill(HeroData hero)
    {
        // The leading 0 lets the player take a skin off; with skins 5 and 8, PlaceOf(8) is 2.
        skins = [0, .. SkinScript.GET_LIST_FROM_HERO(hero.ID).Select(skin => skin.ID)];
        Rail.Show(skins, (cell, id) =>
        {
            var face = cell.Part<HeroFace>("HeroFace");
            // Falls back to the hero's own figure if no skin face is found.
            face.SetData(hero.UNIT_SCRIPT.race, SkinScript.GET(id)?.GetFace() ?? hero.UNIT_SCRIPT.template);
            if (id == 0 || IsOwn(id)) face.ShowWithNormal();
            else face.ShowWithTransparent();
            face.SetClickAction(() => TryOn(id));
        });
    }

    protected override void Refresh()
    {
        SkinTitle.Text = UIColor.OnDark(Hero!.GetPreviewSkinName());
        for (int i = 0; i < skins.Length; i++)
        {
            var face = Rail.Object.Children[i].Part<HeroFace>("HeroFace");
            if (skins[i] == Tried) face.Selected();
            else face.Deselected();
        }
    }
}
