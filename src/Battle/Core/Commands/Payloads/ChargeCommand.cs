namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that lets a unit charge through its enemies, or pulls it: <see
/// cref="BattleCommand.Type.commandChargeAttack"/>.
/// </summary>
/// <param name="Time">Duration in seconds.</param>
/// <param name="IsDuringCollision">Whether it hits enemies on its way, not only at the end.</param>
/// <param name="IsCheckCollision">Whether it hits enemies at all.</param>
/// <param name="IsPulling">Whether another unit pulls it.</param>
public readonly record struct ChargeCommand(float Time, Vector3 Direction, Vector3 From, bool IsDuringCollision,
    bool IsCheckCollision, bool IsPulling)
{
    // Longest duration of a charge that Read accepts. A longer one means that the command is damaged.
    const float MaxAcceptedSeconds = 60;

    public static implicit operator CommandParameters(ChargeCommand charge) =>
    [
        charge.Time,
        charge.Direction.X, charge.Direction.Y, charge.Direction.Z,
        charge.From.X, charge.From.Y, charge.From.Z,
        CommandParameter.Bit(charge.IsDuringCollision),
        CommandParameter.Bit(charge.IsCheckCollision),
        CommandParameter.Bit(charge.IsPulling),
    ];

    public static ChargeCommand Read(CommandParameters said)
    {
        said.Expect(10);
        return new(said.Float(0, 0, MaxAcceptedSeconds), said.Direction(1), said.Place(4), said.Flag(7), said.Flag(8),
            said.Flag(9));
    }
}
