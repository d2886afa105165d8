namespace Fablemarch.Battle;

/// <summary>What is taken off a unit: <see cref="BattleCommand.Type.commandDoDamageEvent"/>.</summary>
/// <param name="Attacker">His id.</param>
/// <param name="IsSkill">Struck by a skill, not by a plain attack.</param>
/// <param name="IsPlain">Nothing follows from it: no knocks, no drains, no reflection.</param>
/// <param name="IsDown">It met somebody who was lying.</param>
/// <param name="IsChain">Held back until an ending was over.</param>
public readonly record struct DamageCommand(string Attacker, int Damage, bool IsCritical = false, bool IsSkill = false, bool IsPlain = false, bool IsDown = false,
    bool IsChain = false)
{
    public static implicit operator CommandParameters(DamageCommand command) =>
    [
        command.Attacker, command.Damage, CommandParameter.Bit(command.IsCritical), CommandParameter.Bit(command.IsSkill),
        CommandParameter.Bit(command.IsPlain), CommandParameter.Bit(command.IsDown), CommandParameter.Bit(command.IsChain),
    ];

    public static DamageCommand Read(CommandParameters said)
    {
        said.Expect(7);
        return new(said.Text(0), said.Int(1, 1, int.MaxValue), said.Flag(2), said.Flag(3), said.Flag(4), said.Flag(5), said.Flag(6));
    }
}
