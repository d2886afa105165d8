namespace Fablemarch.Battle;

/// <summary>
/// Card for a buff that the player can buy between two rounds of a defence. Shows face and health of the hero who would
/// get the buff.
/// </summary>
public sealed class DefenceBuffCard : Component
{
    const float BarLength = 114; // Length of the health bar at full health, in interface units.
    const float BarHeight = 10;
    const float LowHealth = 0.35f; // Share of the hero's health below which the bar warns.

    public required Label SelectTitle { get; set; }
    public required Label SelectPoint { get; set; }
    public required SceneObject Price { get; set; }
    public required Label SelectDesc { get; set; }

    /// <summary>Label that says that the buff lasts for a round. Hidden for buffs that work at once.</summary>
    public required SceneObject Lasts { get; set; }

    /// <summary>Light paper over the description of a card that the player can't afford.</summary>
    public required SceneObject Pale { get; set; }

    public required Portrait SelectHeroFace { get; set; }

    /// <summary>Coloured background of the card. The colour shows the kind of buff.</summary>
    public required Image Disc { get; set; }
    public required Image BuffImage { get; set; }
    public required SceneObject hpBar { get; set; }

    /// <summary>Filled part of the health bar.</summary>
    public required Image Fill { get; set; }

    public Sprite? goodSprite { get; set; }
    public Sprite? warnSprite { get; set; }

    [NotCopied]
    public DefenceBuffScript? buff { get; private set; }

    Button Button => Object.Get<Button>()!;

    public void setBuff(DefenceBuffScript card)
    {
        Write(card, 1);
        SelectPoint.Text = Digits.Text(card.point);
        SelectPoint.Color = Palette[DefenceManager.Instance.buffPoint < card.point ? "redD" : "ink"];
    }

    /// <summary>Shows the card as the one with which the player buys nothing.</summary>
    public void setNoneBuff()
    {
        if (DefenceBuffScript.GET(0) is { } none) Write(none, 4);
        SelectPoint.Object.Active = Price.Active = false;
    }

    /// <summary>Shows the hero who gets the buff, and his health.</summary>
    /// <param name="face">Name of the face. Empty to hide face and health.</param>
    public void setHeroFace(string face, int current, int most)
    {
        SelectHeroFace.Object.Active = hpBar.Active = face != "";
        if (face == "") return;
        SelectHeroFace.Figure = face;
        float share = Math.Clamp((float)current / most, 0, 1);
        Fill.Rect.Size = new(BarLength * share, BarHeight);
        Fill.Sprite = share < LowHealth ? warnSprite : goodSprite;
    }

    public void buttonEnabled(bool on) => Button.Usable = on;

    /// <summary>
    /// Sets whether the player has enough points for the card. If not, it is pale and can't be selected.
    /// </summary>
    public void SetAffordable(bool isAffordable) =>
        (Button.Usable, Pale.Active) = (isAffordable, !isAffordable);

    Palette Palette => Interface.Get(Loop).Palette;

    void Write(DefenceBuffScript card, int other)
    {
        buff = card;
        (SelectTitle.Text, SelectDesc.Text) = (card.name, card.desc);
        Button.Purpose = DefenceManager.Instance.round; // Clicks on the last card must not buy the next one.
        Lasts.Active = card.type == DefenceBuffScript.Type.UNTIL_NEXT_ROUND;
        int sort = card.sort == DefenceBuffScript.Sort.NONE ? other : (int)card.sort;
        Disc.Sprite = Resources.Load<Sprite>($"icons/green/disc_{sort}");
        BuffImage.Sprite = Resources.Load<Sprite>($"icons/green/card_{card.id}");
    }
}
