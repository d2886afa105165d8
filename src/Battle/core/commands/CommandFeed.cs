namespace Fablemarch.Game;

/// <summary>Records that wait to be applied, in their order.</summary>
public abstract class CommandFeed : ICommandManager
{
    protected List<CommandPacket> commandPacket { get; } = [];

    /// <summary>The next one to apply.</summary>
    protected int updateStartIndex { get; private set; }

    public void updateCommand(Command.KIND kind)
    {
        while (updateStartIndex < commandPacket.Count && commandPacket[updateStartIndex].kind == (int)kind) Apply(null);
    }

    public void updateCommand(int frameCount)
    {
        while (updateStartIndex < commandPacket.Count && commandPacket[updateStartIndex].frameCount <= frameCount)
            Apply(CommandManager.Instance.getTarget(commandPacket[updateStartIndex].target));
    }

    void Apply(SceneObject? unit)
    {
        var packet = commandPacket[updateStartIndex++];
        try
        {
            CommandManager.Instance.doSend(unit, (Command.Type)packet.command, Parameters.Read(packet.parameter));
        }
        catch (FormatException wrong) // Receivers read before they act, so nothing has happened yet.
        {
            Loop.Current.Log.Warn($"A battle record was left out, {(Command.Type)packet.command} of {packet.target}: {wrong.Message}");
        }
    }
}
