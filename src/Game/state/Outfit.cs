namespace Fablemarch.Game;

/// <summary>How a hero looks wherever he stands: in his costume and dye, with the weapon that he carries.</summary>
public readonly record struct Outfit(HeroData Hero, SkinScript? Skin, SprayScript? Spray, ItemScript? Item)
{
    /// <summary>What he has on.</summary>
    public static Outfit From(HeroData hero) => new(hero, hero.activeSkinScript, hero.activeSprayScript, hero.Item);

    /// <summary>What he tries on, or else has on.</summary>
    public static Outfit Tried(HeroData hero) => new(hero, hero.previewSkinScript, hero.previewSprayScript, hero.Item);

    /// <summary>A costume is a figure of its own.</summary>
    public string Figure => Skin?.GetFace() ?? Hero.UNIT_SCRIPT.template;

    /// <summary>Gives that figure the rest. A legendary costume keeps the weapon that belongs to it.</summary>
    public void ApplyTo(SceneObject body)
    {
        if (body.Get<Figure>() is { } figure) figure.Material = figure.Material with { Dye = Spray?.NewColor ?? default };
        if (Item == null) return;
        ItemTransfromScript.EQUIP_ITEM(body, Hero.ID, Item, ItemTransfromScript.Part.Auto, IsChangeItem: Skin?.Rank != UIDefine.RANK.LEGENDARY);
        ItemEffectTransfromScript.SET_EFFECT_SKIN(body, Skin?.ID ?? 0, Item.GetItemEffectIndex());
    }

    /// <summary>The same for whoever stands in a picture or a place that sees one layer alone, perhaps after somebody else.</summary>
    public void Show(SceneObject body)
    {
        HandAttachments.RestoreDefault(body);
        ApplyTo(body);
        body.SetLayerBelow(body.Layer);
    }
}
