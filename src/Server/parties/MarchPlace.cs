using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A place on the map of a march together.</summary>
/// <param name="Kind">What kind of battle waits there.</param>
/// <param name="Tale">The one that is told again there.</param>
/// <param name="Faces">Who is shown on the map; at a colossal's place that is he.</param>
sealed record MarchPlace(int Kind, int Tale, int[] Faces)
{
    const int Bridge = 3, Colossal = 4, Hidden = 6;

    /// <summary>Its waves begin with that round of Drumrock's bridge.</summary>
    const int FirstRound = 6;

    public bool IsHidden => Kind == Hidden;

    /// <summary>So many finish it.</summary>
    public int Wins => MarchClasses.WinsFor(Kind);

    public bool IsWon(BattleLog log) => Kind is Bridge or Colossal ? log.Ending is ["1", ..] : log.IsWon;

    /// <summary>Whether everybody who waits there was beaten.</summary>
    public bool IsFought(World world, BattleLog log) => Kind switch
    {
        Bridge => world.Drumrock.FoesOf(FirstRound).IsSubsetOf(log.Beaten),
        Colossal => log.Beaten.Contains(Faces[0]),
        _ => world.Stages[Tale] is var tale
            && tale.PageAt(level: 1) is var page
            && world.Foes(tale, page).IsSubsetOf(log.Units)
            && world.Bystanders(tale, page).IsSupersetOf(log.Standing),
    };
}
