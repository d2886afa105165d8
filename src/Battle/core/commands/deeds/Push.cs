/*
 * Turns a push into four command parameters and back, checking count and ranges.
 */
namespace Fablemarch.Game;

/// <summary>Who charges pushes a unit along: <see cref="Command.Type.commandPlayPush"/>.</summary>
public readonly record struct Push(Vector3 Way, float Distance)
{
    const float Farthest = 100;

    public static implicit operator Parameters(Push push) => [push.Way.X, push.Way.Y, push.Way.Z, push.Distance];

    /// <summary>
    /// Way fills indexes 0 to 2, so the distance, 0 to 100, is at 3.
    /// </summary>
    public static Push Read(Parameters said)
    {
        said.Expect(4);
        return new(said.Way(0), said.Float(3, 0, Farthest));
    }
}
