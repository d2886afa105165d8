namespace Fablemarch.Game;

/// <summary>The language of all texts on the screen.</summary>
public sealed class InterfaceLanguage : Component
{
    public Texts Texts { get; private set; } = null!;

    /// <summary>Whether this run was started with a language: <c>--set language=ja</c></summary>
    public bool IsForced { get; set; }

    public static InterfaceLanguage Get(Loop loop) =>
        loop.Scenes.Persistent.Get<InterfaceLanguage>() ?? throw new InvalidOperationException("This engine has no words yet: start it with Boot.Start.");

    /// <summary>Changes the language, also of all texts that are shown now.</summary>
    public void SetLanguage(string language)
    {
        Texts.SetLanguage(language);
        var ui = Interface.Get(Loop);
        (ui.Translate, ui.Notation, ui.HasChinesePunctuation) = (key => Texts[key], Texts.Notation, language == "zh");
    }

    protected override void OnCreate() => Texts = new Texts(Loop.Assets.Text);
}
