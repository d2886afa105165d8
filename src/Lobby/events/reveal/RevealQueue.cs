using static Fablemarch.Game.RecordManager;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Nobody just joins, and nothing just lies in the bag: whoever comes by letter, from the desk or as a guest steps into the light too, one
/// after the other. The device remembers what nobody has seen yet: whoever closes the game meanwhile is shown it when he is back.
/// </summary>
static class RevealQueue
{
    static List<Arrival>? unseen;
    static Action? afterwards;

    sealed record Arrival(OpenKind Kind, PopupRewardItem.Reward[] Cards);

    static string FileName => $"Unseen{SettingManager.Instance.GetUserCode()}.json";

    static List<Arrival> Unseen
    {
        get
        {
            if (unseen == null && !BackedUpTextFile.Read(FileName, static text => unseen = LocalJson.Read<List<Arrival>>(text))) unseen = [];
            return unseen!;
        }
    }

    /// <summary>Once all that has come is seen, or at once.</summary>
    public static void WhenDone(Action tell)
    {
        afterwards += tell;
        ShowNext();
    }

    /// <summary>It is in the bag, and will be shown soon.</summary>
    public static void Add(OpenKind kind, IEnumerable<PopupRewardItem.Reward> cards)
    {
        Unseen.Add(new(kind, [.. cards]));
        Keep();
    }

    public static void MarkShown(IReadOnlyList<PopupRewardItem.Reward> cards)
    {
        int at = Unseen.FindIndex(one => one.Cards.SequenceEqual(cards));
        if (at < 0) return;
        Unseen.RemoveAt(at);
        Keep();
    }

    /// <summary>The next, as soon as nothing else is revealed.</summary>
    public static void ShowNext()
    {
        if (IsOn()) return;
        if (Unseen is [var next, ..])
        {
            if (OPEN(null, next.Kind, OpenType.NormalOpen, "", next.Cards, null, null) != null) return;
            MarkShown(next.Cards); // An older game has kept what this one can't show.
            ShowNext();
            return;
        }
        (var tell, afterwards) = (afterwards, null);
        tell?.Invoke();
    }

    static void Keep() => BackedUpTextFile.Write(FileName, LocalJson.Write(Unseen) + "\n");

    internal static void Register() => UserData.Rewarded += static (place, gifts, _) =>
    {
        if (place is RewardPlace.Ball or RewardPlace.BallSuper or RewardPlace.StageRandomBall or RewardPlace.Combination
            || !UIViewManager.IsOpen) return; // These show him themselves.
        foreach (int hero in gifts.hero) Add(OpenKind.fellowship, [PopupRewardItem.GET_REWARD(ResourceType.hero, hero, 1)]);
        if (gifts.hero.Count > 0) ShowNext();
    };

    internal static void ResetStatics()
    {
        unseen = null;
        afterwards = null;
    }
}
