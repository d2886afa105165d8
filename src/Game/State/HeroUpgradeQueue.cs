using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Game;

/// <summary>
/// Queue that sends hero upgrades one after the other, even after the player has left the hero screen. A battle waits
/// until it is empty, so that game and server use the same ranks.
/// </summary>
public sealed class HeroUpgradeQueue : Singleton<HeroUpgradeQueue>
{
    readonly Queue<Upgrade> open = []; // The first one was sent; the server has answered none of them.

    event Action Done = delegate { };

    /// <summary>Gold that the open upgrades cost. The player can't spend it on another one.</summary>
    public int Gold => open.Sum(upgrade => HeroUpgradeScript.GOODS_FOR_RANK(upgrade.Hero.Rank, upgrade.Rank));

    /// <summary>Buttons that the open upgrades cost.</summary>
    public int Chip => open.Sum(upgrade => HeroUpgradeScript.GOODS_FOR_TECH(upgrade.Hero.Tech, upgrade.Tech));

    public bool Has(HeroData hero) => open.Any(upgrade => upgrade.Hero == hero);

    /// <summary>Adds an upgrade to the queue.</summary>
    /// <param name="told">Called with whether the upgrade has succeeded.</param>
    public void Add(HeroData hero, int rank, int tech, Action<bool> told)
    {
        open.Enqueue(new(hero, rank, tech, told));
        if (open.Count == 1) SendFirst();
    }

    /// <summary>
    /// Calls the function when the queue is empty, immediately if it is empty now. Until then, a loading circle is
    /// shown.
    /// </summary>
    public void WhenDone(Action tell)
    {
        if (open.Count == 0)
        {
            tell();
            return;
        }
        HttpWating.ADD(() => open.Count == 0);
        Done += tell;
    }

    void SendFirst()
    {
        // The limit on the frequency of upgrades is there to drop repeated requests. The queue sends none.
        HttpAgent.TIME_CHECK_CLEAR<HeroUpgrade>();
        var (hero, rank, tech, told) = open.Peek();
        hero.RequestUpgrade(rank, tech, WhileAlive((bool isDone) =>
        {
            open.Dequeue();
            if (open.Count > 0) SendFirst();
            told(isDone);
            if (open.Count > 0) return;
            (var tell, Done) = (Done, delegate { });
            tell();
        }));
    }

    sealed record Upgrade(HeroData Hero, int Rank, int Tech, Action<bool> Told);
}
