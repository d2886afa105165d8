using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Draws rewards in such a way that one of the player's heroes can carry his first weapon. Otherwise a new player could
/// do nothing with it.
/// </summary>
static class FirstWeapon
{
    /// <summary>
    /// Draws a reward. If that is a weapon for none of the player's heroes, and he has no other one in stock, he gets
    /// another weapon of the same rank from the same list, if it contains one for them.
    /// </summary>
    public static DropChance Pick(GameContent content, Account account, IReadOnlyList<DropChance> chances, Random dice)
    {
        var drawn = DropRates.Pick(chances, dice.NextDouble());
        if (drawn.Kind != DropKind.Item || account.Items.Count > 0 || IsForHeroes(drawn)) return drawn;
        int rank = content.Items[drawn.Id].Rank;
        DropChance[] others = [.. chances.Where(chance =>
            chance.Kind == DropKind.Item && content.Items[chance.Id].Rank == rank && IsForHeroes(chance))];
        return others.Length > 0 ? others[dice.Next(others.Length)] : drawn;

        bool IsForHeroes(DropChance weapon)
        {
            var users = content.ItemKinds[content.Items[weapon.Id].Kind];
            return account.Heroes.Exists(hero => users.Contains(hero.id));
        }
    }
}
