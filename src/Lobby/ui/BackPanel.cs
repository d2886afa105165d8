namespace Fablemarch.Lobby;

/// <summary>The dark behind a <see cref="VariableScreen"/>: a touch closes it.</summary>
public sealed class BackPanel : Component, IPress
{
    public void OnPress(Pointer pointer) => Object.Parent.OrNull()?.Get<VariableScreen>()?.Done();

    public void OnRelease(Pointer pointer) { }
}
