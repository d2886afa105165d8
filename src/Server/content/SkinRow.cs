namespace Fablemarch.Server;

/// <param name="Hero">Whom it fits.</param>
/// <param name="IsSpecial">It cannot be bought or drawn.</param>
sealed record SkinRow(int Hero, int Rank, bool IsSpecial);
