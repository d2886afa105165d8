/*
 * Fills one cell of a list of finds, either with a thing and its chance or with a plain message.
 * SetData looks the find up by its kind, hands frame, picture, name and description to SetText,
 * and then writes the chance. Both public ways begin with Show, which turns one group of parts on
 * and the other off, so a cell can be filled again and again.
 */
namespace Fablemarch.Lobby;

/// <summary>One thing that may be found: what it does, and how often.</summary>
public sealed class DropItem : Widget
{
    /// <summary>
    /// Heights of the name: -10 leaves room for a description beneath it, -27 is for a name that
    /// stands by itself.
    /// </summary>
    const float AboveWords = -10, Alone = -27;

    /// <summary>By rank, behind weapons.</summary>
    public List<Sprite> Backgrounds { get; set; } = [];

    public required SceneObject Picture { get; set; }
    public required Image Frame { get; set; }

    /// <summary>The colour of a dye.</summary>
    public required Image Paint { get; set; }

    public required Image Icon { get; set; }
    public required Rect Name { get; set; }
    public required Label NameText { get; set; }
    public required Label DescText { get; set; }
    public required Label DropRateText { get; set; }
    public required Label MsgText { get; set; }

    public void SetData(Find find)
    {
        Show(isMessage: false);
        // Put out first, because only a spray lights it again; otherwise a refilled cell would
        // keep the last dye.
        Paint.Object.Active = false;
        switch (find.Kind)
        {
            case FindKind.Mod when ModScript.GET(find.Id) is { } mod:
                SetText("cell/empty", mod.GetImage(), mod.GetNameWithColor(), mod.GetBuffStrings());
                break;
            case FindKind.Item when ItemScript.GET(find.Id) is { } item:
                SetText("", item.GetImage(), item.GetNameWithColor(), item.GetAbilityText(separation: false));
                // The empty frame name above left the frame alone, so it is chosen here. The rank
                // is the index, so Backgrounds needs an entry for each rank that an item can have,
                // in the order of the enum.
                Frame.Sprite = Backgrounds[(int)item.Rank];
                break;
            case FindKind.Spray when SprayScript.GET(find.Id) is { } spray:
                SetText("cell/normal", spray.GetRankIcon(), spray.GetColorNameWithRankColor(), "");
                Paint.Object.Active = true;
                Paint.Color = spray.NewColor;
                break;
            // Here Id is not looked up but filled into the words.
            case FindKind.SuperItem: SetText("cell/super", "etc/item3", UIColor.Color.RANK_SUPER, Lang.FILLED("RANK_SUPER_ITEM", find.Id)); break;
            case FindKind.Hero: SetText("cell/normal", "etc/icon_hero", UIColor.Color.NORMAL, Lang.MSG("HERO")); break;
            case FindKind.Skin: SetText("cell/rare", "nav/skin", UIColor.Color.BLUE, Lang.MSG("RARE_SKIN")); break;
            case FindKind.LegendaryMod: SetText("cell/legendary", "etc/mod2", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_MOD")); break;
            case FindKind.LegendaryItem: SetText("cell/legendary", "etc/item2", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_ITEM")); break;
            case FindKind.LegendarySkin: SetText("cell/legendary", "nav/skin", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_SKIN")); break;
        }
        // Chance is a fraction: 0.0125 becomes "1.25%", with at most three decimals. Zero or less
        // counts as unknown.
        DropRateText.Text = find.Chance > 0 ? (find.Chance * 100).ToString("0.###", Lang.Notation) + "%" : "?";
        DropRateText.Color = Interface.Palette[find.IsLucky ? "amberD" : "ink"];
    }

    /// <summary>Words in place of a thing.</summary>
    public void SetText(string message)
    {
        Show(isMessage: true);
        MsgText.Text = message;
    }

    void SetText(string frame, string icon, UIColor.Color color, string name) =>
        SetText(frame, Resources.Load<Sprite>(icon), UIColor.SetColorHtml(color, name), "");

    void SetText(string frame, Sprite? icon, string name, string about)
    {
        if (frame != "") Frame.Sprite = Resources.Load<Sprite>(frame);
        (Icon.Sprite, NameText.Text, DescText.Text) = (icon, UIColor.OnDark(name), about.TrimEnd('\n'));
        Name.Offset = Name.Offset with { Y = about == "" ? Alone : AboveWords };
    }

    void Show(bool isMessage)
    {
        Picture.Active = Name.Object.Active = DescText.Object.Active = DropRateText.Object.Active = !isMessage;
        MsgText.Object.Active = isMessage;
    }
}
