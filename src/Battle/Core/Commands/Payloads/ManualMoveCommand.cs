namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that lets a super monster walk in a straight line:
/// <see cref="BattleCommand.Type.commandManualMove"/>.
/// </summary>
/// <param name="Time">Duration in seconds.</param>
public readonly record struct ManualMoveCommand(Vector3 From, Vector3 Way, float Time)
{
    // Longest duration of a walk that Read accepts. A longer one means that the command is damaged.
    const float MaxAcceptedSeconds = 300;

    public static implicit operator CommandParameters(ManualMoveCommand move) =>
        [move.From.X, move.From.Y, move.From.Z, move.Way.X, move.Way.Y, move.Way.Z, move.Time];

    public static ManualMoveCommand Read(CommandParameters said)
    {
        said.Expect(7);
        return new(said.Place(0), said.Direction(3), said.Float(6, 0, MaxAcceptedSeconds));
    }
}
