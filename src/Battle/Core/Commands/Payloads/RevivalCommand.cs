namespace Fablemarch.Battle;

/// <summary>Parameters of the command that revives a unit: <see cref="BattleCommand.Type.commandRevival"/>.</summary>
/// <param name="Helper">ID of the unit whose buff revives it, or "null".</param>
/// <param name="IsSupport">Whether the buff belongs to another unit of the team.</param>
/// <param name="Percent">Health after the revival, in percent.</param>
public readonly record struct RevivalCommand(string Helper, bool IsSupport, float Percent)
{
    // Largest health after a revival that Read accepts. More means that the command is damaged.
    const float MaxAcceptedHealthPercent = 1000;

    public static implicit operator CommandParameters(RevivalCommand back) =>
        [back.Helper, back.IsSupport, back.Percent];

    public static RevivalCommand Read(CommandParameters said)
    {
        said.Expect(3);
        return new(said.Text(0), said.Flag(1), said.Float(2, 0, MaxAcceptedHealthPercent));
    }
}
