namespace Fablemarch.Lobby;

/// <summary>The first question of all: which language to read in.</summary>
public sealed class SelectLangPopup : Screen
{
    int selectLangIndex = (int)Lang.Language.eng;
    bool isLock;

    /// <summary>With a card for each language, called like it.</summary>
    public required ToggleGroup Cards { get; set; }

    public bool IsChosen { get; private set; }

    public void setLocal(int language)
    {
        selectLangIndex = language;
        isLock = true;
        foreach (var each in Enum.GetValues<Lang.Language>()) CardOf(each).OrNull()?.On = (int)each == language; // One of them is drawn as chosen.
        isLock = false;
    }

    public void setLocalIndex(int language)
    {
        if (isLock) return;
        selectLangIndex = language;
        SettingManager.Instance.settingData.local = language;
        Lang.Instance.ReloadPatchMsg(); // The question turns with the card.
    }

    /// <summary>From now on the game speaks it.</summary>
    public void Save()
    {
        var settings = SettingManager.Instance;
        (settings.settingData.local, settings.settingData.isLanguageChosen) = (selectLangIndex, true);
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
