/*
 * Turns the reply to a finished exploration into rewards, books them on the account and opens the
 * popup that shows them.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>What somebody brought home from a ramble: it goes into the bag, and is shown in a little book or in three.</summary>
static class Homecoming
{
    public static void Reveal(HeroData hero, HeroExplorationEnd reply)
    {
        PopupRewardItem.Reward[] rewards =
        [
            .. Books(PopupReward.ResourceType.chip, reply.r_chip),
            .. Books(PopupReward.ResourceType.mod, reply.r_mod),
            .. Books(PopupReward.ResourceType.item, reply.r_item),
            .. Books(PopupReward.ResourceType.spray, reply.r_spray),
        ];
        // Mixes the kinds, which were gathered in a fixed order: chips, bookmarks, items, sprays.
        Mathfx.Shuffle(rewards);
        var (user, record) = (UserData.Instance, UserRecord.Instance);
        // The note holds the hero's ID and a 1 for a single reward, else an 8, so hero 12 with
        // three rewards gives "12,8".
        user.IncResouce(RecordManager.Place.Exploration, reply.Rewards(), $"{hero.ID},{(rewards.Length == 1 ? 1 : 8)}", true);
        // Comes after the increase, so that the totals from the reply are written last.
        user.SetResources(reply.t_gold, reply.t_chip, reply.t_ball, reply.t_ball_super);
        record.UpdateExplorationCount((int)hero.UNIT_SCRIPT.race);
        PopupReward.OPEN(null, PopupReward.OpenKind.exploration, PopupReward.OpenType.NormalOpen, "", rewards, () => RecordManager.Instance.SaveData(RecordData.Kind.New), null);
    }

    /// <summary>
    /// Zeros and negatives are blanks: [0, 7, 7] gives two rewards of 7, each with a count of 1.
    /// </summary>
    static IEnumerable<PopupRewardItem.Reward> Books(PopupReward.ResourceType type, int[] values) =>
        values.Where(value => value > 0).Select(value => PopupRewardItem.GET_REWARD(type, value, 1));
}
