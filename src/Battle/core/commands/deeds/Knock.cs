namespace Fablemarch.Game;

/// <summary>A unit is thrown back or down: <see cref="Command.Type.commandPlayKnockBack"/>, <see cref="Command.Type.commandPlayKnockDown"/>.</summary>
/// <param name="By">Who does it, by his id.</param>
/// <param name="Away">From this point.</param>
/// <param name="Distance">0 for the usual one.</param>
public readonly record struct Knock(string By, Vector3 From, Vector3 Away, float Distance)
{
    const float Farthest = 100;

    public static implicit operator Parameters(Knock knock) =>
        [knock.By, knock.From.X, knock.From.Y, knock.From.Z, knock.Away.X, knock.Away.Y, knock.Away.Z, knock.Distance];

    public static Knock Read(Parameters said)
    {
        said.Expect(8);
        return new(said.Text(0), said.Place(1), said.Place(4), said.Float(7, 0, Farthest));
    }
}
