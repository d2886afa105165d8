/*
 * Turns the reply to a finished exploration into one shuffled array of rewards and opens the
 * reward popup with it, handing over a callback that saves the records.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Shows the one or three rewards that a hero has brought back from an exploration.</summary>
static class ExplorationRewardReveal
{
    public static void Reveal(HeroExplorationEnd reply)
    {
        PopupRewardItem.Reward[] rewards =
        [
            .. CreateRewards(PopupReward.ResourceType.chip, reply.r_chip),
            .. CreateRewards(PopupReward.ResourceType.mod, reply.r_mod),
            .. CreateRewards(PopupReward.ResourceType.item, reply.r_item),
            .. CreateRewards(PopupReward.ResourceType.spray, reply.r_spray),
        ];
        // The array is built type by type, so without shuffling chips would come first and sprays
        // last.
        Mathfx.Shuffle(rewards);
        PopupReward.OPEN(null, PopupReward.OpenKind.exploration, PopupReward.OpenType.NormalOpen, "", rewards,
            () => RecordManager.Instance.SaveData(RecordData.Kind.New), null);
    }

    /// <summary>
    /// Values of 0 or below yield no reward, so [0, 7, 3] gives two.
    /// </summary>
    static IEnumerable<PopupRewardItem.Reward> CreateRewards(PopupReward.ResourceType type, int[] values) =>
        values.Where(value => value > 0).Select(value => PopupRewardItem.GET_REWARD(type, value, 1));
}
