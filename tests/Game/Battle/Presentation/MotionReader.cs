namespace Fablemarch.Game.Tests;

/// <summary>
/// Watches all units, and the texts and pictures of the interface, in every frame. Names what jumps to another place,
/// is visible for a moment only, or is gone for a moment.
/// </summary>
sealed class MotionReader(Loop loop)
{
    /// <summary>Number of frames for which something must be shown, or hidden, so that it isn't a flicker.</summary>
    const int Moment = 4;

    /// <summary>Shortest jumps that count: metres for units, units of the interface for the rest.</summary>
    const float UnitJump = 0.9f, ControlJump = 60;

    /// <summary>Opacity from which something counts as visible.</summary>
    const float LeastOpacity = 0.15f;

    /// <summary>Metres that the camera moves in a frame when the picture changes.</summary>
    const float Cut = 1;

    /// <summary>Parts that change with every blow: numbers, bars and icons.</summary>
    static readonly string[] restless = ["DamageHeal", "HPBar", "Bar", "SkillPanel", "Thread", "Burst", "Beat"];

    readonly Dictionary<Component, Track> tracks = [];
    readonly List<string> faults = [];
    Vector3 eye;
    int frame, cut;

    /// <summary>Position and most recent movement of a visible object.</summary>
    sealed class Track
    {
        public required string Name { get; init; }
        public int Since { get; set; }
        public int Last { get; set; }
        public Vector3 Place { get; set; }
        public float Step { get; set; } // Distance that it moved in the last frame.
        public float Jump { get; set; } // Distance of a jump in the last frame, if it stood still before. Otherwise 0.
    }

    public IEnumerable<string> Faults =>
        faults.Concat(tracks.Values.Where(one => one.Last < frame - Moment && IsMoment(one)).Select(DescribeFlash));

    /// <summary>Call this in every frame.</summary>
    public void Look()
    {
        frame++;
        if (loop.View.IsCovered || loop.View.Main.OrNull() is not { } camera)
        {
            tracks.Clear();
            return;
        }
        if (Vector3.Distance(eye, camera.Transform.Position) > Cut) cut = frame;
        eye = camera.Transform.Position;
        foreach (var figure in loop.View.Figures)
            if (figure.Object.Get<StageUnitStatus>() != null && figure.Opacity > LeastOpacity
                && figure.Transform.Scale.X > 0)
            {
                Note(figure, figure.Model!.Name, figure.Transform.Position + figure.PoseOffset.Shift, UnitJump);
            }
        foreach (var top in loop.Scenes.Root.Children) ReadInterface(top, "", 1);
    }

    void ReadInterface(SceneObject parent, string path, float opacity)
    {
        if (!parent.Active || Array.Exists(restless, parent.Name.Contains)) return;
        if (parent.Get<Group>() is { } group) opacity *= group.Alpha;
        if (opacity < LeastOpacity) return;
        if (parent.Get<Rect>() is { } rect)
        {
            path += "/" + parent.Name;
            var visual = parent.Get<Label>() is { DisplayedText: not "" } label ? label : (Visual?)parent.Get<Image>();
            if (visual.OrNull() is { Running: true } drawn && drawn.Color.A * opacity > byte.MaxValue * LeastOpacity)
                Note(drawn, path, new(rect.ScreenBox().Center, 0), ControlJump);
        }
        foreach (var child in parent.Children) ReadInterface(child, path, opacity);
    }

    void Note(Component thing, string name, Vector3 place, float jump)
    {
        if (!tracks.TryGetValue(thing, out var track))
        {
            tracks[thing] = new() { Name = name, Since = frame, Last = frame, Place = place };
            return;
        }
        float step = Vector3.Distance(track.Place, place);
        if (track.Last < frame - 1)
        {
            if (IsMoment(track)) faults.Add(DescribeFlash(track));
            else if (frame - track.Last <= Moment) faults.Add($"{name} is gone for a moment at {Time(frame)}");
            track.Since = frame;
            track.Step = track.Jump = 0;
        }
        else
        {
            if (track.Jump > 0 && step < track.Jump / 4)
                faults.Add($"{name} jumps by {track.Jump:0.0} at {Time(frame)}");
            bool isJump = step > jump && track.Step < step / 4 && track.Since < frame - 1 && cut < frame - 1;
            (track.Step, track.Jump) = (step, isJump ? step : 0);
        }
        (track.Last, track.Place) = (frame, place);
    }

    static bool IsMoment(Track track) => track.Last - track.Since < Moment - 1;

    static string DescribeFlash(Track track) => $"{track.Name} is visible for a moment only at {Time(track.Since)}";

    static string Time(int frame) => $"{frame / 60f:0.0} s";
}
