namespace Fablemarch.Battle;

/// <summary>A unit gets an active buff: <see cref="BattleCommand.Type.commandAddActiveBuff"/>.</summary>
/// <param name="Giver">His id, or "null".</param>
/// <param name="IsLoop">It lasts as long as the skill that gives it.</param>
/// <param name="IsForAllParts">Of a giant monster.</param>
/// <param name="IsInteraction">It comes from something on the map.</param>
public readonly record struct AddActiveBuffCommand(string Giver, int Buff, bool IsLoop, bool IsForAllParts, bool IsInteraction)
{
    public static implicit operator CommandParameters(AddActiveBuffCommand gift) =>
        [gift.Giver, gift.Buff, gift.IsLoop, gift.IsForAllParts, gift.IsInteraction];

    public static AddActiveBuffCommand Read(CommandParameters said)
    {
        said.Expect(5);
        return new(said.Text(0), said.Int(1), said.Flag(2), said.Flag(3), said.Flag(4));
    }
}
