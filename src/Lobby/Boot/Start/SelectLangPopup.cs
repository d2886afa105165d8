namespace Fablemarch.Lobby;

/// <summary>Asks new players for their language.</summary>
public sealed class SelectLangPopup : Screen
{
    int selectLangIndex = (int)Lang.Language.eng;
    bool isLock;

    /// <summary>Toggle group with one card for each language.</summary>
    public required ToggleGroup Cards { get; set; }

    public bool IsChosen { get; private set; }

    /// <summary>Marks the card of a language as selected, without changing any text.</summary>
    public void setLocal(int language)
    {
        selectLangIndex = language;
        isLock = true;
        // The template already shows one card as selected.
        foreach (var each in Enum.GetValues<Lang.Language>()) CardOf(each).OrNull()?.On = (int)each == language;
        isLock = false;
    }

    /// <summary>Called when the player selects a card.</summary>
    public void setLocalIndex(int language)
    {
        if (isLock) return;
        selectLangIndex = language;
        SettingManager.Instance.settingData.local = language;
        Lang.Instance.ReloadPatchMsg(); // Shows the question in the selected language.
    }

    /// <summary>Stores the selected language and applies it to the game.</summary>
    public void Save()
    {
        var settings = SettingManager.Instance;
        (settings.settingData.local, settings.settingData.IsLanguageChosen) = (selectLangIndex, true);
        settings.SaveSetting();
        Lang.Instance.ReloadPatchMsg();
        IsChosen = true;
    }

    protected override void OnCreate()
    {
        foreach (var language in Enum.GetValues<Lang.Language>())
        {
            if (CardOf(language) is not { } card) continue;
            card.Object.Parent!.Active = ContentManager.IS_ON_LANGUAGE(language);
            card.Changed += on => { if (on) setLocalIndex((int)language); };
        }
        setLocal(SettingManager.Instance.getLocal());
    }

    Toggle? CardOf(Lang.Language language) => Cards.Object.Get<Toggle>($"{language.Name()}/Paper");
}
