namespace Fablemarch.Lobby;

/// <summary>A button that counts on for as long as it is held.</summary>
public sealed class PressSettingCountButton : Component, IRepeatPress
{
    public Action? Held { get; set; }

    void IRepeatPress.OnHold(Pointer pointer) => Held?.Invoke();
}
