namespace Fablemarch.Rules;

/// <summary>Battle modes that have their own lineups. The numbers are sent and stored.</summary>
public static class LineupKind
{
    public const int Friendly = 0, World = 1, League = 2, Defence = 3, Summon = 4, Conquest = 5, Competition = 6, Plug = 7;
}
