namespace Fablemarch.Game;

/// <summary>
/// Attaches weapons to the hands of a figure. The nodes for them are created when they are first needed.
/// </summary>
public static class HandAttachments
{
    public static SceneObject? Find(SceneObject hero, string name)
    {
        string? bone = name switch
        {
            ItemTransfromScript.RIGHT_HAND_BONE => "heldR",
            ItemTransfromScript.LEFT_HAND_BONE => "heldL",
            _ => null,
        };
        if (bone == null || hero.Get<Figure>()?.Model?.HasBone(bone) != true) return null;
        var hand = new SceneObject(name, hero);
        hand.ResetTransform();
        hand.Add<BoneAttachment>().Bone = bone;
        return hand;
    }

    /// <summary>Attaches a weapon to a hand, and hides what the figure's own model holds there.</summary>
    public static void Take(SceneObject hero, SceneObject hand, SceneObject weapon)
    {
        if (hand.Get<BoneAttachment>() is not { } attachment) return;
        var shown = new List<Figure>();
        weapon.CollectBelow(shown, hiddenToo: true);
        foreach (var figure in shown) figure.BoneAttachment = attachment;
        var glows = new List<GlowEffect>();
        weapon.CollectBelow(glows, hiddenToo: true);
        var ownColor = shown.Select(figure => figure.Model!.Glow).FirstOrDefault(color => color != null);
        foreach (var glow in glows)
        {
            glow.Reach = shown.Max(figure => figure.Model!.Height);
            glow.Color = ownColor ?? glow.Color;
        }
        hero.Get<Figure>()!.SetPieceHidden(attachment.Bone, aside: true);
    }

    /// <summary>
    /// Removes all attached weapons, then hides (true) or shows (false) what the figure's own model holds in its hands.
    /// </summary>
    public static void LayDown(SceneObject hero, bool isDown)
    {
        RestoreDefault(hero);
        foreach (string bone in (ReadOnlySpan<string>)["heldR", "heldL"])
            hero.Get<Figure>()!.SetPieceHidden(bone, isDown);
    }

    /// <summary>Removes all attached weapons, and shows again what the figure's own model holds in its hands.</summary>
    public static void RestoreDefault(SceneObject hero)
    {
        if (hero.Get<Figure>() is not { } figure) return;
        foreach (var hand in hero.Children)
        {
            if (hand.Get<BoneAttachment>() is not { } attachment) continue;
            foreach (var held in hand.Children) held.Destroy();
            figure.SetPieceHidden(attachment.Bone, aside: false);
        }
    }
}
