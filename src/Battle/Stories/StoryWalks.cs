namespace Fablemarch.Battle;

/// <summary>Lets actors walk, speak and sit down in story scenes.</summary>
sealed class StoryWalks(StoryDirector stage, EventSceneHandler scene)
{
    const float SilentShare = 0.12f; // Share of the way through the picture after which the actors speak.
    const float BubbleTime = 2; // Seconds for which a speech bubble is visible.
    const float BubblePause = 2; // Seconds from an actor's speech until the scene goes on.

    const float TurnSeconds = 0.35f; // Seconds in which an actor turns to its way.

    /// <summary>Seconds in which an actor changes to a pose that lasts.</summary>
    const float PoseBlendSeconds = 0.4f;

    /// <summary>
    /// EntersAt: distance from the start of the section at which an actor enters. WayIn: length of the actor's walk
    /// from there.
    /// </summary>
    const float EntersAt = 47, WayIn = 30;

    readonly Dictionary<SceneObject, Coroutine> speeches = []; // The most recent one of each actor.

    public IEnumerator<Wait> WalkAcross(StageEventScript row, List<SceneObject> actors, StoryColumn march)
    {
        var walks = new List<Coroutine>();
        for (int i = 0; i < actors.Count; i++)
        {
            var actor = actors[i];
            stage.Show(actor);
            var (from, way) = march.Of(i, actor.Transform.LocalPosition, StoryDirector.SectionStart);
            if (march.Talks) PlayBubble(actor, row, SilentShare * way.Length() / PaceOf(actors[0], row), i);
            int place = i;
            // PERF: without a window, no picture is drawn.
            Func<float, Vector3>? course = scene.Loop.View.HasWindow && march.Depth is { } depth
                ? share => FindPlaceInPicture(depth, place, share)
                : null;
            walks.Add(scene.Start(PlayMove(actor, from, way, row, isLeaving: true, course)));
        }
        foreach (var walk in walks) yield return walk;
    }

    public IEnumerator<Wait> WalkIn(SceneObject actor, StageEventScript row)
    {
        stage.Show(actor);
        var entrance = new Vector3(StoryDirector.SectionStart + EntersAt, 0, StoryDirector.SectionMiddle);
        yield return Wait.For(PlayMove(actor, entrance, new(-WayIn, 0, 0), row, isLeaving: false));
        if (stage.IsTouchedAway()) yield break;
        PlayBubble(actor, row, 0, 0);
        yield return Wait.For(stage.Pause(BubblePause));
    }

    /// <summary>
    /// Lets an actor walk away while the scene continues. After the battle, an actor on the left of all heroes leaves
    /// to the left. Those in <see cref="BattleEnding.Guests"/> stay where they are.
    /// </summary>
    public IEnumerator<Wait> GoOn(SceneObject actor, StageEventScript row)
    {
        const float LeavingDistance = 24; // Metres that an actor walks away before it disappears.
        if (BattleContext.Controller!.Ending.Guests.Contains(actor)) yield break;
        stage.Show(actor);
        using var heroes = scene.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        bool isBeforeAll = BattleContext.IsOver && heroes.Count > 0
            && heroes.TrueForAll(hero => hero.Transform.Position.X > actor.Transform.Position.X);
        var way = new Vector3(isBeforeAll ? -LeavingDistance : LeavingDistance, 0, 0);
        scene.Start(PlayMove(actor, actor.Transform.LocalPosition, way, row, isLeaving: true));
        yield break;
    }

    /// <summary>
    /// Plays a clip of an actor, who stands idle afterwards. An actor in a clip that repeats, such as one who sits
    /// down, stays in it.
    /// </summary>
    public IEnumerator<Wait> PlayClip(SceneObject actor, string name)
    {
        var clips = actor.Get<ClipPlayer>()!;
        if (clips[name] is { Wrap: Wrap.Loop })
        {
            clips.CrossFade(name, PoseBlendSeconds, StopMode.All);
            scene.Start(Join(name));
            yield return Wait.For(stage.Pause(PoseBlendSeconds));
            yield break;
        }
        if (clips.Play(name) is { } playing) yield return Wait.For(stage.Pause(playing.Length));
        if (actor != null) Rest(actor);
    }

    /// <summary>Lets an actor stand there. After the battle, it lowers its weapon.</summary>
    public static void Rest(SceneObject actor)
    {
        var clips = actor.Get<ClipPlayer>()!;
        clips.Play(BattleContext.IsOver && clips["listen"] != null ? "listen" : "idle");
    }

    /// <summary>
    /// Lets all heroes follow an actor who changes to a pose that lasts after the battle, such as one who sits down.
    /// </summary>
    IEnumerator<Wait> Join(string clip)
    {
        // PERF: without a window, no picture is drawn.
        if (!BattleContext.IsOver || !scene.Loop.View.HasWindow) yield break;
        List<SceneObject> heroes = [];
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in VictoryCheer.FindParty(heroes))
        {
            yield return Wait.Seconds(VictoryCheer.Later);
            // The player has skipped the scene.
            if (BattleContext.Phase == EndingPhase.Cheering) yield break;
            if (hero != null) hero.Get<ClipPlayer>()?.CrossFade(clip, PoseBlendSeconds, StopMode.All);
        }
    }

    /// <summary>
    /// Returns the place of an actor who walks through the picture from its left to its right edge, so that the
    /// picture is never empty meanwhile.
    /// </summary>
    /// <param name="depth">Position along the z axis.</param>
    /// <param name="place">Number of the actor in the group, from 0.</param>
    /// <param name="share">Share of the way from 0 to 1.</param>
    static Vector3 FindPlaceInPicture(float depth, int place, float share)
    {
        const float Margin = 1.4f; // Metres outside the picture in which an actor isn't visible.
        var camera = BattleContext.Camera;
        float middle = camera.View.Position.X;
        float half = camera.FindHalfWidth(camera.View, new(middle, 0, depth)) + Margin;
        float start = middle - half - StoryColumn.UnitDistance * place;
        return new(camera.Transform.Position.X + float.Lerp(start, middle + half, share), 0, depth);
    }

    /// <param name="course">Returns the actor's place for a share of the way from 0 to 1. Null for a straight way at an
    /// even pace.</param>
    IEnumerator<Wait> PlayMove(SceneObject actor, Vector3 from, Vector3 way, StageEventScript row, bool isLeaving,
        Func<float, Vector3>? course = null)
    {
        if (isLeaving) stage.LetGo(actor);
        var clips = actor.Get<ClipPlayer>()!;
        // The way through the picture is shorter than the one that decides how long the actor needs.
        const float ShareInPicture = 0.6f;
        if (clips["move"] is { } steps) steps.Speed = SpeedOf(row) * (course == null ? 1 : ShareInPicture);
        float seconds = way.Length() / PaceOf(actor, row);
        var before = actor.Transform.Rotation;
        actor.Transform.Face(way);
        var ahead = actor.Transform.Rotation;
        for (float passed = 0; ; passed += scene.Clock.Delta)
        {
            if (stage.IsTouchedAway()) passed = seconds;
            actor.Transform.Rotation =
                Quaternion.Slerp(before, ahead, Ease.Soft.At(MathF.Min(1, passed / TurnSeconds)));
            float share = MathF.Min(passed / seconds, 1);
            actor.Transform.LocalPosition = course?.Invoke(share) ?? from + way * share;
            clips.Play("move");
            if (passed >= seconds) break;
            yield return Wait.Frame;
            if (actor == null) yield break;
        }
        clips.Play("idle");
        if (isLeaving) stage.Remove(actor);
    }

    /// <summary>Returns the speed factor of a table row. 1 if the row has none.</summary>
    static float SpeedOf(StageEventScript row) => row.screen_direction_speed > 0 ? row.screen_direction_speed : 1;

    /// <summary>Returns the actor's walking speed in units of length per second.</summary>
    static float PaceOf(SceneObject actor, StageEventScript row) =>
        StageUnitScript.GET(StoryCast.UnitOf(actor))!.hero_move_range_value * SpeedOf(row);

    /// <summary>Lets an actor speak. Ends what the same actor has said in an earlier row.</summary>
    void PlayBubble(SceneObject actor, StageEventScript row, float delay, int wording)
    {
        if (speeches.TryGetValue(actor, out var before)) before.Stop();
        speeches[actor] = scene.Start(Speak(actor, row, delay, wording));
    }

    /// <summary>
    /// Coroutine that shows an actor's speech bubbles, repeatedly if the table row says so. Each actor starts with a
    /// different text.
    /// </summary>
    IEnumerator<Wait> Speak(SceneObject actor, StageEventScript row, float delay, int wording)
    {
        yield return Wait.Seconds(delay);
        do
        {
            if (BubbleTalkHandler.Take(isEventScene: true) is not { } bubble) yield break;
            string text = row.descriptions.Count == 0 ? "" : row.descriptions[wording++ % row.descriptions.Count];
            bubble.SetBubbleText(text, isAbbreviation: false);
            double end = row.description_cycle > 0 ? scene.Clock.Now + BubbleTime : double.MaxValue;
            try
            {
                if (StoryDirector.IsShown(actor)) bubble.PlaceOver(actor);
                while (scene.Clock.Now < end && StoryDirector.IsShown(actor)) yield return Wait.FrameEnd;
            }
            finally
            {
                bubble.ReturnToPool();
            }
            yield return Wait.Seconds(row.description_cycle);
        }
        while (row.description_cycle > 0 && StoryDirector.IsShown(actor));
    }
}
