namespace Fablemarch.Battle;

/// <summary>Records that wait to be applied, in their order.</summary>
public abstract class CommandQueue : ICommandManager
{
    /// <summary>In hundredths of a second: so much earlier may a unit begin here than where it was recorded.</summary>
    const int Early = 300;

    const string FirstStart = "True";

    protected List<CommandPacket> commandPacket { get; } = [];

    /// <summary>The next one to apply.</summary>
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

    /// <summary>Applies what is due up to the last passive buff that this unit gave or got as it began to fight, and those of them
    /// that are not due yet: its health is filled by them.</summary>
    public void BringPassives(SceneObject beginner, int frameCount)
    {
        string id = beginner.Get<CommandName>()!.id;
        int end = updateStartIndex;
        for (int i = end; i < commandPacket.Count && commandPacket[i].frameCount <= frameCount; i++)
            if (IsOfBeginner(commandPacket[i])) end = i + 1;
        while (updateStartIndex < end) ApplyNext();
        for (int i = end; i < commandPacket.Count && commandPacket[i].frameCount <= frameCount + Early; i++)
        {
            if (!IsOfBeginner(commandPacket[i]) || commandPacket[i].parameter is not [_, _, FirstStart, ..] || !HasBegun(commandPacket[i].target)) continue;
            var packet = commandPacket[i];
            commandPacket.RemoveAt(i--);
            Apply(packet);
        }

        bool IsOfBeginner(CommandPacket packet) =>
            packet is { command: (int)Command.Type.commandAddPassiveBuff, parameter: [var giver, ..] }
            && (giver == id
                || packet.target == id && HasBegun(giver)); // Who begins after it gives after it.

        static bool HasBegun(string unit) => CommandManager.Instance.getTarget(unit)?.Get<StageAIHandler>()?.isAIStart != false;
    }

    void ApplyNext() => Apply(commandPacket[updateStartIndex++]);

    static void Apply(CommandPacket packet)
    {
        var unit = packet.kind == (int)Command.KIND.GAME_PLAY ? CommandManager.Instance.getTarget(packet.target) : null;
        try
        {
            CommandManager.Instance.doSend(unit, (Command.Type)packet.command, CommandParameters.Read(packet.parameter));
        }
        catch (FormatException wrong) // Receivers read before they act, so nothing has happened yet.
        {
            Loop.Current.Log.Warn($"A battle record was left out, {(Command.Type)packet.command} of {packet.target}: {wrong.Message}");
        }
    }
}
