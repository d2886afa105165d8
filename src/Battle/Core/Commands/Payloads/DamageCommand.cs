namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that reduces a unit's health: <see cref="BattleCommand.Type.commandDoDamageEvent"/>.
/// </summary>
/// <param name="Attacker">ID of the attacker.</param>
/// <param name="IsSkill">Whether a skill has caused it, not a normal attack.</param>
/// <param name="IsPlain">Whether it has no further effects such as knocks, health drains and reflection.</param>
/// <param name="IsDown">Whether the unit was lying on the ground.</param>
/// <param name="IsChain">Whether it comes from a chain attack. Then it was held back until the film was over.</param>
public readonly record struct DamageCommand(string Attacker, int Damage, bool IsCritical = false, bool IsSkill = false,
    bool IsPlain = false, bool IsDown = false, bool IsChain = false)
{
    public static implicit operator CommandParameters(DamageCommand command) =>
    [
        command.Attacker, command.Damage, CommandParameter.Bit(command.IsCritical),
        CommandParameter.Bit(command.IsSkill),
        CommandParameter.Bit(command.IsPlain), CommandParameter.Bit(command.IsDown),
        CommandParameter.Bit(command.IsChain),
    ];

    public static DamageCommand Read(CommandParameters said)
    {
        said.Expect(7);
        return new(said.Text(0), said.Int(1, 1, int.MaxValue), said.Flag(2), said.Flag(3), said.Flag(4), said.Flag(5),
            said.Flag(6));
    }
}
