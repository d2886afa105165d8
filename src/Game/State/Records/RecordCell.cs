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
        Text!.Text = UIDefine.TEXT_WITH_COUNT(UIColor.OnDark(NameOf(item) ?? ""),
            UIColor.SetColorHtml(UIColor.Color.ORANGE, item.count.ToString("N0", Lang.Notation)));
        var skin = item.kind == Kind.Skin ? SkinScript.GET(item.id) : null;
        var hero = StageUnitScript.GET(item.kind is Kind.Hero or Kind.Hero_Upgrade ? item.id : skin?.HeroID ?? 0);
        Face!.Figure = skin?.GetFace() ?? hero?.template ?? "";
        Show(Picture!, PictureOf(item));
        string? border = item.kind switch
        {
            _ when hero != null => $"cell/face_{(int)hero.race}",
            Kind.Item => $"etc/item{(int)(ItemScript.GET(item.id)?.Rank ?? 0)}",
            Kind.Spray => "etc/spray_color",
            _ => null,
        };
        Show(Border!, border == null ? null : Resources.Load<Sprite>(border));
        Border!.Color = item.kind == Kind.Spray ? SprayScript.GET(item.id)?.NewColor ?? Color.White : Color.White;
    }

    static string? NameOf(RecordManager.ItemInfo item)
    {
        switch (item.kind)
        {
            case Kind.Gold: return Lang.MSG("GOLD");
            case Kind.Chip: return Lang.MSG("CHIP");
            case Kind.Ball: return Lang.MSG("BALL");
            case Kind.BallSuper: return Lang.MSG("BALL_SUPER");
            case Kind.Item: return ItemScript.GET(item.id)?.GetNameWithColor();
            case Kind.Spray: return SprayScript.GET(item.id)?.GetColorNameWithRankColor();
            case Kind.Mod: return ModScript.GET(item.id)?.GetNameWithColor();
            case Kind.Skin: return SkinScript.GET(item.id)?.GetNameWithColor();
            case Kind.Banner: return BannerName(item.id);
            default: return StageUnitScript.GET(item.id)?.name;
        }
    }

    /// <summary>Returns the icon of a reward. Heroes and skins have a portrait instead.</summary>
    static Sprite? PictureOf(RecordManager.ItemInfo item)
    {
        switch (item.kind)
        {
            case Kind.Gold: return Resources.Load<Sprite>("etc/gold_big");
            case Kind.Chip: return Resources.Load<Sprite>("etc/chip_big");
            case Kind.Ball: return Resources.Load<Sprite>("etc/ball_normal");
            case Kind.BallSuper: return Resources.Load<Sprite>("etc/ball_super");
            case Kind.Item: return Resources.Load<Sprite>("etc/icon_item");
            case Kind.Spray: return SprayScript.GET(item.id)?.GetRankIcon();
            case Kind.Mod: return ModScript.GET(item.id)?.GetImage();
            case Kind.Banner: return Resources.Load<Sprite>($"banner/b_i_{item.id}");
            default: return null;
        }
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
