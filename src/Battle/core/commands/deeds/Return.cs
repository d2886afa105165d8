namespace Fablemarch.Game;

/// <summary>A unit that has fallen comes back: <see cref="Command.Type.commandRevival"/>.</summary>
/// <param name="Helper">Whose buff it is, by his id.</param>
/// <param name="IsSupport">A friend's, not its own.</param>
/// <param name="Percent">Of its hit points.</param>
public readonly record struct Return(string Helper, bool IsSupport, float Percent)
{
    const float Most = 1000;

    public static implicit operator Parameters(Return back) => [back.Helper, back.IsSupport, back.Percent];

    public static Return Read(Parameters said)
    {
        said.Expect(3);
        return new(said.Text(0), said.Flag(1), said.Float(2, 0, Most));
    }
}
