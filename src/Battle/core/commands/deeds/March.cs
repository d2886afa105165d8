/*
 * Turns a march into seven command parameters and back, refusing a wrong count or range.
 */
namespace Fablemarch.Game;

/// <summary>A unit sets out: <see cref="Command.Type.commandMoveTarget"/>.</summary>
public readonly record struct March(float Speed, Vector3 To, Vector3 From)
{
    const float Fastest = 1000;

    public static implicit operator Parameters(March march) => [march.Speed, march.To.X, march.To.Y, march.To.Z, march.From.X, march.From.Y, march.From.Z];

    /// <summary>
    /// Indexes follow the writing order above: speed 0, To 1 to 3, From 4 to 6.
    /// </summary>
    public static March Read(Parameters said)
    {
        said.Expect(7);
        return new(said.Float(0, 0, Fastest), said.Place(1), said.Place(4));
    }
}
