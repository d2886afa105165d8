namespace Fablemarch.Lobby;

/// <summary>Turns the model of a live portrait when the player drags sideways across it.</summary>
public sealed class ModelRotate : Widget, IDrag
{
    /// <summary>Degrees by which the model turns for each unit that the pointer moves.</summary>
    public float Ratio { get; set; } = 0.7f;

    Figure? Hero => Object.Get<Portrait>()?.Model;

    bool IDrag.Wants(Vector2 way) => Hero != null && MathF.Abs(way.X) > MathF.Abs(way.Y);

    void IDrag.OnDrag(Pointer pointer)
    {
        if (Hero != null) Hero.Transform.Euler -= new Vector3(0, pointer.Moved.X * Ratio, 0);
    }
}
