using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Records all visible controls in each picture, and names those that a player sees at the wrong place or time while a
/// screen opens.
/// </summary>
sealed partial class MotionRecorder
{
    const float LeastOpacity = 0.1f; // Opacity from which a player notices a control.

    /// <summary>Pictures after which a control that has just appeared has reached its place.</summary>
    const int Settled = 72;

    /// <summary>Pictures in which a control may not start to move by a jump.</summary>
    const int Beginning = 3;

    /// <summary>Pictures for which a control must be visible at least, and at least hidden in between.</summary>
    const int ShortestStay = 36, ShortestAbsence = 90;

    /// <summary>Area, in square units, from which a player notices that a panel appears without a movement.</summary>
    const float LargePanel = 150_000;

    readonly Interface ui;
    readonly List<(SceneObject Object, Box Area, float Opacity)> shown = [];
    readonly Dictionary<SceneObject, Track> tracks = [];
    int now;

    public MotionRecorder(Interface ui)
    {
        this.ui = ui;
        AddPicture();
    }

    /// <summary>State of a control from a picture on. Its opacity is 0 while it isn't visible.</summary>
    /// <param name="IsVeiled">Whether a picture of the previous screen is still in front of it.</param>
    readonly record struct Sample(int Picture, Box Area, float Opacity, string Content, bool IsVeiled);

    /// <summary>Records the current picture.</summary>
    public void AddPicture()
    {
        now++;
        ui.CollectVisible(shown);
        bool isVeiled = shown.Exists(static one => one.Object.Get<Afterimage>() != null
            && (one.Object.Get<Canvas>() != null || one.Object.Parent!.Get<Canvas>() != null));
        foreach (var (control, area, opacity) in shown)
        {
            if (opacity < LeastOpacity || control.Get<Visual>() is not { Color.A: > 0 } visual) continue;
            if (control.GetAbove<Afterimage>() != null) continue; // A fading picture of a closed panel.
            if (!tracks.TryGetValue(control, out var track))
                tracks[control] = track = new(Control.PathOf(control), IsPulsing(control));
            track.Add(new(now, area, opacity, ContentOf(visual), isVeiled));
        }
    }

    /// <summary>Describes what is wrong since the second picture.</summary>
    public IEnumerable<string> FindFaults() =>
        from track in tracks.Values
        from fault in track.FindFaults(now)
        group track.Path by fault into same
        select $"{same.Key}: {same.First()}{(same.Count() > 1 ? $" and {same.Count() - 1} others" : "")}";

    static string ContentOf(Visual visual) => visual switch
    {
        Label label => label.DisplayedText,
        _ when visual.Object.Get<Portrait>() is { } portrait => portrait.Figure,
        Image { Sprite: { } sprite } => sprite.Name,
        _ => "",
    };

    /// <summary>
    /// Whether the control may appear and disappear again and again: the caret of a text field, or a part of an endless
    /// animation.
    /// </summary>
    static bool IsPulsing(SceneObject control)
    {
        if (control.Name == "Caret") return true;
        for (var at = control; at != null; at = at.Parent)
            if (at.Get<TweenPlayer>() is { Tweens: { } tweens } player && tweens[player.State] is { Loops: true })
                return true;
        return false;
    }

    sealed partial class Track(string path, bool isPulsing)
    {
        readonly List<Sample> samples = [];
        int last; // Last picture in which the control was visible.

        public string Path => path;

        public void Add(Sample sample)
        {
            if (last < sample.Picture - 1) Hide();
            last = sample.Picture;
            if (samples.Count == 0 || samples[^1] with { Picture = last } != sample) samples.Add(sample);
        }

        public IEnumerable<string> FindFaults(int end)
        {
            if (last < end) Hide();
            for (int i = 0; i < samples.Count; i++)
            {
                int first = samples[i].Picture;
                bool appears = samples[i].Opacity > 0 && (i == 0 || samples[i - 1].Opacity == 0);
                if (!appears || first == 1) continue;
                int gone = samples.FindIndex(i, static one => one.Opacity == 0);
                int until = gone < 0 ? end + 1 : samples[gone].Picture;
                if (JumpsFromItsEnd(first, end)) yield return "is at its end before its beginning";
                if (AppearsComplete(first, end)) yield return "appears complete in one picture";
                if (!isPulsing && i > 0 && first - samples[i - 1].Picture is < ShortestAbsence and var absence)
                    yield return $"is gone for {absence} pictures";
                if (!isPulsing && until <= end && until - first < ShortestStay)
                    yield return $"is there for {until - first} pictures";
                var later = samples.FindLast(one => one.Picture < until);
                string before = samples[i].Content;
                if (before != "" && later.Content != before && !Countdown().IsMatch(before))
                    yield return $"shows \"{before}\" before \"{later.Content}\"";
            }
        }

        /// <summary>Whether the control first appears at its final place, and then jumps away and returns.</summary>
        bool JumpsFromItsEnd(int first, int end)
        {
            var final = At(Math.Min(end, first + Settled));
            for (int picture = first; picture < first + Beginning; picture++)
            {
                var after = At(picture + 1);
                if (after.Opacity > 0 && IsNear(At(picture), final, 2, 0.05f) && !IsNear(after, final, 10, 0.25f))
                    return true;
            }
            return false;
        }

        /// <summary>Whether a large panel is first seen opaque and at its final place.</summary>
        bool AppearsComplete(int first, int end)
        {
            var (now, final) = (At(first), At(Math.Min(end, first + Settled)));
            float size = now.Area.Width * now.Area.Height;
            return size > LargePanel && now.Content.StartsWith("panel/", StringComparison.Ordinal)
                && now is { Opacity: > 0.9f, IsVeiled: false } && IsNear(now, final, 2, 0.05f);
        }

        Sample At(int picture) => samples.FindLast(one => one.Picture <= picture);

        void Hide()
        {
            if (samples.Count > 0) samples.Add(samples[^1] with { Picture = last + 1, Opacity = 0 });
        }

        static bool IsNear(Sample one, Sample other, float distance, float opacity) =>
            Vector2.Distance(one.Area.Center, other.Area.Center) < distance
            && MathF.Abs(one.Area.Width - other.Area.Width) < distance
            && MathF.Abs(one.Opacity - other.Opacity) < opacity;

        [GeneratedRegex(@"\d:\d\d|\d min")]
        private static partial Regex Countdown();
    }
}
