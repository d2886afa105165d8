namespace Fablemarch.Lobby;

/// <summary>An entry of a picker list: knows whether the pointer is over it.</summary>
public sealed class Icon : Component, IHover
{
    public bool _isPointerEnter { get; private set; }

    void IHover.OnEnter(Pointer pointer) => _isPointerEnter = true;

    void IHover.OnLeave(Pointer pointer) => _isPointerEnter = false;

    protected override void OnHide() => _isPointerEnter = false; // From the pool it comes back somewhere else.
}
