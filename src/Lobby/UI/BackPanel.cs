namespace Fablemarch.Lobby;

/// <summary>Dark background of a <see cref="VariableScreen"/>. A touch closes the screen.</summary>
public sealed class BackPanel : Component, IPress
{
    public void OnPress(Pointer pointer) => Object.Parent.OrNull()?.Get<VariableScreen>()?.Done();

    public void OnRelease(Pointer pointer) { }
}
