using static Fablemarch.Game.RecordManager;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Queue of rewards that the player hasn't seen yet, such as heroes from mails or research. It is stored on this
/// device, so that it survives a restart of the game.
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
            if (unseen == null
                && !BackedUpTextFile.Read(FileName, static text => unseen = LocalJson.Read<List<Arrival>>(text)))
            {
                unseen = [];
            }
            return unseen!;
        }
    }

    /// <summary>Runs an action when all rewards have been shown. Runs it at once if there are none.</summary>
    public static void WhenDone(Action tell)
    {
        afterwards += tell;
        ShowNext();
    }

    /// <summary>Adds rewards that the player already owns. <see cref="ShowNext"/> shows them.</summary>
    public static void Add(OpenKind kind, IEnumerable<PopupRewardItem.Reward> cards)
    {
        Unseen.Add(new(kind, [.. cards]));
        Save();
    }

    public static void MarkShown(IReadOnlyList<PopupRewardItem.Reward> cards)
    {
        int at = Unseen.FindIndex(arrival => arrival.Cards.SequenceEqual(cards));
        if (at < 0) return;
        Unseen.RemoveAt(at);
        Save();
    }

    /// <summary>
    /// Shows the next rewards. Does nothing while others are being shown or balls are being opened; this method is
    /// called at their end.
    /// </summary>
    public static void ShowNext()
    {
        if (IsOn() || BallSeries.IsOn) return;
        if (Unseen is [var next, ..])
        {
            if (OPEN(null, next.Kind, OpenType.NormalOpen, "", next.Cards, null, null) != null) return;
            MarkShown(next.Cards); // An older version of the game has stored something that can't be shown.
            ShowNext();
            return;
        }
        (var tell, afterwards) = (afterwards, null);
        tell?.Invoke();
    }

    static void Save() => BackedUpTextFile.Write(FileName, LocalJson.Write(Unseen) + "\n");

    internal static void Register() => UserData.Rewarded += static (place, gifts, _) =>
    {
        if (place is RewardPlace.Ball or RewardPlace.BallSuper or RewardPlace.StageRandomBall or RewardPlace.Combination
            || !UIViewManager.IsOpen)
        {
            return; // The screens for balls and mixing show new heroes themselves.
        }
        foreach (int hero in gifts.hero)
            Add(OpenKind.fellowship, [PopupRewardItem.GET_REWARD(ResourceType.hero, hero, 1)]);
        if (gifts.hero.Count > 0) ShowNext();
    };

    internal static void ResetStatics()
    {
        unseen = null;
        afterwards = null;
    }
}
