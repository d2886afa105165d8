using static Fablemarch.Game.RecordManager;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>A hero never just joins: whoever comes by letter, from the desk or as a guest steps into the light too, one after the other.</summary>
static class Arrivals
{
    static Queue<int> waiting = [];
    static Action? afterwards;

    /// <summary>Once everybody who has just come is met, or at once.</summary>
    public static void Afterwards(Action tell)
    {
        if (IsOn()) afterwards += tell;
        else tell();
    }

    static void Meet()
    {
        if (waiting.TryDequeue(out int hero))
        {
            OPEN(null, OpenKind.fellowship, OpenType.NormalOpen, "", ResourceType.hero, hero, 1, Meet, null);
            return;
        }
        (var tell, afterwards) = (afterwards, null);
        tell?.Invoke();
    }

    [Attaches]
    static void Attach() => UserData.Rewarded += static (place, gifts, _) =>
    {
        if (place is Place.Ball or Place.BallSuper or Place.StageRandomBall or Place.Combination || !UIViewManager.IsOpen) return; // These show him themselves.
        foreach (int hero in gifts.hero) waiting.Enqueue(hero);
        if (!IsOn()) Meet();
    };

    [Resets(nameof(waiting))]
    static void Forget() => waiting = [];
}
