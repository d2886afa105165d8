namespace Fablemarch.Lobby;

/// <summary>A switch whose knob slides from one end of its track to the other.</summary>
public sealed class ImageToggleBtn : Component, ITap
{
    FxAccMove? move;
    float way;

    /// <summary>The track; its first child is the bar along which the knob slides.</summary>
    public SceneObject? _pannel { get; set; }

    public SceneObject? toggleBtn { get; set; }

    public SceneObject? on { get; set; }

    public SceneObject? off { get; set; }

    public bool _isOn { get; set; }

    public float _moveTime { get; set; } = 0.2f;

    public bool _isMoving { get; private set; }

    public void Init()
    {
        move = Object.GetOrAdd<FxAccMove>();
        move._owner = toggleBtn;
        move._is2D = true;
        move._totalTime = _moveTime;
        way = _pannel!.Children[0].Get<Rect>()!.Size.X - toggleBtn!.Get<Rect>()!.Size.X;
        Show();
    }

    /// <summary>
    /// Slides the knob to a state. Other calls are ignored while the knob moves, so that knob and state agree.
    /// </summary>
    public void OnOff(bool state)
    {
        if (_isMoving || state == _isOn) return;
        (_isMoving, _isOn) = (true, state);
        Show();
        var from = toggleBtn!.Get<Rect>()!.Offset;
        (move!._startPos, move._endPos) = (new(from, 0), new(from + new Vector2(state ? way : -way, 0), 0));
        move.Execute();
        After(_moveTime, () => _isMoving = false);
    }

    public void Switch() => OnOff(!_isOn);

    /// <summary>Switches without moving the knob gradually, to show a stored state.</summary>
    [FixedName] public void noMoveEffectSwitch()
    {
        if (move == null) Init();
        _isOn = !_isOn;
        toggleBtn!.Get<Rect>()!.Offset += new Vector2(_isOn ? way : -way, 0);
        Show();
    }

    protected override void OnCreate()
    {
        if (move == null) Init();
    }

    void ITap.OnTap(Pointer pointer) => Switch();

    void Show()
    {
        on.OrNull()?.Active = _isOn;
        off.OrNull()?.Active = !_isOn;
    }
}
