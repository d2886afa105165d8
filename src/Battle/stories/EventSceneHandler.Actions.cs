using Direction = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;

namespace Fablemarch.Game;

// What actors and camera do in a scene.
public sealed partial class EventSceneHandler
{
    const float SectionMiddle = 7.5f, AfterBubble = 2, FocusTime = 1.5f, BeforeEntrance = 0.5f;

    /// <summary>Longer than any boss lies there.</summary>
    const float LongestFall = 4;

    /// <summary>Real time that a chain attack may hold up its scene.</summary>
    const float LongestChain = 20;

    bool isZoomedIn, isTouchedAway;
    Routine? zooming;

    static float SectionStart => Battle.Controller!.GetWaveStartPosX();

    /// <param name="isSameTimeEvent">It only accompanies another, which alone lets the scene go on.</param>
    void PlayActEvent(StageEventScript script, bool isSameTimeEvent)
    {
        if (script.screen_direction != Direction.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET) ClearTalk(); // There the last words stand until they are followed.
        Start(Act());
        if (!isSameTimeEvent) PlaySameTimeEvent(script);

        IEnumerator<Wait> Act()
        {
            if (StepsOf(script) is { } steps) yield return Wait.For(steps);
            if (!isSameTimeEvent && curEventScript == script) PlayNextEvent(script.section_kind); // Else another moment has taken the scene over.
        }
    }

    /// <summary>Null for a row that shows nothing.</summary>
    IEnumerator<Wait>? StepsOf(StageEventScript row) => row.screen_direction switch
    {
        Direction.PLAY_CHAIN_ATTACK => PlayChain(static chain => chain.PlayEventChainAttack()),
        Direction.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET => PlayOfferedChain(),
        Direction.ZOOM_OUT => ZoomOut(),
        Direction.FOCUSING => Focus(),
        _ => StepsOf(row, StageEventScript.setEventHeroList(row.screen_direction_value)),
    };

    IEnumerator<Wait>? StepsOf(StageEventScript row, List<int> ids)
    {
        if (ids is not [> 0, ..]) return null;
        if (StoryMarch.For(row.screen_direction) is { } march) return PlayMoveHero(row, GetHeros(ids), march);
        return GetHero(ids[0]).OrNull() is { } actor ? StepsOf(row, actor, ids[0]) : null;
    }

    IEnumerator<Wait>? StepsOf(StageEventScript row, SceneObject actor, int id)
    {
        bool isDefence = row.sort == StageEventScript.SORT.DEFENCE;
        return row.screen_direction switch
        {
            Direction.ENTER => isDefence ? EnterDefence(actor, id) : StepOnStage(actor),
            Direction.ENTER_AT_BOSS_POS => GetUp(actor),
            Direction.ENTER_AT_PREV => EnterAtPrevious(actor, row),
            Direction.ENTER_AT_NEXT => WalkOn(actor, row),
            Direction.OUT_DESTORY => Leave(actor, isDefence),
            Direction.ZOOM_IN => ZoomIn(actor),
            Direction.SKILL_PLAY => PlaySkill(actor, $"skill{row.screen_direction_value2}"),
            _ => null,
        };
    }

    /// <summary>After a breath: first one sees who is there already.</summary>
    IEnumerator<Wait> StepOnStage(SceneObject actor)
    {
        yield return Wait.For(Pause(BeforeEntrance));
        yield return Wait.For(Enter(actor, Beside(new(SectionStart + 15, 0, SectionMiddle)), 265));
    }

    /// <summary>Once he himself has fallen and is gone: nobody stands before himself.</summary>
    IEnumerator<Wait> GetUp(SceneObject actor)
    {
        if (Battle.Units.boss.OrNull() is { } fallen)
        {
            for (float passed = 0; IsShown(fallen) && passed < LongestFall && !IsTouchedAway(); passed += Clock.Delta) yield return Wait.Frame;
            if (IsShown(fallen)) fallen.Get<Figure>()!.Enabled = false;
        }
        yield return Wait.For(Enter(actor, Beside(Battle.Controller!.bossDiePos), 225));
    }

    /// <summary>Whoever knows by now what is shown touches it away, up to the next word.</summary>
    bool IsTouchedAway() => isTouchedAway |= curEventScript is { direction_kind: StageEventScript.DIRECTION_KIND.SCREEN } && TalkEvent.IsTouched(Loop);

    IEnumerator<Wait> Pause(float seconds)
    {
        for (float passed = 0; passed < seconds && !IsTouchedAway(); passed += Clock.Delta) yield return Wait.Frame;
    }

    /// <summary>Heroes may stand there, as round a boss whom they have beaten, and the camera looks at them. Whoever comes in is seen: at their right or, when that is too far, behind their widest gap.</summary>
    static Vector3 Beside(Vector3 place)
    {
        const float Apart = 2.6f, Near = 3, Last = 20, Behind = 13;
        using var heroes = Battle.Field.Loop.Borrow<SceneObject>();
        Battle.Units.GetBlueTeam(isIncludeSummon: true, heroes);
        float[] taken = [.. heroes.Select(hero => hero.Transform.Position.X).Append(place.X - Apart).Order()];
        float right = taken[^1] + Apart;
        if (right <= MathF.Min(place.X + Near, SectionStart + Last)) return place with { X = right };
        int gap = Enumerable.Range(1, taken.Length - 1).MaxBy(i => taken[i] - taken[i - 1]);
        return place with { X = (taken[gap - 1] + taken[gap]) / 2, Z = Behind };
    }

    IEnumerator<Wait> Enter(SceneObject actor, Vector3 place, float turn)
    {
        AddDirectionUnit(actor);
        (actor.Transform.LocalPosition, actor.Transform.LocalEuler) = (place, new(0, turn, 0));
        Battle.Heroes.PlayHeroAppear(actor);
        actor.Get<ClipPlayer>()!.Play("idle");
        yield return Wait.For(Pause(Battle.Heroes.HeroAppearExitTerm));
    }

    IEnumerator<Wait> EnterDefence(SceneObject actor, int id)
    {
        (actor.Transform.LocalPosition, actor.Transform.LocalEuler) = (Vector3.Zero, new(0, 180, 0));
        Battle.Heroes.PlayHeroAppear(actor);
        actor.Get<SoundHandler>()!.Come(new HeroData(id, 0, 0));
        return PlayClip(actor, "come");
    }

    IEnumerator<Wait> PlaySkill(SceneObject actor, string clip)
    {
        if (!actor.Active) SetActiveHero(actor);
        return PlayClip(actor, clip);
    }

    IEnumerator<Wait> PlayClip(SceneObject actor, string name)
    {
        var clips = actor.Get<ClipPlayer>()!;
        if (clips.Play(name) is { } playing) yield return Wait.For(Pause(playing.Length));
        if (actor != null) clips.Play("idle");
    }

    static IEnumerator<Wait> Leave(SceneObject actor, bool isDefence)
    {
        if (isDefence)
        {
            Battle.Heroes.PlayHeroExit(actor);
            yield return Wait.Seconds(Battle.Heroes.HeroAppearExitTerm);
        }
        if (actor != null) actor.Active = false;
        yield return Wait.Frame;
    }

    IEnumerator<Wait> ZoomIn(SceneObject actor) => Zoom(true, Battle.Camera.updateMainCameraZoomIn(actor));

    IEnumerator<Wait> ZoomOut() => Zoom(false, Battle.Camera.updateMainCameraZoomOut());

    /// <summary>Touched away, the scene goes on while the camera is still on its way.</summary>
    IEnumerator<Wait> Zoom(bool isIn, IEnumerator<Wait> way)
    {
        zooming?.Stop();
        isZoomedIn = isIn;
        var flight = Start(way);
        zooming = flight;
        while (!flight.Ended && !IsTouchedAway()) yield return Wait.Frame;
    }

    IEnumerator<Wait> Focus()
    {
        talkevent!.OpenAlphaPanel();
        yield return Wait.For(Pause(FocusTime));
        talkevent.CloseAlphaPanel();
    }

    IEnumerator<Wait> PlayOfferedChain()
    {
        yield return Wait.For(Battle.Field.chainAttackManager.OfferEventChainAttackForLowHPTarget());
        ClearTalk();
        yield return Wait.For(PlayChain(static chain => chain.PlayEventChainAttackForLowHPTarget()));
    }

    IEnumerator<Wait> PlayChain(Action<ChainAttackManager> begin)
    {
        var chain = Battle.Field.chainAttackManager;
        begin(chain);
        double latest = Clock.RealNow + LongestChain;
        while (chain.isPlayingChainAttack && Clock.RealNow < latest) yield return Wait.Frame;
    }
}
