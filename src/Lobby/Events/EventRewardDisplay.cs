namespace Fablemarch.Lobby;

/// <summary>Shows event rewards as an icon with a number.</summary>
public static class EventRewardDisplay
{
    static readonly IReadOnlyList<string> ranks = ["Normal", "RARE", "LEGENDARY", "SUPER"];

    static readonly IReadOnlyList<string> sprays = ["etc/icon_spray", "etc/icon_spray_rare",
        "etc/icon_spray_legendary"];

    /// <summary>
    /// Shows one reward of an event, which can have several parts, in the cells of a row. The place says which of the
    /// event's rewards it is. Each cell needs the children "Icon" and "Amount".
    /// </summary>
    public static void Show(Layout row, EVENT_KIND kind, int place, bool isGrey = false) =>
        row.Show(EventRewardScript.GET_LIST(kind, place), (cell, reward) => Show(cell, reward, isGrey));

    public static void Show(SceneObject cell, EventReward reward, bool isGrey = false)
    {
        var icon = cell.Part<Image>("Icon");
        (icon.Sprite, icon.Grey) = (Resources.Load<Sprite>(Picture(reward)), isGrey);
        cell.Part<Label>("Amount").Text = reward.Count == 1 && reward.Kind is "mod" or "item" or "spray"
            ? ""
            : reward.Count.ToString("#,##0", Lang.Notation);
    }

    /// <summary>
    /// Name of the reward for use in a sentence. Includes the rank if any thing of that rank can be given, and the
    /// number if it isn't 1.
    /// </summary>
    public static string NameOf(EventReward reward)
    {
        string name = reward.Kind == "mod" && ModScript.GET(reward.Thing) is { } mod
            ? mod.name
            : Lang.MSG(reward.Kind.ToUpperInvariant());
        if (reward.Kind is "mod" or "item" or "spray" && reward.Thing == 0)
            name = $"{name} ({Lang.MSG(ranks[reward.Rank])})";
        return reward.Count == 1 ? name : UIDefine.TEXT_WITH_COUNT(name, reward.Count);
    }

    static string Picture(EventReward reward) => reward.Kind switch
    {
        "gold" => "etc/gold_big",
        "chip" => "etc/chip_big",
        "ball" => "etc/ball_normal",
        "ball_super" => "etc/ball_super",
        "mod" when reward.Thing > 0 => $"mod/mod_{ModScript.GET(reward.Thing)?.ImageID}",
        "spray" => sprays[reward.Rank],
        _ => $"etc/{reward.Kind}{reward.Rank}",
    };
}
