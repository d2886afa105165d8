namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that gives a unit an active buff: <see cref="BattleCommand.Type.commandAddActiveBuff"/>.
/// </summary>
/// <param name="Giver">ID of the unit that gives the buff, or "null".</param>
/// <param name="IsLoop">Whether the buff lasts as long as the skill that gives it.</param>
/// <param name="IsForAllParts">Whether all parts of a super monster get the buff.</param>
/// <param name="IsInteraction">Whether the buff comes from an interaction object.</param>
public readonly record struct AddActiveBuffCommand(string Giver, int Buff, bool IsLoop, bool IsForAllParts,
    bool IsInteraction)
{
    public static implicit operator CommandParameters(AddActiveBuffCommand gift) =>
        [gift.Giver, gift.Buff, gift.IsLoop, gift.IsForAllParts, gift.IsInteraction];

    public static AddActiveBuffCommand Read(CommandParameters said)
    {
        said.Expect(5);
        return new(said.Text(0), said.Int(1), said.Flag(2), said.Flag(3), said.Flag(4));
    }
}
