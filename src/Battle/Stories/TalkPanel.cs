namespace Fablemarch.Battle;

/// <summary>
/// Background panel for the text of the talk box. Has a fixed size in story scenes, and adapts to its text during a
/// fight.
/// </summary>
/// <param name="left">Place of speakers on the left.</param>
/// <param name="right">Place of speakers on the right.</param>
sealed class TalkPanel(Rect sheet, Label words, Rect left, Rect right)
{
    /// <summary>
    /// FontSizeInFight: font size during a fight. LargestTextWidth and SmallestTextWidth: largest and smallest width of
    /// the text then.
    /// </summary>
    const float FontSizeInFight = 20, LargestTextWidth = 440, SmallestTextWidth = 250;

    /// <summary>Amount by which the panel is at least wider than the speaker's name.</summary>
    const float BesideName = 50;

    /// <summary>Distance of the panel from the edge of the screen.</summary>
    const float FromEdge = 12;

    /// <summary>
    /// Additional distance from the right edge of the screen, to leave room for the button for interaction objects.
    /// </summary>
    const float BesideButton = 98;

    /// <summary>
    /// SpeakerDistance: distance of the speaker's picture from the panel's edge. HiddenPictureHeight: height of the
    /// part of the picture that is behind the panel.
    /// </summary>
    const float SpeakerDistance = 110, HiddenPictureHeight = 12;

    /// <summary>Distance by which the panel is moved up while the chain attack button can appear.</summary>
    const float AboveButton = 28;

    /// <summary>Distance of the panel from the lower edge of the screen while no hero cards are there.</summary>
    const float WithoutCards = 24;

    /// <summary>Largest width of the text while the panel stands beside the bar of a boss.</summary>
    const float LargestWidthBesideBar = 560;

    static readonly Vector2 Margin = new(30, 20), MarginBesideBar = new(24, 13);

    readonly (Vector2 Size, Vector2 Offset, Vector2 Words, Vector2 WordsOffset, Vector2 Left, Vector2 Right) open =
        (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset);

    /// <summary>Distance between the middle of the screen and the outer edge of the panel.</summary>
    float Edge => Interface.Get(sheet.Loop).Size.X / 2 - FromEdge;

    /// <summary>Returns the height of the panel's lower edge above that of the screen.</summary>
    float FindHeight()
    {
        if (!BattleContext.IsOpen) return open.Offset.Y;
        if (BattleContext.Display is { IsDisplayShown: false }) return WithoutCards;
        return open.Offset.Y + (BattleContext.IsOver ? 0 : AboveButton);
    }

    /// <summary>Gives the panel its fixed size. It stands lower while no hero cards are there.</summary>
    public void Open()
    {
        (sheet.Size, sheet.Offset, words.Rect.Size, words.Rect.Offset, left.Offset, right.Offset) = open;
        if (!BattleContext.IsOpen || BattleContext.Display is not { IsDisplayShown: false }) return;
        var down = new Vector2(0, open.Offset.Y - WithoutCards);
        sheet.Offset -= down;
        left.Offset -= down;
        right.Offset -= down;
    }

    /// <summary>
    /// Places the panel at the left side of a boss's bar, above the fighters, as if the portrait in the bar spoke.
    /// </summary>
    public void FitBeside(Box bar)
    {
        const float Overlap = 4; // Width of the panel's edge that touches the bar.
        words.Size = FontSizeInFight;
        var room = words.Measure(LargestWidthBesideBar);
        words.Rect.Size = room + Vector2.UnitX;
        words.Rect.Offset = new(0, -MarginBesideBar.Y);
        sheet.Size = room + 2 * MarginBesideBar;
        float middle = Interface.Get(sheet.Loop).Size.X / 2;
        sheet.Offset = new(bar.Left + Overlap - sheet.Size.X / 2 - middle, bar.Center.Y - sheet.Size.Y / 2);
    }

    /// <summary>Places the panel above the hero cards, at the side of its speaker.</summary>
    public void FitToText(bool isRight, float name)
    {
        float least = MathF.Max(SmallestTextWidth, name + BesideName - 2 * Margin.X);
        words.Size = FontSizeInFight;
        var room = words.Measure(LargestTextWidth);
        words.Rect.Size = room + Vector2.UnitX; // One unit more, because a rounding error would cause a line break.
        sheet.Size = Vector2.Max(room, new(least, 0)) + 2 * Margin;
        words.Rect.Offset = new(room.X < least ? (room.X - least) / 2 : 0, -Margin.Y);
        float rightEdge = Edge
            - (BattleContext.IsOpen && BattleContext.Field.interactionManager != null ? BesideButton : 0);
        sheet.Offset = new(isRight ? rightEdge - sheet.Size.X / 2 : sheet.Size.X / 2 - Edge, FindHeight());
        float top = sheet.Offset.Y + sheet.Size.Y - HiddenPictureHeight;
        left.Offset = new(SpeakerDistance - Edge, top);
        right.Offset = new(rightEdge - SpeakerDistance, top);
    }
}
