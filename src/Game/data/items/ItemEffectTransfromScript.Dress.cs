/*
 * Hangs the glow effects of weapons and skins on a hero and picks the variant that shows.
 * SET_EFFECT_ITEM and SET_EFFECT_SKIN look up a record, whose Dress calls SET_EFFECT once for each
 * side. A hung effect carries a WornEffect with its side's tag, by which the next call finds and
 * removes it. The variants are children of a tagged node, and SET_ITEM_EFFECT_VISIBLE activates
 * the one at the given index.
 */
namespace Fablemarch.Game;

public sealed partial class ItemEffectTransfromScript
{
    const string LeftSide = "TagItemEffectL", RightSide = "TagItemEffectR";

    /// <summary>Shows the glow of a weapon's grade wherever the model has one.</summary>
    public static void SET_EFFECT_PUBLIC(SceneObject item, int itemEffectIndex)
    {
        foreach (string tag in (ReadOnlySpan<string>)[RightSide, LeftSide, "TagHeroEffectR", "TagHeroEffectL"])
            SET_ITEM_EFFECT_VISIBLE(item, tag, itemEffectIndex);
    }

    /// <summary>
    /// An index that no child has, such as -1, hides all variants; without the tagged node nothing
    /// changes.
    /// </summary>
    public static void SET_ITEM_EFFECT_VISIBLE(SceneObject item, string TagName, int itemEffectIndex)
    {
        if (FIND_BONE(item, TagName) is not { } tag) return;
        for (int i = 0; i < tag.Children.Count; i++) tag.Children[i].Active = i == itemEffectIndex;
    }

    public static void SET_EFFECT_ITEM(SceneObject hero, int itemId)
    {
        if (ItemTransfromScript.IS_PRIVATE_ITEM(itemId) && GET_ITEM(itemId) is { } record) record.Dress(hero, ItemScript.GET(itemId)!.GetItemEffectIndex());
    }

    public static void SET_EFFECT_SKIN(SceneObject hero, int skinId, int itemEffectIndex)
    {
        if (SkinScript.GET(skinId)?.Rank == UIDefine.RANK.LEGENDARY && GET_SKIN(skinId) is { } record) record.Dress(hero, itemEffectIndex);
    }

    /// <summary>Hangs an effect on a bone, in place of the one that the hero wore on that side.</summary>
    public static void SET_EFFECT(SceneObject hero, int effectIndex, string? boneName, string? effectName, string tagName, Vector3 position,
        Vector3 rotation, Vector3 scale)
    {
        var before = new List<WornEffect>();
        // Hidden effects count too, or one on an inactive part would stay beside the new one.
        hero.CollectBelow(before, hiddenToo: true);
        foreach (var worn in before.Where(worn => worn.Side == tagName)) worn.Object.DestroyNow();
        // Comes after the removal, so an empty name takes the old glow off and hangs nothing.
        if (string.IsNullOrEmpty(boneName) || string.IsNullOrEmpty(effectName)) return;
        // For a hand bone, FIND_BONE may fall back to FigureHands.Find, which creates the node:
        // this lookup can add a child to the hero.
        if (FIND_BONE(hero, boneName) is not { } bone || Resources.Load<SceneObject>(effectName) is not { } template) return;
        var effect = template.Copy(bone);
        effect.Add<WornEffect>().Side = tagName;
        (effect.Transform.LocalPosition, effect.Transform.LocalEuler, effect.Transform.LocalScale) = (position, rotation, scale);
        // Searches only inside the new copy, so the effect on the other side keeps its variant.
        SET_ITEM_EFFECT_VISIBLE(effect, tagName, effectIndex);
    }

    /// <summary>The first node of that name, the model's own included. Hidden parts do not count, but a model that is only being made ready does.</summary>
    public static SceneObject? FIND_BONE(SceneObject hero, string boneName) => Below(hero, boneName) ?? FigureHands.Find(hero, boneName);

    /// <summary>
    /// Goes depth first. The start node is compared even when inactive, but an inactive child is
    /// skipped with all beneath it.
    /// </summary>
    static SceneObject? Below(SceneObject node, string name)
    {
        if (node.Name == name) return node;
        foreach (var child in node.Children)
            if (child.Active && Below(child, name) is { } found) return found;
        return null;
    }

    void Dress(SceneObject hero, int effectIndex)
    {
        SET_EFFECT(hero, effectIndex, left_bone_name, left_effect_name, LeftSide, LeftPosition, LeftRotation, LeftScale);
        SET_EFFECT(hero, effectIndex, right_bone_name, right_effect_name, RightSide, RightPosition, RightRotation, RightScale);
    }
}
