namespace Fablemarch.Battle;

/// <summary>A unit begins an attack or a skill: <see cref="BattleCommand.Type.commandPlaySkill0"/> and its like.</summary>
/// <param name="Target">An id, also "0" for nobody.</param>
/// <param name="Roll">Decides whether he shouts; plain attacks alone have one.</param>
public readonly record struct SkillCommand(Vector3 From, string Target, int? Roll = null)
{
    public static implicit operator CommandParameters(SkillCommand use) =>
        use.Roll is { } roll ? [use.From.X, use.From.Y, use.From.Z, use.Target, roll] : [use.From.X, use.From.Y, use.From.Z, use.Target];

    public static SkillCommand Read(CommandParameters said, bool isAttack)
    {
        said.Expect(isAttack ? 5 : 4);
        return new(said.Place(0), said.Text(3), isAttack ? said.Int(4, 0, 99) : null);
    }
}
