namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the commands that start an attack or skill: <see cref="BattleCommand.Type.commandPlaySkill0"/> and
/// similar ones.
/// </summary>
/// <param name="Target">ID of the target. "0" also stands for no target.</param>
/// <param name="Roll">Random number that decides whether the unit shouts. Only for normal attacks.</param>
public readonly record struct SkillCommand(Vector3 From, string Target, int? Roll = null)
{
    public static implicit operator CommandParameters(SkillCommand use) =>
        use.Roll is { } roll
            ? [use.From.X, use.From.Y, use.From.Z, use.Target, roll]
            : [use.From.X, use.From.Y, use.From.Z, use.Target];

    public static SkillCommand Read(CommandParameters said, bool isAttack)
    {
        said.Expect(isAttack ? 5 : 4);
        return new(said.Place(0), said.Text(3), isAttack ? said.Int(4, 0, 99) : null);
    }
}
