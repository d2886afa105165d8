using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A place on the map of a conquest, where heroes fight a certain kind of battle.</summary>
/// <param name="Kind">The kind of battle there.</param>
/// <param name="Stage">The stage whose challenge is fought there.</param>
/// <param name="Faces">Unit IDs that the map shows. At a Summon place the first is the monster.</param>
sealed record ConquestRow(int Kind, int Stage, int[] Faces)
{
    const int Bridge = 3, Colossal = 4, HiddenStage = 6; // Kinds of conquest stages.

    /// <summary>The Defence round whose enemies appear in a Defence place.</summary>
    const int FirstRound = 6;

    public bool IsHidden => Kind == HiddenStage;

    /// <summary>Number of victories that complete the place.</summary>
    public int Wins => ConquestRanks.WinsFor(Kind);

    public bool IsWon(BattleLog log) => Kind is Bridge or Colossal ? log.EndRecord is ["1", ..] : log.IsWon;

    /// <summary>Whether the log shows that all enemies of the place were defeated.</summary>
    public bool IsFought(GameContent content, BattleLog log) => Kind switch
    {
        Bridge => content.WarIsland.FoesOf(FirstRound).IsSubsetOf(log.Beaten),
        Colossal => log.Beaten.Contains(Faces[0]),
        _ => content.Stages[Stage] is var stage
            && stage.PageAt(level: 1) is var page
            && content.EnemiesOf(stage, page).IsSubsetOf(log.Units)
            && content.Bystanders(stage, page).IsSupersetOf(log.Standing),
    };
}
