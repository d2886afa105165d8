using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Table row: a hero.</summary>
/// <param name="Item">ID of the item that the hero has from the beginning.</param>
/// <param name="Feature">The hero's role, such as healer or tank.</param>
/// <param name="Pattern">Which enemies the hero attacks first.</param>
/// <param name="Chain">Position in a chain attack, from 1; 0 for none.</param>
/// <param name="IsSpecial">Whether only an event brings the hero.</param>
sealed record HeroRow(int Race, int Item, int Sex, int Feature, int Pattern, int Chain, bool IsSpecial)
{
    public static HeroRow Read(TableReader row) => new(row.Int("race"), row.Int("default_item"), row.Int("sex"),
        row.Int("feature"), row.Int("pattern_id"), row.Int("chain_kind"), row.Int("special_drop") > 0);
}
