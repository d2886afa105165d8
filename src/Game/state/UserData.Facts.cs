/*
 * Answers the questions of IBelongings from the player's data, through explicit implementations
 * that are reached only by way of that interface. A hero that isn't found counts as not owned.
 */
namespace Fablemarch.Game;

// What the rules ask of the player.
public sealed partial class UserData : IBelongings
{
    bool IBelongings.HasHero(int id) => HeroData.GET(id) is { IsOwn: true };

    /// <summary>
    /// Asks whether the player owns the hero the skin belongs to, not the skin itself.
    /// </summary>
    bool IBelongings.HasWearer(int skin) => SkinScript.GET(skin) is { HeroID: var hero } && HeroData.GET(hero) is { IsOwn: true };

    bool IBelongings.HasTold(int tale) => IsCompletedStage(tale);

    bool IBelongings.HasToldAgain(int level) => IsCompleteChallengeLevel(level);

    int IBelongings.CountMod(int id) => GetModCount(id, out int count) ? count : 0;

    int IBelongings.CountItem(int id) => GetItemCount(id, out int count) ? count : 0;

    int IBelongings.CountSpray(int id) => GetSprayCount(id, out int count) ? count : 0;
}
