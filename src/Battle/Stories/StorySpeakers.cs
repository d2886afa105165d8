namespace Fablemarch.Battle;

/// <summary>
/// Shows who speaks in the last story scene of a battle: an actor moves to the words, and the camera approaches. If the
/// speaker isn't in the picture, the camera draws back.
/// </summary>
sealed class StorySpeakers(EventSceneHandler scene)
{
    const float GestureSeconds = 3, Nods = 6; // Duration of a gesture, and number of nods in this time.

    /// <summary>Largest values of the speaker's pose, see <see cref="PoseOffset"/>.</summary>
    const float Lean = 0.18f, Stretch = 0.08f, Bend = 12;

    Coroutine? gesture;

    /// <summary>Whether the last scene is played.</summary>
    bool IsOn => BattleContext.IsOver && scene.Loop.View.HasWindow; // PERF: without a window, no picture is drawn.

    /// <summary>Returns the actor who speaks after the battle. Null if the speaker isn't in the picture.</summary>
    public SceneObject? Find(string speaker, List<SceneObject> actors) =>
        !IsOn
            ? null
            : actors.Find(actor =>
                StoryDirector.IsShown(actor) && StageUnitScript.GET(StoryCast.UnitOf(actor))!.template == speaker);

    /// <summary>Shows the speaker of a text. Does nothing during the battle.</summary>
    /// <param name="actors">Those who may stand in the picture.</param>
    public void Show(StageEventScript row, List<SceneObject> actors)
    {
        if (!IsOn) return;
        gesture?.Stop();
        var speaker = Find(EventSceneHandler.SpeakerOf(row), actors);
        BattleContext.Camera.Talk.Attend(speaker != null);
        if (speaker != null) gesture = scene.Start(Gesture(speaker.Get<Figure>()!));
    }

    /// <summary>Lets a speaker rock and nod, more and more gently.</summary>
    static IEnumerator<Wait> Gesture(Figure speaker)
    {
        try
        {
            for (float t = 0; t < GestureSeconds && speaker != null; t += speaker.Clock.Delta)
            {
                float strength = MathF.Min(1, t * 4) * (1 - t / GestureSeconds),
                    beat = t / GestureSeconds * Nods * MathF.PI;
                speaker.PoseOffset = new()
                {
                    Lean = new(Lean * strength * MathF.Sin(beat), 0),
                    Stretch = Stretch * strength * MathF.Sin(2 * beat),
                    Bend = Bend * strength * MathF.Abs(MathF.Sin(beat)),
                };
                yield return Wait.Frame;
            }
        }
        finally
        {
            if (speaker != null) speaker.PoseOffset = default;
        }
    }
}
