namespace Fablemarch.Server;

/// <summary>Hit points of a unit: the base value and the growth with each rank.</summary>
/// <param name="Growth">Hit points that each rank adds.</param>
/// <param name="Rank">The rank at which it stands on the pages of a tale.</param>
sealed record UnitHealth(float Base, float Growth, int Rank)
{
    /// <summary>Returns the hit points at a rank.</summary>
    /// <param name="rank">The rank that the battle gives it; null for its own.</param>
    public float At(int? rank = null) => Math.Max(1, Base + Growth * (rank ?? Rank));
}
