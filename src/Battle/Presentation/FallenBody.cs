namespace Fablemarch.Battle;

/// <summary>
/// Body of a hero who has fallen during the fight. The hero itself has already left the field, so that it can be
/// revived. The body lies there for a moment, and folds up like a page.
/// </summary>
public sealed class FallenBody : Component
{
    const float LyingSeconds = 0.6f, FoldingSeconds = 0.35f;

    Figure figure = null!;
    float age;

    /// <summary>
    /// Whether the last hero falls. The camera is so near that it would cut off other bodies, for seconds, because time
    /// passes slowly.
    /// </summary>
    static bool IsLastFall => BattleContext.Controller?.Ending.LastHero != null;

    /// <summary>Shows the body in the last pose of the hero. The battle itself isn't changed.</summary>
    /// <param name="fall">Clip that the hero has played to its end.</param>
    public static void Show(Figure hero, string fall)
    {
        if (!hero.Loop.View.HasWindow || IsLastFall || hero.Model is not { } model) return;
        var place = hero.Transform;
        var body = new SceneObject("Body", hero.Object.Parent) { Active = false, Layer = hero.Object.Layer };
        (body.Transform.Position, body.Transform.Rotation) = (place.Position, place.Rotation);
        body.Transform.LocalScale = place.LocalScale;
        var figure = body.Add<FallenBody>().figure = body.Add<Figure>();
        figure.Model = model;
        figure.Size = hero.Size;
        figure.Material = hero.Material;
        figure.OutlineColor = hero.OutlineColor;
        figure.DepthBias = hero.DepthBias;
        figure.ShowsFace = hero.ShowsFace;
        figure.Side = hero.Side;
        figure.Heading = hero.Heading;
        figure.PoseOffset = hero.PoseOffset;
        foreach (var child in hero.Object.Children)
            if (child.Get<BoneAttachment>() != null) child.Copy().SetParent(body, keepPlace: false);
        var player = body.Add<ClipPlayer>();
        body.Active = true;
        if (player.Play(fall) is not { } pose) return;
        (pose.Wrap, pose.Time) = (Wrap.Hold, pose.Length);
    }

    protected override void OnFrame()
    {
        age += Clock.Delta;
        float folded = Math.Clamp((age - LyingSeconds) / FoldingSeconds, 0, 1);
        figure.PoseOffset = figure.PoseOffset with { Stretch = -folded * folded };
        figure.ShadowDepth = 1 - folded;
        if (folded == 1 || IsLastFall) Object.Destroy();
    }
}
