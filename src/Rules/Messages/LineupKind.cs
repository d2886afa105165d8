namespace Fablemarch.Rules;

/// <summary>Numbers of the battle modes that have their own lineups. They are sent and stored.</summary>
public static class LineupKind
{
    public const int Friendly = 0, World = 1, League = 2, Defence = 3, Summon = 4, Conquest = 5, Competition = 6,
        Plug = 7;

    /// <summary>
    /// The player can edit the lineups of this number of kinds: of all before <see cref="Competition"/>.
    /// </summary>
    public const int EditableKinds = Competition;
}
