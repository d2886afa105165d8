namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that lets a unit walk to a position: <see cref="BattleCommand.Type.commandMoveTarget"/>.
/// </summary>
public readonly record struct MoveCommand(float Speed, Vector3 To, Vector3 From)
{
    // Highest speed that Read accepts, in metres a second. A higher one means that the command is damaged.
    const float MaxAcceptedSpeed = 1000;

    public static implicit operator CommandParameters(MoveCommand command) =>
        [command.Speed, command.To.X, command.To.Y, command.To.Z, command.From.X, command.From.Y, command.From.Z];

    public static MoveCommand Read(CommandParameters said)
    {
        said.Expect(7);
        return new(said.Float(0, 0, MaxAcceptedSpeed), said.Place(1), said.Place(4));
    }
}
