namespace Fablemarch.Lobby;

/// <summary>A list of texts. A tap on an entry removes it. Each entry is as high as its text.</summary>
public class PickerList : Widget, ITap
{
    readonly List<SceneObject> _icons = [];
    MemoryPool? pool;

    public int _yPadding { get; set; } = 5;

    public int _xPadding { get; set; } = 5;

    public int _iconPoolNum { get; set; } = 25;

    public ScrollBar? _scrollBar { get; set; }

    public float _scrollBarWidth { get; set; } = 16;

    /// <summary>The entry that is copied for each text. Its first child shows the text.</summary>
    public SceneObject? Pattern { get; set; }

    public IReadOnlyList<SceneObject> Icons => _icons;

    protected float EntryWidth => Rect.Size.X - _scrollBarWidth - _xPadding;

    ScrollArea Area => Object.Get<ScrollArea>()!;

    public void AddIcon(string text)
    {
        if (pool == null || pool.NewItem() is not { } entry) return;
        Fill(entry, text);
        _icons.Add(entry);
        SetHeight();
    }

    public void RemoveIcon(int index)
    {
        if (index >= 0 && index < _icons.Count) RemoveIcon(_icons[index]);
    }

    public void RemoveIcon(SceneObject entry)
    {
        if (!_icons.Remove(entry)) return;
        pool!.RemoveItem(entry);
        SetHeight();
    }

    [FixedName] public void ClearIcons()
    {
        while (_icons.Count > 0) RemoveIcon(_icons.Count - 1);
    }

    /// <summary>Adds numbered copies of a text, five more than the pool of entries holds, to test the list.</summary>
    public void TestAdd(string text)
    {
        for (int i = 0; i < _iconPoolNum + 5; i++) AddIcon($"{text}{i}");
    }

    /// <summary>Arranges the entries below each other.</summary>
    public void SetHeight()
    {
        float down = 0;
        foreach (var entry in _icons)
        {
            var rect = entry.Get<Rect>()!;
            down += _yPadding;
            rect.AnchorTo(Anchor.TopLeft, new(_xPadding, -down), rect.Size);
            down += rect.Size.Y;
        }
        Area.Content.AnchorTo(Anchor.TopLeft, new(0, Area.Content.Offset.Y), new(Rect.Size.X - _scrollBarWidth, down));
    }

    protected virtual void Fill(SceneObject entry, string text)
    {
        var label = entry.Children[0].Get<Label>()!;
        label.Text = text;
        var size = new Vector2(EntryWidth, label.Measure(EntryWidth).Y);
        label.Rect.Size = entry.Get<Rect>()!.Size = size;
    }

    protected virtual SceneObject? Touched() => _icons.Find(entry => entry.Get<Icon>() is { _isPointerEnter: true });

    protected override void OnCreate()
    {
        if (Pattern.OrNull() is not { } pattern) return;
        pool = Object.Add<MemoryPool>();
        pool.Create(pattern, _iconPoolNum, Area.Content.Object);
        pattern.Active = false;
        if (_scrollBar.OrNull() is { } bar) bar.Rect.Size = bar.Rect.Size with { X = _scrollBarWidth };
        TestAdd("Item ");
    }

    void ITap.OnTap(Pointer pointer)
    {
        if (Touched() is { } entry) RemoveIcon(entry);
    }
}
