/*
 * Requests a player's banner and lineup for the monthly ranking given by id.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class BannerMonthlyRewardInfo : RewardBannerHandler
{
    public static void Request(string nickname, int id, Action<BannerMonthlyRewardInfo>? callback) =>
        Ask(new { nickname, id }, callback);
}
