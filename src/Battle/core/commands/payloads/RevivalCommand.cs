namespace Fablemarch.Battle;

/// <summary>A unit that has fallen comes back: <see cref="BattleCommand.Type.commandRevival"/>.</summary>
/// <param name="Helper">Whose buff it is, by his id.</param>
/// <param name="IsSupport">A friend's, not its own.</param>
/// <param name="Percent">Of its hit points.</param>
public readonly record struct RevivalCommand(string Helper, bool IsSupport, float Percent)
{
    const float Most = 1000;

    public static implicit operator CommandParameters(RevivalCommand back) => [back.Helper, back.IsSupport, back.Percent];

    public static RevivalCommand Read(CommandParameters said)
    {
        said.Expect(3);
        return new(said.Text(0), said.Flag(1), said.Float(2, 0, Most));
    }
}
