namespace Fablemarch.Battle;

/// <summary>Removes rewards from a battle result that a hero has equipped on the result page.</summary>
static class EquippedRewardFilter
{
    public static void RemoveEquipped(ResultUIData result, int itemId, int modId)
    {
        if (itemId > 0) result.item_id = 0;
        if (modId > 0) result.mod_id = 0;
    }

    /// <summary>Removes an item or mod from the first result that contains it.</summary>
    public static void TakeFirst(List<ResultUIData> results, int itemId, int modId)
    {
        foreach (var result in results)
        {
            if (itemId > 0 && result.item_id == itemId) result.item_id = 0;
            else if (modId > 0 && result.mod_id == modId) result.mod_id = 0;
            else continue;
            return;
        }
    }

    /// <summary>Removes rewards that the player no longer owns.</summary>
    public static void RemoveMissing(ResultUIData result, int itemId, List<int> modIds)
    {
        if (itemId > 0 && !UserData.Instance.GetItemCount(itemId, out _)) result.item_id = 0;
        if (modIds.Contains(result.mod_id) && !UserData.Instance.GetModCount(result.mod_id, out _)) result.mod_id = 0;
    }

    public static void RemoveMissing(List<ResultUIData> results)
    {
        foreach (var same in results.Where(result => result.mod_id > 0).GroupBy(result => result.mod_id).ToList())
        {
            UserData.Instance.GetModCount(same.Key, out int owned);
            foreach (var result in same.SkipLast(owned)) result.mod_id = 0;
        }
    }
}
