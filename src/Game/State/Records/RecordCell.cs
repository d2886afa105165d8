using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>Cell for a single reward in a row of the reward history.</summary>
public sealed class RecordCell : Component
{
    /// <summary>
    /// Background image of the cell. It shows the race of a hero, the rank of an item or the colour of a spray.
    /// </summary>
    public Image? Border { get; set; }

    public Image? Picture { get; set; }

    /// <summary>Portrait that is shown in place of the icon if the reward is a hero or skin.</summary>
    public Portrait? Face { get; set; }

    public Label? Text { get; set; }

    public void Show(RecordManager.ItemInfo item)
    {
        var (picture, name) = item.kind switch
        {
            Kind.Gold => ("etc/gold_big", Lang.MSG("GOLD")),
            Kind.Chip => ("etc/chip_big", Lang.MSG("CHIP")),
            Kind.Ball => ("etc/ball_normal", Lang.MSG("BALL")),
            Kind.BallSuper => ("etc/ball_super", Lang.MSG("BALL_SUPER")),
            Kind.Item => ("etc/icon_item", ItemScript.GET(item.id)?.GetNameWithColor()),
            Kind.Spray => ("", SprayScript.GET(item.id)?.GetColorNameWithRankColor()),
            Kind.Mod => ("", ModScript.GET(item.id)?.GetNameWithColor()),
            Kind.Skin => ("", SkinScript.GET(item.id)?.GetNameWithColor()),
            Kind.Banner => ($"banner/b_i_{item.id}", BannerName(item.id)),
            _ => ("", StageUnitScript.GET(item.id)?.name),
        };
        Text!.Text = UIDefine.TEXT_WITH_COUNT(UIColor.OnDark(name ?? ""),
            UIColor.SetColorHtml(UIColor.Color.ORANGE, item.count.ToString("N0", Lang.Notation)));
        var skin = item.kind == Kind.Skin ? SkinScript.GET(item.id) : null;
        var hero = StageUnitScript.GET(item.kind is Kind.Hero or Kind.Hero_Upgrade ? item.id : skin?.HeroID ?? 0);
        Face!.Figure = skin?.GetFace() ?? hero?.template ?? "";
        var icon = item.kind switch
        {
            Kind.Mod => ModScript.GET(item.id)?.GetImage(),
            Kind.Spray => SprayScript.GET(item.id)?.GetRankIcon(),
            _ => Resources.Load<Sprite>(picture),
        };
        string? border = item.kind switch
        {
            _ when hero != null => $"cell/face_{(int)hero.race}",
            Kind.Item => $"etc/item{(int)(ItemScript.GET(item.id)?.Rank ?? 0)}",
            Kind.Spray => "etc/spray_color",
            _ => null,
        };
        Show(Picture!, icon);
        Show(Border!, border == null ? null : Resources.Load<Sprite>(border));
        Border!.Color = item.kind == Kind.Spray ? SprayScript.GET(item.id)?.NewColor ?? Color.White : Color.White;
    }

    /// <summary>Name of a banner: the name of the research that has the banner as reward.</summary>
    static string BannerName(int id) =>
        ResearchScript.RESEARCH_ID.Values.FirstOrDefault(row =>
            row.Kind == ResearchScript.KIND.BANNER && row.Reward == id)?.Name ?? Lang.MSG("BANNER");

    static void Show(Image image, Sprite? sprite)
    {
        image.Sprite = sprite;
        image.Object.Active = sprite != null;
    }
}
