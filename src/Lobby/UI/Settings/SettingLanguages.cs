/*
 * Gives each language row a toggle and shows only the rows whose language is switched on. Turning
 * a row on asks the player first. Confirming stores and saves the language and then restarts the
 * game; ShowNow sets the toggles back to the stored language.
 */
namespace Fablemarch.Lobby;

/// <summary>Language page of the settings. Another language restarts the game.</summary>
public sealed class SettingLanguages : Component
{
    bool isLock;

    /// <summary>Parent of the rows. Each row has the name of its language.</summary>
    public required SceneObject Languages { get; set; }

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    protected override void OnCreate()
    {
        ShowNow();
        foreach (var row in Languages.Children)
        {
            // Throws if the name of a row is not a member of Lang.Language.
            var language = Enum.Parse<Lang.Language>(row.Name);
            row.Active = ContentManager.IS_ON_LANGUAGE(language);
            row.Get<Toggle>()!.Changed = on => { if (on && !isLock) Ask((int)language); };
        }
    }

    void Ask(int language) => PopupMessage.QUESTION(null, "",
        Lang.Format("CHANGE_LANGUAGE_QUESTION", Lang.LANGUAGE_MSG[Settings.local], Lang.LANGUAGE_MSG[language]), "",
        true, () =>
    {
        Settings.local = language;
        SettingManager.Instance.SaveSetting();
        GameEnd.DestorySingletonAndGameStart(false);
    }, ShowNow);

    void ShowNow()
    {
        // Setting On can call the handlers from OnCreate, which would otherwise open the question
        // without a tap.
        isLock = true;
        foreach (var row in Languages.Children)
            row.Get<Toggle>()!.On = row.Name == SettingManager.Instance.getLocalString();
        isLock = false;
    }
}
