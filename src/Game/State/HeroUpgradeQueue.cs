using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

/// <summary>
/// Queue that sends hero upgrades one after the other, even after the player has left the hero screen. A battle waits
/// until it is empty, so that game and server use the same ranks.
/// </summary>
public sealed class HeroUpgradeQueue : Singleton<HeroUpgradeQueue>
{
    /// <summary>
    /// Seconds between two upgrade requests. A request within 5 seconds after the previous one is not sent; the rest is
    /// a reserve, because another clock measures the 5 seconds.
    /// </summary>
    const float RequestInterval = 5.5f;

    double readyAt;
    int open;

    event Action Done = delegate { };

    /// <summary>Adds an upgrade to the queue.</summary>
    /// <param name="told">Called with whether the upgrade has succeeded.</param>
    public void Add(HeroData hero, int rank, int tech, Action<bool> told)
    {
        open++;
        Start(Send(hero, rank, tech, told));
    }

    /// <summary>
    /// Calls the function when the queue is empty, immediately if it is empty now. Until then, a loading circle is
    /// shown.
    /// </summary>
    public void WhenDone(Action tell)
    {
        if (open == 0)
        {
            tell();
            return;
        }
        HttpWating.ADD(() => open == 0);
        Done += tell;
    }

    IEnumerator<Wait> Send(HeroData hero, int rank, int tech, Action<bool> told)
    {
        yield return Wait.Until(() => Clock.RealNow >= readyAt);
        readyAt = Clock.RealNow + RequestInterval;
        hero.RequestUpgrade(rank, tech, WhileAlive((bool isDone) =>
        {
            open--;
            told(isDone);
            if (open > 0) return;
            (var tell, Done) = (Done, delegate { });
            tell();
        }));
    }
}
