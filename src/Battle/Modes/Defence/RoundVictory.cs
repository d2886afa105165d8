namespace Fablemarch.Battle;

/// <summary>
/// Shows the end of a won round: the last monster falls, then the controls leave the picture while the heroes cheer.
/// </summary>
sealed class RoundVictory(StagePlayController controller)
{
    /// <summary>
    /// Longest time in seconds for which the last monster falls in the picture, and time for which it then lies there.
    /// </summary>
    const float LongestFall = 1.6f, Lying = 0.35f;

    /// <summary>Seconds for which the heroes cheer.</summary>
    const float CheeringSeconds = 1.6f;

    readonly List<SceneObject> heroes = [];

    static CameraCloseUps CloseUps => BattleContext.Camera.CloseUps;

    /// <summary>Coroutine that ends when the heroes have cheered. Their buffs lose no time meanwhile.</summary>
    public IEnumerator<Wait> Play()
    {
        controller.pauseBuffTimer();
        for (float t = 0; t < LongestFall && IsFalling(); t += controller.Clock.Delta) yield return Wait.Frame;
        yield return Wait.Seconds(Lying);
        CloseUps.EndFall();
        BattleContext.Field.skillrangemanager.RemoveAllRange();
        BattleContext.Display?.ShowDisplay(false);
        BattleContext.Units.GetBlueTeam(false, heroes);
        CloseUps.ShowWinners(heroes, [], CloseUpText.None);
        for (float t = 0; t < CheeringSeconds && !controller.isOver; t += controller.Clock.Delta)
        {
            foreach (var hero in heroes) if (hero != null) Cheer(hero);
            yield return Wait.Frame;
        }
        if (!controller.isOver) CloseUps.EndWinners();
        controller.resumeBuffTimer();
    }

    static bool IsFalling() =>
        CloseUps.Fallen is { } last && CloseUp.FindFallClip(last) is { } fall && fall.Time < fall.Clip.StillFrom;

    /// <summary>Lets a hero cheer who has finished the last attack. Must be called in each frame.</summary>
    static void Cheer(SceneObject hero)
    {
        var actor = hero.Get<StageAnimationHandler>()!;
        if (actor.NowActorState is ActorState.IDLE or ActorState.IDLE_BATTLE) actor.SetState(ActorState.CHEER, []);
    }
}
