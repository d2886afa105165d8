/*
 * Draws one item of the history. Show chooses a picture path and a name by the item's kind, then
 * fills the text, the portrait, the picture and the border. It sets all four on each call, so
 * nothing of an earlier item stays behind when a cell is used again. The four parts must be
 * assigned before Show is called.
 */
using System.Globalization;
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>One thing that a line of the history brought.</summary>
public sealed class RecordCell : Component
{
    /// <summary>Behind the picture: what has a rank shows it here.</summary>
    public Image? Border { get; set; }

    public Image? Picture { get; set; }

    /// <summary>In place of the picture: who joined or changed.</summary>
    public Portrait? Face { get; set; }

    public Label? Text { get; set; }

    public void Show(RecordManager.ItemInfo item)
    {
        // The path stays empty for kinds drawn in another way: a mod brings its own image below,
        // and skins and heroes go to the portrait. A banner takes its name from the research row
        // whose Reward is this id. Kinds not listed are looked up as units.
        var (picture, name) = item.kind switch
        {
            Kind.Gold => ("etc/gold_big", Lang.MSG("GOLD")),
            Kind.Chip => ("etc/chip_big", Lang.MSG("CHIP")),
            Kind.Ball => ("etc/ball_normal", Lang.MSG("BALL")),
            Kind.BallSuper => ("etc/ball_super", Lang.MSG("BALL_SUPER")),
            Kind.Item => ("etc/icon_item", ItemScript.GET(item.id)?.GetNameWithColor()),
            Kind.Spray => ("etc/spray_color", SprayScript.GET(item.id)?.GetColorNameWithRankColor()),
            Kind.Mod => ("", ModScript.GET(item.id)?.GetNameWithColor()),
            Kind.Skin => ("", SkinScript.GET(item.id)?.GetNameWithColor()),
            Kind.Banner => ($"banner/b_i_{item.id}", ResearchScript.GET_LIST(ResearchScript.KIND.BANNER).FirstOrDefault(row => row.Reward == item.id)?.Name),
            _ => ("", StageUnitScript.GET(item.id)?.name),
        };
        // Digits are grouped the same way in all languages: 12000 becomes 12,000.
        Text!.Text = $"{name} x {UIColor.SetColorHtml(UIColor.Color.ORANGE, item.count.ToString("N0", CultureInfo.InvariantCulture))}";
        // The empty name clears a portrait left by an earlier item.
        Face!.Figure = item.kind switch
        {
            Kind.Skin => SkinScript.GET(item.id)?.GetFace() ?? "",
            Kind.Hero or Kind.Hero_Upgrade => StageUnitScript.GET(item.id)?.template ?? "",
            _ => "",
        };
        Show(Picture!, item.kind == Kind.Mod ? ModScript.GET(item.id)?.GetImage() : Resources.Load<Sprite>(picture));
        // Sprays share one icon and differ only by this tint. White takes the tint of an earlier
        // spray away again.
        Picture!.Color = item.kind == Kind.Spray && SprayScript.GET(item.id) is { } spray ? spray.NewColor : Color.White;
        // The number of the item's rank picks the frame, 0 if the item isn't found. Null hides the
        // border.
        Show(Border!, item.kind switch
        {
            Kind.Item => Resources.Load<Sprite>($"etc/item{(int)(ItemScript.GET(item.id)?.Rank ?? 0)}"),
            Kind.Spray => SprayScript.GET(item.id)?.GetRankIcon(),
            _ => null,
        });
    }

    /// <summary>
    /// Without a sprite the whole object is switched off, and the next sprite switches it on again.
    /// </summary>
    static void Show(Image image, Sprite? sprite)
    {
        image.Sprite = sprite;
        image.Object.Active = sprite != null;
    }
}
