namespace Fablemarch.Battle;

/// <summary>
/// Parameters of the command that lets up to three heroes attack an enemy together: <see
/// cref="BattleCommand.Type.commandPlayChainAttack"/>.
/// </summary>
/// <param name="Pick">Random number, 0 or 1. Part of the log format, but without effect.</param>
/// <param name="Setting">1 to show the chain attack as a film, 0 to show its short form.</param>
/// <param name="IsForced">Whether a story scene has started it. Then the team keeps its own chain attack.</param>
public readonly record struct ChainAttackCommand(ChainAttackCommand.UnitPosition First,
    ChainAttackCommand.UnitPosition Second, ChainAttackCommand.UnitPosition Finish,
    ChainAttackCommand.UnitPosition Target, int Pick, int Setting, bool IsForced)
{
    public static implicit operator CommandParameters(ChainAttackCommand call) =>
        [.. call.First.Said, .. call.Second.Said, .. call.Finish.Said, .. call.Target.Said, call.Pick, call.Setting,
            call.IsForced];

    public static ChainAttackCommand Read(CommandParameters said)
    {
        said.Expect(19);
        return new(UnitPosition.Read(said, 0), UnitPosition.Read(said, 4), UnitPosition.Read(said, 8),
            UnitPosition.Read(said, 12), said.Int(16, 0, 1), said.Int(17), said.Flag(18));
    }

    /// <summary>ID and position of one unit in the chain attack.</summary>
    public readonly record struct UnitPosition(string Id, Vector3 Place)
    {
        const string Nobody = "-1";

        public SceneObject? Unit => Id == Nobody ? null : CommandManager.Instance.getTarget(Id);

        internal CommandParameters Said => [Id, Place.X, Place.Y, Place.Z];

        public static UnitPosition Of(SceneObject? unit) =>
            unit == null ? new(Nobody, default) : new(unit.Get<CommandName>()!.id, unit.Transform.Position);

        internal static UnitPosition Read(CommandParameters said, int at) => new(said.Text(at), said.Place(at + 1));
    }
}
