namespace Fablemarch.Lobby;

/// <summary>An entry of a <see cref="PickerList"/>. It knows whether the pointer is over it.</summary>
public sealed class Icon : Component, IHover
{
    public bool _isPointerEnter { get; private set; }

    void IHover.OnEnter(Pointer pointer) => _isPointerEnter = true;

    void IHover.OnLeave(Pointer pointer) => _isPointerEnter = false;

    // The object may be used again for an entry at another place.
    protected override void OnHide() => _isPointerEnter = false;
}
