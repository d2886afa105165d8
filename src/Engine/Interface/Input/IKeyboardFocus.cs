namespace Fablemarch.Engine;

/// <summary>What can have the focus and so hears the keyboard.</summary>
public interface IKeyboardFocus
{
    /// <param name="selects">The player holds Shift: what the caret passes is selected.</param>
    void OnKey(Key key, bool selects);

    /// <summary>What the player would copy now.</summary>
    string Selected { get; }

    void OnText(string text);

    /// <summary>What an input method holds that is not yet sure; empty when it is done.</summary>
    void OnCompose(string text);

    void OnFocus(bool gained);
}
