using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A place on the map of a conquest, where heroes fight a certain kind of battle.</summary>
/// <param name="Kind">The kind of battle there.</param>
/// <param name="Stage">The stage whose challenge is fought there.</param>
/// <param name="Faces">Unit IDs that the map shows. At a Summon place the first is the monster.</param>
sealed record ConquestRow(int Kind, int Stage, int[] Faces)
{
    const int Defence = 3, Summon = 4, HiddenStage = 6; // Values of Kind.

    /// <summary>Defence round whose enemies must all be beaten in the log of a fight at a Defence place.</summary>
    const int CheckedRound = 6;

    public bool IsHidden => Kind == HiddenStage;

    /// <summary>Number of victories that complete the place.</summary>
    public int Wins => ConquestRanks.WinsFor(Kind);

    public bool IsWon(BattleLog log) => Kind is Defence or Summon ? log.EndRecord is ["1", ..] : log.IsWon;

    /// <summary>Adds the limits of this place's kind of battle to a fight.</summary>
    /// <param name="rank">Difficulty of the conquest.</param>
    /// <param name="before">Health of the boss before the fight as the game has reported it, see
    /// <see cref="PaidConquest.Left"/>.</param>
    /// <param name="after">The same after the fight.</param>
    public FinishedBattle WithLimits(FinishedBattle fight, GameContent content, int rank, int[] before, int[] after)
    {
        if (Kind == Defence) return fight with { Shortest = BattleLimits.ShortestConquestDefence };
        if (Kind != Summon)
            return fight with
            {
                Shortest = BattleLimits.ShortestStage,
                EnemyHealth = content.HealthOf(content.Stages[Stage], ChallengeOf(content),
                    ConquestRanks.EnemyRanks[rank]) * ConquestRanks.EnemyStrength[rank],
            };
        int whole =
            (int)(content.HealthOf(Faces[0], ConquestRanks.EnemyRanks[rank]) / ConquestRanks.SuperMonsterDivisor);
        int lost = Core(before) - (fight.IsWon ? 0 : Core(after));
        return fight with { IsSummon = true,
            Shortest = Math.Max(fight.IsWon ? BattleLimits.ShortestDuel : 0, BattleLimits.ShortestSummon(lost)) };

        // The list begins with the progress. The core and the parts follow.
        int Core(int[] health) => health.Length > 1 ? Math.Clamp(health[1], 0, whole) : whole;
    }

    /// <summary>Whether the log shows that all enemies of the place were defeated.</summary>
    public bool IsFought(GameContent content, BattleLog log)
    {
        if (Kind == Defence) return content.WarIsland.FoesOf(CheckedRound).IsSubsetOf(log.FallenEnemies);
        if (Kind == Summon) return log.FallenEnemies.Contains(Faces[0]);
        var stage = content.Stages[Stage];
        int page = ChallengeOf(content);
        return content.EnemiesOf(stage, page).IsSubsetOf(log.Units)
            && content.Bystanders(stage, page).IsSupersetOf(log.RemainingEnemies);
    }

    int ChallengeOf(GameContent content) => content.Stages[Stage].PageAt(level: 1);
}
