namespace Fablemarch.Game;

public sealed partial class SettingManager
{
    Lang.Language Spoken => (Lang.Language)settingData.local;

    /// <summary>The number of a language of <see cref="Lang.Language"/>.</summary>
    public int getLocal() => settingData.local;

    public string getLocalString() => Spoken.ToString();

    /// <summary>The language of the voices.</summary>
    public string getLocalStringSound() => (Spoken is Lang.Language.kor or Lang.Language.jpn ? Spoken : Lang.Language.eng).Name();

    [Named] public bool isWrapLang() => Spoken is not (Lang.Language.chi or Lang.Language.jpn);
}
