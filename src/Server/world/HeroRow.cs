namespace Fablemarch.Server;

/// <param name="Item">What it carries from the beginning.</param>
sealed record HeroRow(int Race, int Item);
