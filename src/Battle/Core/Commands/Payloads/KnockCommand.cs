namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the commands that knock a unit back or down: <see cref="BattleCommand.Type.commandPlayKnockBack"/>,
/// <see cref="BattleCommand.Type.commandPlayKnockDown"/>.
/// </summary>
/// <param name="By">ID of the attacker.</param>
/// <param name="Direction">Position of the attacker, in spite of its name. The unit moves away from it.</param>
/// <param name="Distance">0 for the default distance.</param>
public readonly record struct KnockCommand(string By, Vector3 From, Vector3 Direction, float Distance)
{
    // Largest distance of a knock-back that Read accepts. A larger one means that the command is damaged.
    const float MaxAcceptedDistance = 100;

    public static implicit operator CommandParameters(KnockCommand knock) =>
        [knock.By, knock.From.X, knock.From.Y, knock.From.Z, knock.Direction.X, knock.Direction.Y, knock.Direction.Z,
            knock.Distance];

    public static KnockCommand Read(CommandParameters said)
    {
        said.Expect(8);
        return new(said.Text(0), said.Place(1), said.Place(4), said.Float(7, 0, MaxAcceptedDistance));
    }
}
