namespace Fablemarch.Lobby;

/// <summary>Names of the figures that show the six guides, the characters who give weekly missions.</summary>
static class GuideFigures
{
    static readonly IReadOnlyList<string> figures = ["tallow", "marigold", "rubadub", "saffron", "colophon", "bobbin"];

    public static string Of(WorldMissionScript.Npc npc) => figures.ElementAtOrDefault((int)npc - 1) ?? "";
}
