using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

/// <summary>Heroes are raised one after the other, wherever the player is by then. Whoever sets out waits
/// for it, so that both sides know how strong his five are.</summary>
public sealed class HeroUpgradeQueue : Singleton<HeroUpgradeQueue>
{
    /// <summary>No two orders go out sooner one after the other. What waited is sent half a second after its 5: they are counted by another clock,
    /// and an order that comes too soon is lost.</summary>
    const float Between = 5.5f;

    double readyAt;
    int open;

    event Action Done = delegate { };

    /// <param name="told">Whether it took.</param>
    public void Add(HeroData hero, int rank, int tech, Action<bool> told)
    {
        open++;
        Start(Send(hero, rank, tech, told));
    }

    /// <summary>Tells once nobody is still to be raised, at once if so; until then the game is seen to load.</summary>
    public void WhenDone(Action tell)
    {
        if (open == 0)
        {
            tell();
            return;
        }
        IgnoreClicks.ON(Between + 1);
        HttpWating.ADD(() => open == 0);
        Done += tell;
    }

    IEnumerator<Wait> Send(HeroData hero, int rank, int tech, Action<bool> told)
    {
        yield return Wait.Until(() => Clock.RealNow >= readyAt);
        readyAt = Clock.RealNow + Between;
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
