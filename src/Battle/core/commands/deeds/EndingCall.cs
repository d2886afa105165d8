namespace Fablemarch.Game;

/// <summary>Up to three heroes tell an enemy how his story ends: <see cref="Command.Type.commandPlayChainAttack"/>.</summary>
/// <param name="Pick">Chooses between two forms of the film.</param>
/// <param name="Setting">Of the player whose battle it is: whether he wants films.</param>
/// <param name="IsForced">By a story, which uses nobody's ending up.</param>
public readonly record struct EndingCall(EndingCall.Named First, EndingCall.Named Second, EndingCall.Named Finish, EndingCall.Named Target, int Pick,
    int Setting, bool IsForced)
{
    public static implicit operator Parameters(EndingCall call) =>
        [.. call.First.Said, .. call.Second.Said, .. call.Finish.Said, .. call.Target.Said, call.Pick, call.Setting, call.IsForced];

    public static EndingCall Read(Parameters said)
    {
        said.Expect(19);
        return new(Named.Read(said, 0), Named.Read(said, 4), Named.Read(said, 8), Named.Read(said, 12), said.Int(16, 0, 1), said.Int(17), said.Flag(18));
    }

    /// <summary>Somebody and where he stands.</summary>
    public readonly record struct Named(string Id, Vector3 Place)
    {
        const string Nobody = "-1";

        public SceneObject? Unit => Id == Nobody ? null : CommandManager.Instance.getTarget(Id);

        internal Parameters Said => [Id, Place.X, Place.Y, Place.Z];

        public static Named Of(SceneObject? unit) => unit == null ? new(Nobody, default) : new(unit.Get<CommandName>()!.id, unit.Transform.Position);

        internal static Named Read(Parameters said, int at) => new(said.Text(at), said.Place(at + 1));
    }
}
