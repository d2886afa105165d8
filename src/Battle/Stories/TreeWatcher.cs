namespace Fablemarch.Battle;

/// <summary>
/// The unit that sits in a tree of the first stage from the beginning, watches the battle, and speaks after it.
/// </summary>
sealed class TreeWatcher(StoryDirector stage, EventSceneHandler scene)
{
    /// <summary>ID of the unit.</summary>
    public const int Unit = 1001;

    static readonly Vector3 Branch = new(62.1f, 4.5f, 17.6f);
    static readonly Vector3 BehindLeaves = new(59.9f, 4.7f, 20.6f);

    // Null if there is none in this stage, and after it has hidden or come down.
    SceneObject? watcher;

    public void Place(SceneObject? unit)
    {
        watcher = unit;
        if (unit == null) return;
        unit.Transform.LocalPosition = Branch;
        unit.Transform.LocalEuler = new(0, 180, 0);
        unit.Active = true;
        StoryWalks.Rest(unit);
    }

    /// <summary>Moves the camera to the unit, unless it shows a close-up already.</summary>
    public void Show()
    {
        if (watcher == null || stage.IsZoomedIn) return;
        stage.Add(watcher);
        scene.Start(stage.ZoomIn(watcher));
    }

    /// <summary>Leaves a unit where it is, because it plays another part from now on.</summary>
    public void Release(SceneObject unit)
    {
        if (unit == watcher) watcher = null;
    }

    /// <summary>
    /// Lets the unit hide behind the leaves. If the camera shows it, the heroes are shown again. Does nothing if it has
    /// hidden already.
    /// </summary>
    public void Dismiss()
    {
        if (watcher.OrNull() is not { ActiveInScene: true } leaving) return;
        watcher = null;
        scene.Start(Hide(leaving));
    }

    /// <summary>Lets the unit leap from its branch to a place behind the leaves.</summary>
    IEnumerator<Wait> Hide(SceneObject unit)
    {
        const float Seconds = 0.45f, Height = 0.7f; // Duration and height of the leap.
        bool isFilmed = stage.IsZoomedIn && stage.Contains(unit);
        for (float t = 0; t < Seconds && unit != null; t += scene.Clock.Delta)
        {
            float share = t / Seconds;
            var way = Vector3.Lerp(Branch, BehindLeaves, share);
            unit.Transform.LocalPosition = way + new Vector3(0, Height * MathF.Sin(share * MathF.PI), 0);
            yield return Wait.Frame;
        }
        if (unit != null) stage.Remove(unit);
        if (!isFilmed) yield break;
        stage.EndZoom();
        VictoryCheer.ShowListeners();
    }
}
