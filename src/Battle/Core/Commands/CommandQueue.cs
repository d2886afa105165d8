namespace Fablemarch.Battle;

/// <summary>Base class for queues of recorded commands, which are applied in their order.</summary>
public abstract class CommandQueue : ICommandManager
{
    /// <summary>
    /// Largest time, in hundredths of a second, by which a unit may start to fight earlier in this game than in the
    /// recorded battle.
    /// </summary>
    const int MaxEarlyStart = 300;

    const string FirstStart = "True";

    protected List<CommandPacket> commandPacket { get; } = [];

    /// <summary>Index of the next command to apply.</summary>
    protected int updateStartIndex { get; private set; }

    public void updateCommand(Command.KIND kind)
    {
        while (updateStartIndex < commandPacket.Count && commandPacket[updateStartIndex].kind == (int)kind) ApplyNext();
    }

    public void updateCommand(int frameCount)
    {
        while (updateStartIndex < commandPacket.Count && commandPacket[updateStartIndex].frameCount <= frameCount)
            ApplyNext();
    }

    /// <summary>
    /// Applies the recorded passive buffs of a unit that starts to fight, even if they are due a little later. Its
    /// health depends on them.
    /// </summary>
    public void BringPassives(SceneObject beginner, int frameCount)
    {
        string id = beginner.Get<CommandName>()!.id;
        int end = updateStartIndex;
        for (int i = end; i < commandPacket.Count && commandPacket[i].frameCount <= frameCount; i++)
            if (IsOfBeginner(commandPacket[i])) end = i + 1;
        while (updateStartIndex < end) ApplyNext();
        for (int i = end; i < commandPacket.Count && commandPacket[i].frameCount <= frameCount + MaxEarlyStart; i++)
        {
            if (!IsOfBeginner(commandPacket[i]) || commandPacket[i].parameter is not [_, _, FirstStart, ..]
                || !HasBegun(commandPacket[i].target))
            {
                continue;
            }
            var packet = commandPacket[i];
            commandPacket.RemoveAt(i--);
            Apply(packet);
        }

        bool IsOfBeginner(CommandPacket packet) =>
            packet is { command: (int)Command.Type.commandAddPassiveBuff, parameter: [var giver, ..] }
            && (giver == id
                // A unit whose AI hasn't started gives its buffs when it starts.
                || packet.target == id && HasBegun(giver));

        static bool HasBegun(string unit) =>
            CommandManager.Instance.getTarget(unit)?.Get<StageAIHandler>()?.isAIStart != false;
    }

    /// <summary>Applies the next command.</summary>
    void ApplyNext() => Apply(commandPacket[updateStartIndex++]);

    static void Apply(CommandPacket packet)
    {
        var unit = packet.kind == (int)Command.KIND.GAME_PLAY ? CommandManager.Instance.getTarget(packet.target) : null;
        try
        {
            CommandManager.Instance.doSend(unit, (Command.Type)packet.command,
                CommandParameters.Read(packet.parameter));
        }
        catch (FormatException wrong) // Commands check all parameters before they act, so this one had no effect.
        {
            Loop.Current.Log.Warn(
                $"A battle record was left out, {(Command.Type)packet.command} of {packet.target}: {wrong.Message}");
        }
    }
}
