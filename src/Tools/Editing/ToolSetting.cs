namespace Fablemarch.Tools;

/// <summary>A setting on a panel of the developer tools: a number, a choice, a switch or a button.</summary>
public sealed record ToolSetting(string Key, Func<float> Value, Action<float> Turn)
{
    public float Step { get; init; } = 1;

    public float From { get; init; }

    public float To { get; init; } = 999;

    /// <summary>Text keys for the values 0, 1, 2 … of a setting that is a choice.</summary>
    public IReadOnlyList<string> Choices { get; init; } = [];

    public bool IsSwitch { get; init; }

    /// <summary>Whether the setting is a button, which runs an action and has no value.</summary>
    public bool IsDeed { get; init; }

    public static ToolSetting Switch(string key, Func<bool> isOn, Action<bool> turn) =>
        new(key, () => isOn() ? 1 : 0, value => turn(value > 0)) { IsSwitch = true };

    public static ToolSetting CreateButton(string key, Action act) =>
        new(key, static () => 0, _ => act()) { IsDeed = true };

    public static ToolSetting Choice(string key, IReadOnlyList<string> words, Func<int> value, Action<int> choose) =>
        new(key, () => value(), chosen => choose((int)chosen)) { Choices = words };
}
