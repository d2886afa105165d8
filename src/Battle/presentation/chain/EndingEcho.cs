/*
 * Notes the heroes' HP each frame outside a chain attack, keeps that note while one runs, and
 * afterwards shows sizeable gains of living heroes as a number and an effect.
 */
namespace Fablemarch.Game;

/// <summary>Whom an ending has mended is seen again as soon as the fight goes on: while it was told, nobody looked at him.</summary>
public sealed class EndingEcho : Component
{
    const float WorthTelling = 0.05f;

    readonly List<int> lives = new(LineupManager.MEMBEM_MAX);
    bool wasTold;

    protected override void OnLate()
    {
        if (!Loop.View.Watched || !Battle.IsOpen) return;
        bool isTold = Battle.Clock.isChain;
        // Must precede Note, which would overwrite the HP from before the chain.
        if (wasTold && !isTold) Tell();
        if (!isTold) Note();
        wasTold = isTold;
    }

    void Note()
    {
        lives.Clear();
        // An empty slot gets 0, so that indexes still match heroStatus in Tell.
        foreach (var hero in Battle.Heroes.heroStatus) lives.Add(hero != null ? hero.GetCurrentHP() : 0);
    }

    void Tell()
    {
        for (int i = 0; i < lives.Count && i < Battle.Heroes.heroStatus.Count; i++)
        {
            if (Battle.Heroes.heroStatus[i] is not { Destroyed: false } hero || hero.isDie()) continue;
            int mended = hero.GetCurrentHP() - lives[i];
            // With 1000 base HP, a gain of 40 is skipped and one of 60 is shown.
            if (mended < hero.GetBaseHP() * WorthTelling) continue;
            hero.Object.Get<StageAnimationHandler>()!.ShowRegenFont(mended);
            StageActorFxEventManager.ShowHit(Resources.Load<SceneObject>("fx_ending_mends"), hero.Object);
        }
    }
}
