namespace Fablemarch.Battle;

// The last page, on which all heroes stand together and their target falls.
public sealed partial class ChainAttackFilm
{
    void ShowLastPage()
    {
        Screen!.HidePlate();
        // Target and camera move back if the target is larger than the page.
        float large = foe != null ? MathF.Max(0, BodyOf(foe).Y - 2.6f) : 0;
        Open(Last, LastCamera, 1 + 0.1f * large);
        LineUp();
        if (foe == null) return;
        var stand = Last!.Part("TargetActor").Transform;
        foe.Transform.Position = stand.Position + new Vector3(0.2f, 0, 0.75f) * large;
        foe.Transform.Rotation = stand.Rotation;
        foe.Active = true;
        foe.Get<ClipPlayer>()!.Play("idle");
    }

    /// <summary>Places the last attacker at the front of the last page, and the other heroes behind.</summary>
    void LineUp()
    {
        const float MinWidth = 0.64f; // Least width in metres that a hero gets in the row.
        const float WidthFactor = 0.7f; // Factor for the width of a hero's body. The bodies may overlap.
        // Position of the page's left edge along the x axis. The row of heroes must not reach beyond it.
        const float LeftEdge = -4.1f;
        var place = Last!.Part("Actor").Transform;
        float x = place.Position.X - 0.5f * (Pages.Length - parts.Count), before = 0;
        for (int i = parts.Count - 1; i >= 0; i--)
        {
            var unit = parts[i].Figure;
            float wide = MathF.Max(MinWidth, BodyOf(unit.Object).X * WidthFactor);
            if (i < parts.Count - 1) x -= before + wide;
            before = wide;
            unit.Transform.Position = new(x, 0, place.Position.Z + (wide > 1 ? 0.7f : 0.45f * (i % 2)));
            unit.Transform.Rotation = place.Rotation;
            unit.Posing = false;
            unit.Object.Active = true;
            var player = unit.Object.Get<ClipPlayer>()!;
            player.Stop();
            player.Play("idle");
        }
        float beyond = MathF.Max(0, LeftEdge - (x - before));
        foreach (var part in parts) part.Figure.Transform.Position += new Vector3(beyond, 0, 0);
    }

    /// <summary>
    /// Coroutine for the end of the film: all heroes hit at once, and the target falls over like a paper figure.
    /// </summary>
    IEnumerator<Wait> Fall()
    {
        foreach (var part in parts)
        {
            var shot = GetShot(part);
            if (part.Figure.Object.Get<ClipPlayer>()!.Play(shot.Clip) is { } clip)
            {
                clip.Wrap = Wrap.Hold;
                clip.Time = MathF.Max(0, shot.BlowIn(clip.Clip) - BeforeBlowSeconds);
                clip.Speed = 1;
            }
        }
        yield return Pass(BeforeBlowSeconds);
        if (foe == null) yield break;
        var body = BodyOf(foe);
        var at = foe.Transform.Position;
        var stands = foe.Transform.Rotation;
        Burst!.Transform.Position = at + new Vector3(-body.X * 0.4f, body.Y * 0.5f, -body.X - 0.2f);
        Burst.Get<BurstEffect>()!.Size = MathF.Max(1, body.Y * 0.45f);
        RestartEffect(Burst);
        Start(Shake(0.14f));
        foe.Get<ClipPlayer>()!.Play("damage");
        yield return Pass(0.1f);
        const float TurnSeconds = 0.42f; // Real seconds in which the target falls over.
        const float TurnDegrees = 86; // Angle by which the target turns until it lies on the ground.
        yield return Wait.Over(TurnSeconds, share =>
        {
            float turned = TurnDegrees * share * share * share;
            float aside = -body.Y * 0.35f * share * share, above = body.X * 0.65f * MathF.Sin(turned * MathF.PI / 180);
            foe.Transform.Rotation = Angles.ToRotation(new(0, 0, -turned)) * stands;
            foe.Transform.Position = at + new Vector3(aside, above, 0);
        }, isReal: true);
        Scraps!.Transform.Position = at;
        RestartEffect(Scraps);
        Start(Shake(0.08f));
        yield return Pass(0.3f);
        for (int i = parts.Count - 1; i >= 0; i--)
        {
            parts[i].Figure.Object.Get<ClipPlayer>()!.CrossFade("cheer", 0.15f)?.Wrap = Wrap.Loop;
            yield return Pass(0.13f);
        }
    }

    /// <summary>Returns half the width (x) and the whole height (y) of a unit at its current scale.</summary>
    static Vector2 BodyOf(SceneObject unit) =>
        unit.Get<Figure>() is { Model: { } model } figure
            ? model.Body * figure.Size * unit.Transform.Scale.X
            : new(0.5f, 1.9f);
}
