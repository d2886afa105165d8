namespace Fablemarch.Game;

/// <summary>A figure is one skin without nodes: its hands get one as soon as something is put into them.</summary>
public static class FigureHands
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
        hand.Add<Hold>().Bone = bone;
        return hand;
    }

    /// <summary>What the figure was drawn with gives way to a weapon in that hand.</summary>
    public static void Take(SceneObject hero, SceneObject hand, SceneObject weapon)
    {
        if (hand.Get<Hold>() is not { } hold) return;
        var shown = new List<Figure>();
        weapon.CollectBelow(shown, hiddenToo: true);
        foreach (var figure in shown) figure.Hold = hold;
        var glows = new List<GlowEffect>();
        weapon.CollectBelow(glows, hiddenToo: true);
        foreach (var glow in glows) glow.Reach = shown.Max(figure => figure.Model!.Height);
        hero.Get<Figure>()!.LayAside(hold.Bone, aside: true);
    }

    /// <summary>Empties both, or gives them back what the figure was drawn with.</summary>
    public static void LayDown(SceneObject hero, bool isDown)
    {
        TakeOwn(hero);
        foreach (string bone in (ReadOnlySpan<string>)["heldR", "heldL"]) hero.Get<Figure>()!.LayAside(bone, isDown);
    }

    /// <summary>Back to what it was drawn with.</summary>
    public static void TakeOwn(SceneObject hero)
    {
        if (hero.Get<Figure>() is not { } figure) return;
        foreach (var hand in hero.Children)
        {
            if (hand.Get<Hold>() is not { } hold) continue;
            foreach (var held in hand.Children) held.Destroy();
            figure.LayAside(hold.Bone, aside: false);
        }
    }
}
