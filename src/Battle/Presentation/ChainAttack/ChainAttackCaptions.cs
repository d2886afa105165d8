namespace Fablemarch.Battle;

/// <summary>Texts in the film of a chain attack: names and last words of the heroes, and their results.</summary>
public sealed class ChainAttackCaptions : Screen
{
    const float WritingTime = 0.7f; // Real seconds in which a text is written.

    /// <summary>Mask for the visible area of the frame. Its right edge follows the turning page.</summary>
    public Mask? Sheet { get; set; }

    /// <summary>Picture frame with a line under it, which makes the film look like a book illustration.</summary>
    public SceneObject? Plate { get; set; }

    public SceneObject? Words { get; set; }

    /// <summary>Object of a pen that seems to write the texts.</summary>
    public SceneObject? Pen { get; set; }

    public SceneObject? Cards { get; set; }

    /// <summary>Effect of the page that turns over the texts.</summary>
    public PageTurnEffect? Turning { get; set; }

    public void ShowPlate(ChainAttackFilm.Part part)
    {
        var plate = Plate!;
        plate.Part<Label>("Foot/Name").Text = part.Name;
        plate.Part<Label>("Foot/Name").Color = ColorOf(part.Race, "D");
        plate.Part<Label>("Foot/Line").Text = part.Line;
        plate.Active = true;
    }

    public void HidePlate() => Plate!.Active = false;

    public void Clear() => Plate!.Active = Words!.Active = Cards!.Active = Pen!.Active = false;

    /// <summary>Shows a text letter by letter, followed by the pen.</summary>
    public void Write(string words)
    {
        Words!.Active = true;
        foreach (var layer in Words.Children)
        {
            var label = layer.Get<Label>()!;
            label.Text = words;
            label.Type(label.Length / WritingTime);
        }
        Start(MovePen(Words.Part<Label>("Text")));
    }

    IEnumerator<Wait> MovePen(Label label)
    {
        const float PenDistance = 4.5f; // Distance of the pen from the camera, in metres.
        const float PenLeaveSeconds = 0.5f; // Real seconds in which the pen leaves after the last letter.
        var pen = Pen!.Transform;
        for (float t = 0; t < WritingTime + PenLeaveSeconds; t += Clock.RealDelta)
        {
            float written = MathF.Min(1, t / WritingTime), left = MathF.Max(0, t - WritingTime) / PenLeaveSeconds;
            int letter = (int)(written * label.Length);
            var (from, to) = (label.PenAt(letter), label.PenAt(Math.Min(letter + 1, label.Length)));
            float above = 22 + 26 * MathF.Sin(t * 34) * (1 - left);
            var place = Vector2.Lerp(from, to, written * label.Length % 1) + new Vector2(0, above);
            var world = label.Transform.ToWorld;
            var toScreen = new Matrix3x2(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42);
            if (Interface.ScreenRay(Vector2.Transform(place, toScreen)) is not { } sight) yield break;
            pen.Position = sight.From + sight.Direction * PenDistance + new Vector3(1.2f, 2.4f, 0) * (left * left);
            Pen.Active = true;
            yield return Wait.Frame;
        }
        Pen.Active = false;
    }

    public void ShowCards(IReadOnlyList<ChainAttackFilm.Part> parts)
    {
        for (int i = 0; i < Cards!.Children.Count; i++)
        {
            var card = Cards.Children[i];
            card.Active = i < parts.Count;
            if (i >= parts.Count) continue;
            card.Part<Image>("Face").Sprite = parts[i].Face;
            card.Part<Image>("Back").Color = ColorOf(parts[i].Race, "");
            card.Part<Label>("Sort").Text = parts[i].Deed;
            card.Part<Label>("Damage").Text = ChainAttackResultUI.DamageText(parts[i].Damage);
        }
        Cards.Active = true;
    }

    Color ColorOf(Unit.RACE race, string shade) =>
        Interface.Palette[race switch
        {
            Unit.RACE.MYTHOLOGY => "mythology",
            Unit.RACE.LITERATURE => "literature",
            _ => "history",
        } + shade];

    protected override void OnLate()
    {
        var (sheet, plate) = (Sheet!.Rect, Plate!.Get<Rect>()!);
        float wide = Object.Get<Rect>()!.Size.X, cut = 0;
        if (Turning is { Destroyed: false, Progress: > 0 and < 1, Object.ActiveInScene: true } page
            && Interface.FromWorld(page.Edge, page.Object.GetAbove<Camera>()!) is { } edge)
        {
            cut = Math.Clamp(wide - edge.X, 0, wide);
        }
        (sheet.Extra, sheet.Offset) = (new(-cut, 0), new(-cut / 2, 0));
        (plate.Extra, plate.Offset) = (new(cut, 0), new(cut / 2, 0));
    }
}
