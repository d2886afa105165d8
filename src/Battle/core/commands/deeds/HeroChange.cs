namespace Fablemarch.Game;

/// <summary>A hero comes into the fight or leaves it: <see cref="Command.Type.commandChangeHero"/>.</summary>
/// <param name="Place">Where he comes in.</param>
public readonly record struct HeroChange(string Hero, bool IsIn, Vector3 Place)
{
    public static implicit operator Parameters(HeroChange change) => [change.Hero, Parameter.Bit(change.IsIn), change.Place.X, change.Place.Y, change.Place.Z];

    public static HeroChange Read(Parameters said)
    {
        said.Expect(5);
        return new(said.Text(0), said.Flag(1), said.Place(2));
    }
}
