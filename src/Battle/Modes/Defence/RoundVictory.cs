namespace Fablemarch.Battle;

/// <summary>
/// Shows the end of a won round: the controls leave the picture, the last monster falls and shows a white flag, then
/// the heroes run to their places and cheer together.
/// </summary>
sealed class RoundVictory(StagePlayController controller)
{
    /// <summary>
    /// Longest time in seconds for which the last monster falls in the picture, and time for which it then lies there.
    /// </summary>
    const float LongestFall = 1.6f, Lying = 0.35f;

    /// <summary>Seconds for which the heroes cheer in their places.</summary>
    const float CheeringSeconds = 1.6f;

    readonly List<SceneObject> heroes = [];

    static CameraCloseUps CloseUps => BattleContext.Camera.CloseUps;

    /// <summary>Coroutine that ends when the heroes have cheered. Their buffs lose no time meanwhile.</summary>
    public IEnumerator<Wait> Play()
    {
        controller.pauseBuffTimer();
        BattleContext.Display?.ShowDisplay(false);
        BattleContext.Field.skillrangemanager.RemoveAllRange();
        BattleContext.Units.GetBlueTeam(false, heroes);
        var last = CloseUps.Fallen;
        while (BattleContext.Clock.isDeath)
        {
            if (last != null) LastBlow.LetTipOver(last);
            yield return Wait.Frame;
        }
        // Bosses fold up like a page instead. Their flag would be too high for the picture.
        if (last != null && last.Get<StageAnimationHandler>() is { CorpseRemoval.IsBoss: false }) WhiteFlag.Raise(last);
        for (float t = 0; t < LongestFall && IsFalling(); t += controller.Clock.Delta) yield return CheerOn();
        for (float t = 0; t < Lying; t += controller.Clock.Delta) yield return CheerOn();
        CloseUps.EndFall();
        CloseUps.ShowWinners(heroes, [], CloseUpText.None);
        foreach (var hero in heroes) hero.OrNull()?.Get<StageAnimationHandler>()?.playIdle();
        SetPlaces();
        yield return Wait.For(DefenceManager.Instance.PlayHeroOwnPlace());
        BurstBombs();
        for (float t = 0; t < CheeringSeconds && !controller.isOver; t += controller.Clock.Delta)
            yield return CheerOn();
        if (!controller.isOver)
        {
            CloseUps.EndWinners();
            controller.Ending.Places.Clear();
        }
        controller.resumeBuffTimer();
    }

    /// <summary>Tells the camera where the heroes will stand, so that it doesn't follow their different ways.</summary>
    void SetPlaces()
    {
        for (int i = 0; i < controller.heroVecs.Length && i < BattleContext.Heroes.heros.Count; i++)
            if (BattleContext.Heroes.heros[i].OrNull() is { } hero && heroes.Contains(hero))
                controller.Ending.Places[hero] = controller.heroVecs[i];
    }

    /// <summary>
    /// Lets the heroes' bombs explode while the heroes cheer. Otherwise, they would do so behind the next story scene
    /// or the buff cards.
    /// </summary>
    static void BurstBombs()
    {
        foreach (var unit in BattleContext.Units.getAll(true, []))
            if (unit.Get<StageAnimationHandler>() is { script.bomb: Unit.BOMB.AVAILABLE } bomb
                && bomb.aihandler.isBlueSummon && !bomb.status.isDie())
            {
                bomb.status.SetHP(0);
                bomb.checkDie(null);
            }
    }

    static bool IsFalling() =>
        CloseUps.Fallen is { } last && CloseUp.FindFallClip(last) is { } fall && fall.Time < fall.Clip.StillFrom;

    /// <summary>Lets all heroes cheer who have finished their last attack. Must be called in each frame.</summary>
    Wait CheerOn()
    {
        foreach (var hero in heroes)
            if (hero.OrNull()?.Get<StageAnimationHandler>() is { } actor
                && actor.NowActorState is ActorState.IDLE or ActorState.IDLE_BATTLE)
            {
                actor.SetState(ActorState.CHEER, []);
            }
        return Wait.Frame;
    }
}
