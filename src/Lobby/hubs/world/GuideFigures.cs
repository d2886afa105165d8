namespace Fablemarch.Lobby;

/// <summary>Names of the figures of the six guides.</summary>
static class GuideFigures
{
    static readonly IReadOnlyList<string> figures = ["tallow", "marigold", "rubadub", "saffron", "colophon", "bobbin"];

    public static string Of(WorldMissionScript.Npc npc) => figures.ElementAtOrDefault((int)npc - 1) ?? "";
}
