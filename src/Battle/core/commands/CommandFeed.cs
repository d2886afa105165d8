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

    /// <summary>Applies what is due up to the last passive buff that this unit gave or got as it began to fight: its health is filled by them.</summary>
    public void BringPassives(SceneObject beginner, int frameCount)
    {
        string id = beginner.Get<CommandName>()!.id;
        int end = updateStartIndex;
        for (int i = end; i < commandPacket.Count && commandPacket[i].frameCount <= frameCount; i++)
            if (IsOfBeginner(commandPacket[i])) end = i + 1;
        while (updateStartIndex < end) Apply(CommandManager.Instance.getTarget(commandPacket[updateStartIndex].target));

        bool IsOfBeginner(CommandPacket packet) =>
            packet is { command: (int)Command.Type.commandAddPassiveBuff, parameter: [var giver, ..] }
            && (giver == id
                || packet.target == id
                    && CommandManager.Instance.getTarget(giver)?.Get<StageAIHandler>()?.isAIStart != false); // Who begins after it gives after it.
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
