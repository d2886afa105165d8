namespace Fablemarch.Battle;

/// <summary>
/// Part that has broken off a super monster. It flies to the side, falls to the ground, lies there and dissolves.
/// </summary>
public sealed class BrokenPart : Component
{
    const float LyingSeconds = 1.6f, DissolvingSeconds = 0.7f;

    Figure figure = null!;
    string piece = "";
    Vector3 place, speed;
    Quaternion start;
    float turn, lying;

    /// <summary>Returns the way on the ground that a part flies from a place until it lies.</summary>
    /// <param name="monster">Place of the monster from which the part falls off.</param>
    public static Vector3 FindWay(Vector3 from, Vector3 monster)
    {
        const float Aside = 3.5f, TowardsPlayer = 2.7f; // Metres.
        return new(from.X < monster.X ? -Aside : Aside, 0, IsBehind(from, monster) ? TowardsPlayer : -TowardsPlayer);
    }

    /// <summary>
    /// Whether a part breaks off behind a monster. It then flies away from the player, because it would hide the
    /// monster's face on the way to the front.
    /// </summary>
    static bool IsBehind(Vector3 part, Vector3 monster) => part.Z > monster.Z;

    /// <summary>Lets a piece of a monster's figure fall off. The monster's own piece isn't changed.</summary>
    public static void Show(Figure monster, string piece)
    {
        const float Upwards = 5, Aside = 2.6f, TowardsPlayer = 2; // First speed in metres per second.
        if (!monster.Loop.View.HasWindow || monster.Model is not { } model) return;
        var part = new SceneObject("Broken part", monster.Object.Parent) { Active = false, Layer = monster.Object.Layer }
            .Add<BrokenPart>();
        var figure = part.figure = part.Object.Add<Figure>();
        // While it tumbles, it doesn't turn its face to the player as a monster does.
        (part.piece, part.start) = (piece, Angles.Yaw(monster.FindDrawnTurn() * (180 / MathF.PI)));
        (figure.Model, figure.Size) = (model, monster.Size);
        figure.Shadow = false;
        foreach (var other in model.Pieces)
            if (other.Name != piece) figure.SetPieceHidden(other.Name, aside: true);
        part.Transform.LocalScale = monster.Transform.LocalScale;
        part.place = monster.MeasurePiece(piece).Middle;
        var middle = monster.Transform.Position;
        float side = part.place.X < middle.X ? -1 : 1;
        part.speed = new(side * Aside, Upwards, IsBehind(part.place, middle) ? TowardsPlayer : -TowardsPlayer);
        part.Object.Active = true;
        part.Place();
    }

    protected override void OnFrame()
    {
        const float Gravity = 14, Bounce = 0.3f; // Metres per second squared; share of the speed after a bounce.
        const float TurnsPerSecond = 0.35f, LeastSpeed = 1.2f;
        // The part already falls during the slow motion, in which the camera shows it.
        float seconds = Clock.Scale > 0 ? Clock.RealDelta : 0;
        if (lying > 0)
        {
            lying += seconds;
            float gone = (lying - LyingSeconds) / DissolvingSeconds;
            if (gone >= 1) Object.Destroy();
            else if (gone > 0) figure.Material = figure.Material with { Burn = gone };
            return;
        }
        place += speed * seconds;
        speed.Y -= Gravity * seconds;
        turn -= MathF.Sign(speed.X) * TurnsPerSecond * MathF.Tau * seconds;
        float below = Place();
        if (below <= 0 || speed.Y > 0) return;
        place.Y += below;
        Place();
        ShowDust();
        speed *= new Vector3(0.5f, -Bounce, 0.5f);
        if (speed.Y < LeastSpeed) lying = seconds;
    }

    void ShowDust()
    {
        var template = Resources.Load<SceneObject>("fx_land");
        if (ObjectPool.Instance.doInstantiate(template, place with { Y = 0 }, Quaternion.Identity) is { } dust)
            ObjectPool.Instance.doDestroy(dust, template!.Get<FxEffect>()!._totalTime);
    }

    /// <summary>
    /// Moves the figure so that its only visible piece is at its place. Returns how deep this is in the ground.
    /// </summary>
    float Place()
    {
        Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, turn) * start;
        var (middle, lowest) = figure.MeasurePiece(piece);
        var offset = place - middle;
        Transform.Position += offset;
        return -(lowest + offset.Y);
    }
}
