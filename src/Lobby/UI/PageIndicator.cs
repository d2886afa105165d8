namespace Fablemarch.Lobby;

/// <summary>Scrolls a row of pages to the left and to the right by whole pages.</summary>
public class PageIndicator : Component
{
    Coroutine? move;

    /// <summary>The row of pages.</summary>
    public Rect? _pageView { get; set; }

    /// <summary>Width of one page.</summary>
    public float _width { get; set; }

    /// <summary>Seconds that it takes to move by one page.</summary>
    public float _moveTime { get; set; }

    /// <summary>Index of the shown page.</summary>
    protected int _pageState { get; private set; }

    public virtual void Init()
    {
        _pageView!.Offset = Vector2.Zero;
        _pageState = 0;
    }

    /// <summary>Moves the dots to another page.</summary>
    /// <param name="state">Number of pages to move. A positive number shows a page further right.</param>
    public virtual void OnStateChange(int state)
    {
        var effect = Object.GetOrAdd<FxAccMove>();
        if (move is { Ended: false } running)
        {
            running.Stop();
            _pageView!.Offset = new(effect._endPos.X, effect._endPos.Y);
        }
        _pageState += state;
        if (state == 0) return;
        (effect._owner, effect._is2D) = (_pageView!.Object, true);
        effect._startPos = new(_pageView.Offset, 0);
        effect._endPos = effect._startPos - new Vector3(_width * state, 0, 0);
        effect._totalTime = _moveTime * Math.Abs(state);
        move = Start(effect.CoExecute());
    }

    [FixedName] public void MoveRight(bool isPlus) => OnStateChange(isPlus ? 1 : -1);

    protected override void OnCreate() => Init();
}
