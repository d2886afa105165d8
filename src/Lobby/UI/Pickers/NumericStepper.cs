namespace Fablemarch.Lobby;

/// <summary>Number field with a plus and a minus button. They continue to count while they are held.</summary>
public sealed class NumericStepper : Component
{
    public Label? _text { get; set; }

    public SceneObject? Plus { get; set; }

    public SceneObject? Minus { get; set; }

    public int _num { get; private set; }

    public void ChangeNum(bool isPlus)
    {
        _num += isPlus ? 1 : -1;
        _text.OrNull()?.Show(_num);
    }

    protected override void OnCreate()
    {
        if (Plus.OrNull() is { } plus) plus.GetOrAdd<PressSettingCountButton>().Held = () => ChangeNum(true);
        if (Minus.OrNull() is { } minus) minus.GetOrAdd<PressSettingCountButton>().Held = () => ChangeNum(false);
    }
}
