namespace Fablemarch.Engine;

/// <summary>Receives the keyboard while it has the focus.</summary>
public interface IKeyboardFocus
{
    /// <summary>Called for keys that type no text, such as the arrows.</summary>
    /// <param name="selects">Whether Shift is held: the text that the caret passes is selected.</param>
    void OnKey(Key key, bool selects);

    /// <summary>The selected text, which the copy key would copy now.</summary>
    string Selected { get; }

    /// <summary>
    /// Whether the back key only takes the focus away. If false, it also does what it does without a focus.
    /// </summary>
    bool TakesBack { get; }

    void OnText(string text);

    /// <summary>Text that an input method is still composing; empty when it is done.</summary>
    void OnCompose(string text);

    void OnFocus(bool gained);
}
