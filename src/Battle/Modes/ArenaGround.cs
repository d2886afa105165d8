namespace Fablemarch.Battle;

/// <summary>
/// Selects the picture that is shown as the ground of a round arena. Several kinds of battle share one scene with
/// different grounds.
/// </summary>
static class ArenaGround
{
    /// <summary>Shows a picture as the ground of the arena.</summary>
    /// <param name="stage">Name of the picture, for example "ruins:2".</param>
    public static void Show(Loop loop, string stage)
    {
        // Null if the scene shows only a picture, as the loading screen does.
        if (loop.Scenes.Current.GetBelow<StageView>() is not { } ground) return;
        ground.Stage = loop.Assets.Load<Stage>(stage);
        if (ground.Stage is not { Breakable.Count: > 0 } place) return;
        var ruins = new SceneObject("DestructionObjects", loop.Scenes.Find("map"));
        foreach (var breakable in place.Breakable) Place(breakable, ruins);
    }

    static void Place(Breakable one, SceneObject ruins)
    {
        var thing = Resources.Load<SceneObject>("battle/core/ruin")!.Copy(ruins);
        thing.Get<Figure>()!.Model = ruins.Loop.Assets.Load<Model>(one.Figure);
        thing.Transform.LocalPosition = one.At;
        thing.Transform.LocalEuler = new(0, one.Turn, 0);
        thing.Transform.LocalScale = new(one.Size);
        thing.Active = true;
    }
}
