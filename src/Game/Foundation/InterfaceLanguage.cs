namespace Fablemarch.Game;

/// <summary>Holds the language of the interface and its texts.</summary>
public sealed class InterfaceLanguage : Component
{
    public Texts Texts { get; private set; } = null!;

    /// <summary>
    /// Whether the language was set by a start option (<c>--set language=ja</c>), so the player's setting is ignored.
    /// </summary>
    public bool IsForced { get; set; }

    public static InterfaceLanguage Get(Loop loop) =>
        loop.Scenes.Persistent.Get<InterfaceLanguage>()
        ?? throw new InvalidOperationException("This engine has no words yet: start it with Boot.Start.");

    /// <summary>Changes the language, and updates all texts that are visible.</summary>
    public void SetLanguage(string language)
    {
        Texts.SetLanguage(language);
        var ui = Interface.Get(Loop);
        ui.Translate = key => Texts[key];
        ui.Notation = Texts.Notation;
        ui.HasChinesePunctuation = language == "zh";
    }

    protected override void OnCreate() => Texts = new Texts(Loop.Assets.Text);
}
