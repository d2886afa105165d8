namespace Fablemarch.Battle;

/// <summary>Background of the text in the talk box. Has a fixed size in story scenes, and the size of its text during a fight.</summary>
/// <param name="left">Place of speakers on the left.</param>
/// <param name="right">Place of speakers on the right.</param>
sealed class TalkPanel(Rect sheet, Label words, Rect left, Rect right)
{
    /// <summary>During a fight: size of the letters, and largest and smallest width of the text.</summary>
    const float Letters = 20, Widest = 440, Least = 250;

    /// <summary>Width of the panel beside the name.</summary>
    const float BesideName = 50;

    /// <summary>Distance from the edge of the screen.</summary>
    const float FromEdge = 12;

    /// <summary>Additional distance from the right edge, where the button for interaction objects is.</summary>
    const float BesideButton = 98;

    /// <summary>Distance of a speaker from there, and height of the speaker that the panel hides.</summary>
    const float Speaker = 110, Hidden = 12;

    /// <summary>Additional height while the button for a chain attack can appear.</summary>
    const float AboveButton = 28;

    static readonly Vector2 Margin = new(30, 20);

    readonly (Vector2 Size, Vector2 Offset, Vector2 Words, Vector2 WordsOffset, Vector2 Left, Vector2 Right) open =
        (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset);

    /// <summary>Distance of the edges from the centre.</summary>
    float Edge => Interface.Get(sheet.Loop).Size.X / 2 - FromEdge;

    public void Open() => (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset) = open;

    public void Fit(bool isRight, float name)
    {
        float least = MathF.Max(Least, name + BesideName - 2 * Margin.X);
        words.Size = Letters;
        var room = words.Measure(Widest);
        words.Rect.Size = room + Vector2.UnitX; // One unit more, because a rounding error would cause a line break.
        sheet.Size = Vector2.Max(room, new(least, 0)) + 2 * Margin;
        words.Rect.Offset = new(room.X < least ? (room.X - least) / 2 : 0, -Margin.Y);
        float rightEdge = Edge - (BattleContext.IsOpen && BattleContext.Field.interactionManager != null ? BesideButton : 0);
        sheet.Offset = new(isRight ? rightEdge - sheet.Size.X / 2
            : sheet.Size.X / 2 - Edge, open.Offset.Y + (BattleContext.IsOpen && !BattleContext.IsOver ? AboveButton : 0));
        float top = sheet.Offset.Y + sheet.Size.Y - Hidden;
        (left.Offset, right.Offset) = (new(Speaker - Edge, top), new(rightEdge - Speaker, top));
    }
}
