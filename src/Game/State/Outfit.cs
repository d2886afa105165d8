namespace Fablemarch.Game;

/// <summary>Look of a hero: his skin, spray (colour) and item (weapon).</summary>
public readonly record struct Outfit(HeroData Hero, SkinScript? Skin, SprayScript? Spray, ItemScript? Item)
{
    /// <summary>The hero's real look, without previews.</summary>
    public static Outfit From(HeroData hero) => new(hero, hero.activeSkinScript, hero.activeSprayScript, hero.Item);

    /// <summary>The hero's look with a skin or spray that the player is previewing, if there is one.</summary>
    public static Outfit Tried(HeroData hero) => new(hero, hero.previewSkinScript, hero.PreviewSprayScript, hero.Item);

    /// <summary>Name of the 3D figure for this look. Each skin has its own figure.</summary>
    public string Figure => Skin?.GetFace() ?? Hero.UNIT_SCRIPT.template;

    /// <summary>
    /// Applies the spray and the item to a figure object. A figure with a legendary skin keeps its own weapon.
    /// </summary>
    public void ApplyTo(SceneObject body)
    {
        if (body.Get<Figure>() is { } figure)
            figure.Material = figure.Material with { Dye = Spray?.NewColor ?? default };
        if (Item == null) return;
        ItemTransfromScript.EQUIP_ITEM(body, Hero.ID, Item, ItemTransfromScript.Part.Auto,
            IsChangeItem: Skin?.Rank != UIDefine.RANK.LEGENDARY);
        ItemEffectTransfromScript.SET_EFFECT_SKIN(body, Skin?.ID ?? 0, Item.GetItemEffectIndex());
    }

    /// <summary>
    /// Applies the look to a figure object that may have shown another hero before. All parts get the figure's render
    /// layer, because some cameras show only one layer.
    /// </summary>
    public void Show(SceneObject body)
    {
        HandAttachments.RestoreDefault(body);
        ApplyTo(body);
        body.SetLayerBelow(body.Layer);
    }
}
