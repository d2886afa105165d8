/*
 * Requests the weekly ranking given by id, with the player's own place.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class WeeklyRewardInfo : RewardInfoHandler
{
    public static void Request(int id, Action<WeeklyRewardInfo>? callback) => Ask(new { id }, callback);
}
