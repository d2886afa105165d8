namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that gives a unit a passive buff from a skill or mod: <see
/// cref="BattleCommand.Type.commandAddPassiveBuff"/>.
/// </summary>
/// <param name="Giver">ID of the unit that gives the buff, or "null".</param>
/// <param name="Index">Index of the skill or mod. <paramref name="BuffIndex"/> is the index of the buff in it.</param>
public readonly record struct AddPassiveBuffCommand(string Giver, int Buff, bool IsFirstStart, IBuff.BUFF_ADD_TYPE From,
    int Index, int BuffIndex)
{
    public static implicit operator CommandParameters(AddPassiveBuffCommand gift) =>
        [gift.Giver, gift.Buff, gift.IsFirstStart, (int)gift.From, gift.Index, gift.BuffIndex];

    public static AddPassiveBuffCommand Read(CommandParameters said)
    {
        said.Expect(6);
        var from = (IBuff.BUFF_ADD_TYPE)said.Int(3);
        if (from is not (IBuff.BUFF_ADD_TYPE.PASSIVE or IBuff.BUFF_ADD_TYPE.MOD))
            throw new FormatException($"{from} is no way to add a passive buff");
        return new(said.Text(0), said.Int(1), said.Flag(2), from, said.Int(4), said.Int(5));
    }
}
