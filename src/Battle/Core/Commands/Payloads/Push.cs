namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that pushes a unit out of the way of a charging one:
/// <see cref="BattleCommand.Type.commandPlayPush"/>.
/// </summary>
public readonly record struct Push(Vector3 Direction, float Distance)
{
    // Largest distance of a push that Read accepts. A larger one means that the command is damaged.
    const float MaxAcceptedDistance = 100;

    public static implicit operator CommandParameters(Push push) =>
        [push.Direction.X, push.Direction.Y, push.Direction.Z, push.Distance];

    public static Push Read(CommandParameters said)
    {
        said.Expect(4);
        return new(said.Direction(0), said.Float(3, 0, MaxAcceptedDistance));
    }
}
