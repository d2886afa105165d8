namespace Fablemarch.Lobby;

/// <summary>A button that counts on for as long as it is held.</summary>
public sealed class PressSettingCountButton : Component, IHold
{
    public Action? Held { get; set; }

    void IHold.OnHold(Pointer pointer) => Held?.Invoke();
}
