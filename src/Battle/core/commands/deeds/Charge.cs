namespace Fablemarch.Game;

/// <summary>A unit runs through its enemies, or is dragged: <see cref="Command.Type.commandChargeAttack"/>.</summary>
/// <param name="Time">In seconds.</param>
/// <param name="IsDuringCollision">It strikes on its way, not only at the end.</param>
/// <param name="IsCheckCollision">It strikes at all.</param>
/// <param name="IsPulling">Against its will.</param>
public readonly record struct Charge(float Time, Vector3 Way, Vector3 From, bool IsDuringCollision, bool IsCheckCollision, bool IsPulling)
{
    const float Longest = 60;

    public static implicit operator Parameters(Charge charge) =>
    [
        charge.Time, charge.Way.X, charge.Way.Y, charge.Way.Z, charge.From.X, charge.From.Y, charge.From.Z,
        Parameter.Bit(charge.IsDuringCollision), Parameter.Bit(charge.IsCheckCollision), Parameter.Bit(charge.IsPulling),
    ];

    public static Charge Read(Parameters said)
    {
        said.Expect(10);
        return new(said.Float(0, 0, Longest), said.Way(1), said.Place(4), said.Flag(7), said.Flag(8), said.Flag(9));
    }
}
