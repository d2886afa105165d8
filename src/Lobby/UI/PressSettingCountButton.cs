namespace Fablemarch.Lobby;

/// <summary>A button that calls <see cref="Held"/> repeatedly while it is held.</summary>
public sealed class PressSettingCountButton : Component, IRepeatPress
{
    public Action? Held { get; set; }

    void IRepeatPress.OnHold(Pointer pointer) => Held?.Invoke();
}
