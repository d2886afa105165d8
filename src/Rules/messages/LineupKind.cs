namespace Fablemarch.Rules;

/// <summary>For which battles five are set out: so their lineups are numbered wherever they are kept.</summary>
public static class LineupKind
{
    public const int Friendly = 0, World = 1, League = 2, Defence = 3, Summon = 4, Conquest = 5, Competition = 6, Plug = 7;
}
