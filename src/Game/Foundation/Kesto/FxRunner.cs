namespace Fablemarch.Game.Kesto;

/// <summary>
/// Base class of components that start animations: when the scene begins, each time the object is shown, or on request.
/// </summary>
public abstract class FxRunner : Component
{
    public bool _executeAtStart { get; set; }

    public bool _executeAtEnable { get; set; }

    public bool _destroy { get; set; }

    public void Execute() => Start(CoExecute());

    public abstract IEnumerator<Wait> CoExecute();

    protected override void OnShow()
    {
        if (_executeAtEnable) Execute();
    }

    protected override void OnFirstFrame()
    {
        if (_executeAtStart) Execute();
    }
}
