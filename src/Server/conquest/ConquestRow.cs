using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A place on the map of a march together.</summary>
/// <param name="Kind">What kind of battle waits there.</param>
/// <param name="Stage">The one that is told again there.</param>
/// <param name="Faces">Who is shown on the map; at a colossal's place that is he.</param>
sealed record ConquestRow(int Kind, int Stage, int[] Faces)
{
    const int Bridge = 3, Colossal = 4, Hidden = 6;

    /// <summary>Its waves begin with that round of Drumrock's bridge.</summary>
    const int FirstRound = 6;

    public bool IsHidden => Kind == Hidden;

    /// <summary>So many finish it.</summary>
    public int Wins => ConquestRanks.WinsFor(Kind);

    public bool IsWon(BattleLog log) => Kind is Bridge or Colossal ? log.ChainAttack is ["1", ..] : log.IsWon;

    /// <summary>Whether everybody who waits there was beaten.</summary>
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
