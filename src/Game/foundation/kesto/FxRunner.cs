namespace Fablemarch.Game.Kesto;

/// <summary>Starts effects by itself, when its scene begins or each time it appears, or when it is told to.</summary>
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
