/*
 * Requests a player's banner and lineup for the weekly ranking given by id.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class BannerWeeklyRewardInfo : RewardBannerHandler
{
    public static void Request(string nickname, int id, Action<BannerWeeklyRewardInfo>? callback) =>
        Ask(new { nickname, id }, callback);
}
