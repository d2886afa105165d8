/*
 * Walks actors across the stage and lets them talk in bubbles, each walk and each bubble in a
 * routine. PlayMove does every walk; its callers differ in whether they wait for it: PlayMoveHero
 * for a whole column, EnterAtPrevious for its one actor, WalkOn not at all. Bubbles run beside the
 * walks and end once their actor is no longer shown. A touch puts walkers at their goal at once.
 */
namespace Fablemarch.Game;

// Actors who walk, and what they say on their way.
public sealed partial class EventSceneHandler
{
    /// <summary>
    /// The first is a distance, the second seconds: at a pace of 6, 12 units delay the bubble by 2
    /// seconds.
    /// </summary>
    const float BeforeBubble = 12, BubbleTime = 2;

    IEnumerator<Wait> PlayMoveHero(StageEventScript row, List<SceneObject> actors, StoryMarch march)
    {
        var walks = new List<Routine>();
        for (int i = 0; i < actors.Count; i++)
        {
            var actor = actors[i];
            AddDirectionUnit(actor);
            SetActiveHero(actor);
            // The first actor's pace counts for all, so the column's bubbles open together; i
            // gives each its own first wording.
            if (march.Talks) PlayBubble(actor, row, BeforeBubble / PaceOf(actors[0], row), i);
            var (from, way) = march.Of(i, actor.Transform.LocalPosition, SectionStart);
            walks.Add(Start(PlayMove(actor, from, way, row, isLeaving: true)));
        }
        // All walk already, so waiting for one after another takes only as long as the slowest.
        foreach (var walk in walks) yield return walk;
    }

    /// <summary>The column on the other side sets out with this one.</summary>
    void PlaySameTimeEvent(StageEventScript row)
    {
        var partner = StageEventScript.GetSameTimeDirection(row.screen_direction);
        if (partner == StageEventScript.SCREEN_DIRECTION.NO) return;
        int index = eventScripts.FindIndex(other => other.SECTION == row.SECTION && other.section_kind == row.section_kind && other.screen_direction == partner);
        // Marked as accompanying, the partner neither looks for a partner in turn nor starts the
        // next event.
        if (index >= 0) PlayActEvent(TakeAt(index, isRemove: true), isSameTimeEvent: true);
    }

    IEnumerator<Wait> EnterAtPrevious(SceneObject actor, StageEventScript row)
    {
        AddDirectionUnit(actor);
        SetActiveHero(actor);
        // Ends at SectionStart + 23; at a pace of 6 that takes 4 seconds.
        yield return Wait.For(PlayMove(actor, new(SectionStart + 47, 0, SectionMiddle), new(-24, 0, 0), row, isLeaving: false));
        if (IsTouchedAway()) yield break;
        PlayBubble(actor, row, 0, 0);
        yield return Wait.For(Pause(AfterBubble));
    }

    /// <summary>The scene goes on while he walks.</summary>
    IEnumerator<Wait> WalkOn(SceneObject actor, StageEventScript row)
    {
        AddDirectionUnit(actor);
        SetActiveHero(actor);
        // Not waited for: this routine ends at once, and PlayMove hides the actor later.
        Start(PlayMove(actor, actor.Transform.LocalPosition, new(24, 0, 0), row, isLeaving: true));
        yield break;
    }

    IEnumerator<Wait> PlayMove(SceneObject actor, Vector3 from, Vector3 way, StageEventScript row, bool isLeaving)
    {
        var clips = actor.Get<ClipPlayer>()!;
        // Set for each walk, also to 1, or the speed of an earlier row would remain.
        if (clips["move"] is { } steps) steps.Speed = SpeedOf(row);
        float seconds = way.Length() / PaceOf(actor, row);
        actor.Transform.Face(way);
        for (float passed = 0; ; passed += Clock.Delta)
        {
            // Still places the actor at the goal below before the loop ends.
            if (IsTouchedAway()) passed = seconds;
            actor.Transform.LocalPosition = from + way * MathF.Min(passed / seconds, 1);
            clips.Play("move");
            if (passed >= seconds) break;
            yield return Wait.Frame;
            if (actor == null) yield break;
        }
        clips.Play("idle");
        if (!isLeaving) yield break;
        directionUnits.Remove(actor);
        actor.Active = false;
    }

    /// <summary>A row without a speed walks as its actors do by themselves.</summary>
    static float SpeedOf(StageEventScript row) => row.screen_direction_speed > 0 ? row.screen_direction_speed : 1;

    /// <summary>Units in a second.</summary>
    static float PaceOf(SceneObject actor, StageEventScript row) => StageUnitScript.GET(StoryCast.UnitOf(actor))!.hero_move_range_value * SpeedOf(row);

    void PlayBubble(SceneObject actor, StageEventScript row, float delay, int wording) => Start(Speak(actor, row, delay, wording));

    /// <summary>Again and again, or once and for good. Each has his own wording, and then the next: no two say the same at once.</summary>
    IEnumerator<Wait> Speak(SceneObject actor, StageEventScript row, float delay, int wording)
    {
        yield return Wait.Seconds(delay);
        do
        {
            // Without a free bubble the actor stays silent for the rest of the row.
            if (BubbleTalkHandler.Take(isEventScene: true) is not { } bubble) yield break;
            // With 3 wordings, the actor at index 1 says 1, 2, 0, 1; the check for none avoids a
            // remainder by zero.
            bubble.SetBubbleText(row.descriptions.Count == 0 ? "" : row.descriptions[wording++ % row.descriptions.Count], isAbbreviation: false);
            try
            {
                if (IsShown(actor)) bubble.PlaceOver(actor);
                for (double end = row.description_cycle > 0 ? Clock.Now + BubbleTime : double.MaxValue; Clock.Now < end && IsShown(actor);) yield return Wait.FrameEnd;
            }
            finally
            {
                // Returned before the pause, so none is held between two rounds.
                bubble.GiveBack();
            }
            yield return Wait.Seconds(row.description_cycle);
        }
        while (row.description_cycle > 0 && IsShown(actor));
    }

    static bool IsShown(SceneObject actor) => actor is { Destroyed: false, ActiveInScene: true };
}
