namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that lets a hero enter or leave the battle:
/// <see cref="BattleCommand.Type.commandChangeHero"/>.
/// </summary>
/// <param name="Place">Position where the hero enters.</param>
public readonly record struct ChangeHeroCommand(string Hero, bool IsIn, Vector3 Place)
{
    public static implicit operator CommandParameters(ChangeHeroCommand change) =>
        [change.Hero, CommandParameter.Bit(change.IsIn), change.Place.X, change.Place.Y, change.Place.Z];

    public static ChangeHeroCommand Read(CommandParameters said)
    {
        said.Expect(5);
        return new(said.Text(0), said.Flag(1), said.Place(2));
    }
}
