using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

public sealed partial class PopupRewardItem
{
    /// <summary>What is in one book.</summary>
    /// <param name="value">The amount of money and balls; of anything else its number in the tables.</param>
    public sealed record Reward(ResourceType type, int value, int count = 1, BallOpen.UpgradeResult? HeroUpgradeResult = null)
    {
        public bool isSpecial => isSpecialCheck(type, value);
    }

    public static Reward GET_REWARD(ResourceType type, int value, int count, BallOpen.UpgradeResult? upgrade = null) => new(type, value, count, upgrade);

    /// <summary>Whether it comes in a golden book.</summary>
    public static bool isSpecialCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank is UIDefine.RANK.LEGENDARY or UIDefine.RANK.SUPER,
        ResourceType.item => ItemScript.GET(value)?.Rank >= UIDefine.RANK.LEGENDARY,
        ResourceType.skin => SkinScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.spray => SprayScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.hero or ResourceType.hero_upgrade => true,
        _ => false,
    };

    /// <summary>Whether everybody holds his breath before it opens.</summary>
    public static bool isSpecialDirectionCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank == UIDefine.RANK.SUPER,
        ResourceType.spray => false,
        _ => isSpecialCheck(type, value),
    };
}
