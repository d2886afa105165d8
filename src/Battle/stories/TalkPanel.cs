namespace Fablemarch.Battle;

/// <summary>The sheet that words are written on: wide open for a story, as large as its words beside a fight.</summary>
/// <param name="left">Where speakers stand at the left edge.</param>
/// <param name="right">Where speakers stand at the right edge.</param>
sealed class TalkPanel(Rect sheet, Label words, Rect left, Rect right)
{
    /// <summary>For reading at a glance, with an eye on the fight.</summary>
    const float Letters = 20, Widest = 440, Least = 250;

    /// <summary>So much of the sheet lies beside a name.</summary>
    const float BesideName = 50;

    /// <summary>So far from the edge of the screen it lies, where nobody fights.</summary>
    const float FromEdge = 12;

    /// <summary>So much of the right edge belongs to the button that sends heroes to things on the field.</summary>
    const float BesideButton = 98;

    /// <summary>So far from there a small speaker stands behind it, and so much of him it hides.</summary>
    const float Speaker = 110, Hidden = 12;

    /// <summary>So much higher it lies while there may be a button for an ending at its foot.</summary>
    const float AboveButton = 28;

    static readonly Vector2 Margin = new(30, 20);

    readonly (Vector2 Size, Vector2 Offset, Vector2 Words, Vector2 WordsOffset, Vector2 Left, Vector2 Right) open =
        (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset);

    /// <summary>From the middle.</summary>
    float Edge => Interface.Get(sheet.Loop).Size.X / 2 - FromEdge;

    public void Open() => (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset) = open;

    public void Fit(bool isRight, float name)
    {
        float least = MathF.Max(Least, name + BesideName - 2 * Margin.X);
        words.Size = Letters;
        var room = words.Measure(Widest);
        words.Rect.Size = room + Vector2.UnitX; // Not a hair less than it was measured with.
        sheet.Size = Vector2.Max(room, new(least, 0)) + 2 * Margin;
        words.Rect.Offset = new(room.X < least ? (room.X - least) / 2 : 0, -Margin.Y);
        float rightEdge = Edge - (BattleContext.IsOpen && BattleContext.Field.interactionManager != null ? BesideButton : 0);
        sheet.Offset = new(isRight ? rightEdge - sheet.Size.X / 2
            : sheet.Size.X / 2 - Edge, open.Offset.Y + (BattleContext.IsOpen && !BattleContext.IsOver ? AboveButton : 0));
        float top = sheet.Offset.Y + sheet.Size.Y - Hidden;
        (left.Offset, right.Offset) = (new(Speaker - Edge, top), new(rightEdge - Speaker, top));
    }
}
