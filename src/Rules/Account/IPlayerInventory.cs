namespace Fablemarch.Rules;

/// <summary>
/// Possessions and progress of a player. Game and server both implement it for their own account data, so that they
/// apply the same rules.
/// </summary>
public interface IPlayerInventory
{
    /// <summary>
    /// How many stages must be completed at a challenge level until the player has reached that level.
    /// </summary>
    const int StagesForLevel = 10;

    int Gold { get; }
    int Chip { get; }
    int BallSuper { get; }

    /// <summary>Sync points, which the player earns in battles. They raise a level that all heroes share.</summary>
    int Exp { get; }

    bool HasHero(int id);

    /// <summary>Whether the player has the hero who can wear this skin.</summary>
    bool HasHeroForSkin(int skin);

    bool HasCleared(int stage);

    /// <summary>Whether the player has reached a challenge level (from 1) by completing enough stages at it.</summary>
    bool HasClearedChallenge(int level);

    int CountMod(int id);
    int CountItem(int id);
    int CountSpray(int id);

    // The following methods count the different items or mods of a rank; further copies of the same one don't count.
    int GetModRankCount(int rank);
    int GetSprayRankCount(int rank);
    int GetSkinRankCount(int rank);

    /// <summary>Number of items of a rank and grade that the player owns.</summary>
    /// <param name="grade">0 for any grade. Only legendary and super items have grades.</param>
    int GetItemRankGradeCount(int rank, int grade);
}
