/*
 * A row shows either a drop, through SetData, or a plain message, through the public SetText. Both
 * first call Show, which swaps the two sets of widgets, so a row can be filled again with the
 * other content. SetData chooses frame, icon and texts by the kind of drop, and each of its cases
 * ends in a private SetText overload that writes them to the widgets.
 */
namespace Fablemarch.Lobby;

/// <summary>Row in a list of drops: the reward, what it does, and its chance.</summary>
public sealed class DropItem : Widget
{
    const float OffsetWithText = -10; // Vertical position of the name if a description stands below it.
    const float OffsetWithoutText = -27; // Vertical position of the name without a description.

    /// <summary>Backgrounds of items, by rank.</summary>
    public List<Sprite> Backgrounds { get; set; } = [];

    public required SceneObject Picture { get; set; }
    public required Image Frame { get; set; }

    /// <summary>Shows the colour of a spray.</summary>
    public required Image Paint { get; set; }

    public required Image Icon { get; set; }
    public required Rect Name { get; set; }
    public required Label NameText { get; set; }
    public required Label DescText { get; set; }
    public required Label DropRateText { get; set; }
    public required Label MsgText { get; set; }

    /// <summary>
    /// Hides the paint first, because only the spray case turns it on and a row used before could
    /// still show it. The chance is written after the switch, as it doesn't depend on the kind.
    /// </summary>
    public void SetData(DropChance chance)
    {
        Show(isMessage: false);
        Paint.Object.Active = false;
        switch (chance.Kind)
        {
            case DropKind.Mod when ModScript.GET(chance.Id) is { } mod:
                SetText("cell/empty", mod.GetImage(), mod.GetNameWithColor(), mod.GetBuffStrings());
                break;
            case DropKind.Item when ItemScript.GET(chance.Id) is { } item:
                // The empty frame name tells SetText to leave the frame alone, since the next line
                // takes it from Backgrounds. That list needs an entry at the number of each item
                // rank.
                SetText("", item.GetImage(), item.GetNameWithColor(), item.GetAbilityText(separation: false));
                Frame.Sprite = Backgrounds[(int)item.Rank];
                break;
            case DropKind.Spray when SprayScript.GET(chance.Id) is { } spray:
                SetText("cell/normal", spray.GetRankIcon(), spray.GetColorNameWithRankColor(), "");
                Paint.Object.Active = true;
                Paint.Color = spray.NewColor;
                break;
            case DropKind.SuperItem:
                // Id isn't looked up as an item here but inserted into the text.
                SetText("cell/super", "etc/item3", UIColor.Color.RANK_SUPER, Lang.Format("RANK_SUPER_ITEM", chance.Id));
                break;
            case DropKind.Hero: SetText("cell/normal", "etc/icon_hero", UIColor.Color.NORMAL, Lang.MSG("HERO")); break;
            case DropKind.Skin: SetText("cell/rare", "nav/skin", UIColor.Color.BLUE, Lang.MSG("RARE_SKIN")); break;
            case DropKind.LegendaryMod:
                SetText("cell/legendary", "etc/mod2", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_MOD"));
                break;
            case DropKind.LegendaryItem:
                SetText("cell/legendary", "etc/item2", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_ITEM"));
                break;
            case DropKind.LegendarySkin:
                SetText("cell/legendary", "nav/skin", UIColor.Color.YELLOW, Lang.MSG("LEGENDARY_SKIN"));
                break;
        }
        // Chance is a fraction: 0.0125 becomes 1.25 and is shown with a percent sign, with three
        // decimals at most. A chance of 0 or less is shown as a question mark.
        DropRateText.Text = chance.Chance > 0
            ? (chance.Chance * 100).ToString("0.###", Lang.Notation) + Lang.PERCENT
            : "?";
        DropRateText.Color = Interface.Palette[chance.IsLucky ? "amberD" : "ink"];
    }

    /// <summary>Shows a message instead of a drop.</summary>
    public void SetText(string message)
    {
        Show(isMessage: true);
        MsgText.Text = message;
    }

    /// <summary>
    /// For drops that stand for a whole group instead of one script: loads the icon by its path and
    /// colours the name. Without a description, the name gets the lower position.
    /// </summary>
    void SetText(string frame, string icon, UIColor.Color color, string name) =>
        SetText(frame, Resources.Load<Sprite>(icon), UIColor.SetColorHtml(color, name), "");

    void SetText(string frame, Sprite? icon, string name, string about)
    {
        if (frame != "") Frame.Sprite = Resources.Load<Sprite>(frame);
        Icon.Sprite = icon;
        NameText.Text = UIColor.OnDark(name);
        DescText.Text = about.TrimEnd('\n');
        // Only Y changes; the horizontal offset stays as it was laid out.
        Name.Offset = Name.Offset with { Y = about == "" ? OffsetWithoutText : OffsetWithText };
    }

    void Show(bool isMessage)
    {
        Picture.Active = Name.Object.Active = DescText.Object.Active = DropRateText.Object.Active = !isMessage;
        MsgText.Object.Active = isMessage;
    }
}
