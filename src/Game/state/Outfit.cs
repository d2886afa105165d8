namespace Fablemarch.Game;

/// <summary>Appearance of a hero: skin, spray and item.</summary>
public readonly record struct Outfit(HeroData Hero, SkinScript? Skin, SprayScript? Spray, ItemScript? Item)
{
    /// <summary>The appearance that the hero has.</summary>
    public static Outfit From(HeroData hero) => new(hero, hero.activeSkinScript, hero.activeSprayScript, hero.Item);

    /// <summary>The appearance with a previewed skin or spray, if there is one.</summary>
    public static Outfit Tried(HeroData hero) => new(hero, hero.previewSkinScript, hero.previewSprayScript, hero.Item);

    /// <summary>Name of the figure. A skin has a figure of its own.</summary>
    public string Figure => Skin?.GetFace() ?? Hero.UNIT_SCRIPT.template;

    /// <summary>Applies spray and item to a figure. A legendary skin keeps its own weapon.</summary>
    public void ApplyTo(SceneObject body)
    {
        if (body.Get<Figure>() is { } figure) figure.Material = figure.Material with { Dye = Spray?.NewColor ?? default };
        if (Item == null) return;
        ItemTransfromScript.EQUIP_ITEM(body, Hero.ID, Item, ItemTransfromScript.Part.Auto, IsChangeItem: Skin?.Rank != UIDefine.RANK.LEGENDARY);
        ItemEffectTransfromScript.SET_EFFECT_SKIN(body, Skin?.ID ?? 0, Item.GetItemEffectIndex());
    }

    /// <summary>
    /// Applies the appearance to a figure that may have shown another hero before. All parts get the figure's layer, because some cameras see only
    /// one.
    /// </summary>
    public void Show(SceneObject body)
    {
        HandAttachments.RestoreDefault(body);
        ApplyTo(body);
        body.SetLayerBelow(body.Layer);
    }
}
