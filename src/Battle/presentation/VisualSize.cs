namespace Fablemarch.Battle;

/// <summary>How much room a unit takes in the picture, in units of the world. Nothing that decides
/// a battle may ask: without a window it is only guessed.</summary>
/// <param name="Girth">From its middle to its side.</param>
/// <param name="Height">To the top of its hat.</param>
public readonly record struct VisualSize(float Girth, float Height)
{
    static Vector2 Usual => new(0.6f, 1.9f);

    public static VisualSize Of(SceneObject unit)
    {
        if (unit.Get<Figure>() is not { Model: { } model } figure) return new(Usual.X, Usual.Y);
        // PERF: a fight that nobody sees builds no meshes.
        var body = (unit.Loop.View.HasWindow ? model.Body : Usual) * figure.Size * unit.Transform.LocalScale.Y;
        return new(body.X, body.Y);
    }
}
