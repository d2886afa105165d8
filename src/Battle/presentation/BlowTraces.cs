/*
 * Draws each blow for 0.36 seconds as an arched, tapering ribbon. Add writes into a ring of twelve
 * entries, and Draw reads them all, looking up both units' positions anew, so that a stroke
 * follows units that move. Nothing is removed: entries expire by the clock or are overwritten.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>Tells who strikes whom: a stroke in the colour of his side runs from the striker into the one he has struck.</summary>
public sealed class BlowTraces : Effect
{
    const int Pieces = 7;
    const float Lasts = 0.36f, Bow = 0.2f, Highest = 0.8f, Nearer = 0.9f, Slim = 0.6f, ArmsLength = 2.5f;

    readonly Blow[] blows = new Blow[12];
    int next;

    public BlowTraces() => Length = 0;

    public Color Own { get; set; }

    public Color Foe { get; set; }

    /// <param name="weight">1 for a plain one.</param>
    public void Add(SceneObject striker, SceneObject target, float weight)
    {
        // A unit that strikes itself would give a way of length zero, which can't be normalized in
        // Edge.
        if (!Loop.View.Watched || striker == target) return;
        blows[next] = new(striker, target, weight, Clock.Now);
        // A thirteenth blow replaces the oldest, even one that still shows.
        next = (next + 1) % blows.Length;
    }

    public override void Draw(Quads quads)
    {
        foreach (var blow in blows)
        {
            float t = (float)(Clock.Now - blow.Since) / Lasts;
            // Slots that were never filled have no From and drop out here, like units destroyed
            // meanwhile.
            if (t < 1 && blow.From is { Destroyed: false } from && blow.To is { Destroyed: false } to)
                Draw(quads, MiddleOf(from), MiddleOf(to), (IsOwn(from) ? Own : Foe).ToVector(), blow.Weight, t);
        }
    }

    static void Draw(Quads quads, Vector3 from, Vector3 to, Vector3 color, float weight, float t)
    {
        // The head's input reaches 1 at t = 0.14, the tail's passes 0 only at t = 0.3, so the
        // stroke shoots out first and is then drawn in from behind.
        float head = Out(t * 5 + 0.3f), tail = Out((t - 0.3f) * 1.5f), fade = Fade(t, 0.6f);
        var way = to - from;
        // A fifth of the distance, capped from 4 units on.
        var bow = new Vector3(0, MathF.Min(Highest, Bow * way.Length()), 0);
        if (way.Length() > ArmsLength) weight *= Slim; // A shot is seen anyway.
        for (int layer = 0; layer < 3; layer++)
        {
            float wide = weight * layer switch { 0 => 0.21f, 1 => 0.15f, _ => 0.06f };
            uint ink = layer switch { 0 => Quads.Rgba(color * 0.3f, 0.8f * fade), 1 => Quads.Rgba(color, fade), _ => Quads.Rgba(1, 1, 0.96f, fade) };
            for (int i = 0; i < Pieces; i++) Piece(i, wide, ink);
        }

        void Piece(int i, float wide, uint ink)
        {
            var (a, b) = Edge(i, wide);
            var (c, d) = Edge(i + 1, wide);
            quads.Four(Stamps.Full, a, c, d, b, ink, ink);
        }

        (Vector3, Vector3) Edge(int i, float wide)
        {
            float share = i / (float)Pieces, s = float.Lerp(tail, head, share);
            // The arch's factor is 0 at both ends and 1 at s = 0.5.
            var at = from + way * s + bow * (4 * s * (1 - s)) - new Vector3(0, 0, Nearer);
            // Slope of the arch: at s = 0.5 the bow's share is 0, so the ribbon runs straight
            // along the way.
            var along = Vector3.Normalize(way + bow * (4 - 8 * s));
            // Width grows up to share 0.8, then falls to 0 at the tip: edge 5 of 7 has 0.89 of it,
            // edge 6 has 0.71.
            var side = new Vector3(-along.Y, along.X, 0) * (wide * (share < 0.8f ? share / 0.8f : (1 - share) * 5));
            return (at - side, at + side);
        }
    }

    /// <summary>
    /// A unit without the handler counts as a foe.
    /// </summary>
    internal static bool IsOwn(SceneObject unit) => unit.Get<StageAIHandler>()?.IsBlueTeam() == true;

    static Vector3 MiddleOf(SceneObject unit) =>
        unit.Transform.Position + (unit.Get<Bearing>() is { } bearing ? bearing.Top * new Vector3(1, 0.55f, 1) : new(0, Stature.Of(unit).Height * 0.55f, 0));

    readonly record struct Blow(SceneObject? From, SceneObject? To, float Weight, double Since);
}
