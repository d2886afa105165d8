namespace Fablemarch.Server;

/// <summary>Table row: a skin.</summary>
/// <param name="Hero">ID of the hero who can wear it.</param>
/// <param name="IsSpecial">Whether it can be neither bought nor drawn.</param>
sealed record SkinRow(int Hero, int Rank, bool IsSpecial);
