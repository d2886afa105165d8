namespace Fablemarch.Battle;

/// <summary>
/// Repeats the visible effect of healing by a chain attack after its film, because the film hides the battle.
/// </summary>
public sealed class ChainHealEffect : Component
{
    const float LeastShownShare = 0.05f; // Share of a hero's full health from which healing is shown as a number.

    readonly List<int> lives = new(LineupManager.MEMBEM_MAX);
    bool wasTold;

    protected override void OnLate()
    {
        if (!Loop.View.HasWindow || !BattleContext.IsOpen) return;
        bool isTold = BattleContext.Clock.isChain;
        if (wasTold && !isTold) ShowHealing();
        if (!isTold) RememberHealth();
        wasTold = isTold;
    }

    void RememberHealth()
    {
        lives.Clear();
        foreach (var hero in BattleContext.Heroes.heroStatus) lives.Add(hero != null ? hero.GetCurrentHP() : 0);
    }

    void ShowHealing()
    {
        for (int i = 0; i < lives.Count && i < BattleContext.Heroes.heroStatus.Count; i++)
        {
            if (BattleContext.Heroes.heroStatus[i] is not { Destroyed: false } hero || hero.isDie()) continue;
            int mended = hero.GetCurrentHP() - lives[i];
            if (mended < hero.GetBaseHP() * LeastShownShare) continue;
            hero.Object.Get<StageAnimationHandler>()!.CombatText.ShowHealing(mended);
            StageActorFxEventManager.ShowHit(Resources.Load<SceneObject>("fx_ending_mends"), hero.Object);
        }
    }
}
