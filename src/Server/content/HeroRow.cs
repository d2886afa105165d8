namespace Fablemarch.Server;

/// <param name="Item">What it carries from the beginning.</param>
/// <param name="Feature">What it is good for: healer, shield and so on.</param>
/// <param name="Pattern">Whom it goes for.</param>
/// <param name="Chain">Its place in a three-part ending, from 1; 0 for none.</param>
/// <param name="IsSpecial">Only an event brings him.</param>
sealed record HeroRow(int Race, int Item, int Sex, int Feature, int Pattern, int Chain, bool IsSpecial);
