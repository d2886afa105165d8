namespace Fablemarch.Rules;

/// <summary>What a player has and how far he is. Game and server each tell it of their own account, so that both judge alike.</summary>
public interface IPlayerInventory
{
    /// <summary>So many tales must have been told again at a level before it counts for the player.</summary>
    const int StagesForLevel = 10;

    int Gold { get; }
    int Chip { get; }
    int BallSuper { get; }

    /// <summary>The bond with all heroes.</summary>
    int Exp { get; }

    bool HasHero(int id);

    /// <summary>Whether the hero is here whose costume it is.</summary>
    bool HasHeroForSkin(int skin);

    bool HasCleared(int stage);

    /// <summary>Whether enough tales were told again at that level, from 1.</summary>
    bool HasClearedChallenge(int level);

    int CountMod(int id);
    int CountItem(int id);
    int CountSpray(int id);

    // Different ones of a rank, however many there are of each.
    int GetModRankCount(int rank);
    int GetSprayRankCount(int rank);
    int GetSkinRankCount(int rank);

    /// <param name="grade">0 for any; only legendary ones and better have one.</param>
    int GetItemRankGradeCount(int rank, int grade);
}
