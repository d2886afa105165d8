/*
 * Requests the monthly ranking given by id, with the player's own place.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class MonthlyRewardInfo : RewardInfoHandler
{
    public static void Request(int id, Action<MonthlyRewardInfo>? callback) => Ask(new { id }, callback);
}
