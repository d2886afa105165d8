/*
 * Turns the unit's stored values into translated texts, palette colours and pictures. The race
 * selects the colours: RaceHtml serves both the tag in the race text and the palette lookup of
 * GetRaceColor, while RaceLight and RaceDark use keys of their own. Picture names are built from
 * the template and skin, or from the race's number.
 */
namespace Fablemarch.Game;

/// <summary>Texts, colours and pictures of the unit for the interface.</summary>
public sealed partial class StageUnitScript
{
    public static string GET_BASIC_ABILITY_TITLES() =>
        $"{Lang.MSG("Hp")}\n{Lang.MSG("Attack")}\n{Lang.MSG("Defence")}\n{Lang.MSG("AttackSpeed")}\n{Lang.MSG("MoveSpeed")}";

    /// <summary>
    /// Any index other than 2 or 3 gives the first speech.
    /// </summary>
    public string GetHeroSpeech(int index) => index switch { 3 => hero_speech3, 2 => hero_speech2, _ => hero_speech1 };

    public string GetAtkTypeString() => Lang.MSG(IsMelee() ? "HERO_ATK_TYPE_MELEE" : "HERO_ATK_TYPE_RANGE");

    public string GetFeatureString() => Lang.MSG($"HERO_FEATURE_{feature}");

    /// <summary>
    /// The name of the enumeration member is the text key, so renaming a race also needs a new key
    /// in the texts.
    /// </summary>
    [FixedName] public string GetRaceTextWithColor() => $"<color={RaceHtml}>{Lang.MSG($"{race}")}</color>";

    public void GetRaceColor(out Color color) => color = Interface.Get(Loop.Current).Palette[RaceHtml];

    /// <summary>Colour of the race, light enough for dark text on it.</summary>
    public Color RaceLight => Interface.Get(Loop.Current).Palette[race switch
    {
        Unit.RACE.HISTORY => "historyL",
        Unit.RACE.MYTHOLOGY => "mythologyL",
        Unit.RACE.LITERATURE => "literatureL",
        _ => "cream"
    }];

    /// <summary>Colour of the race, dark enough for light text on it.</summary>
    public Color RaceDark => Interface.Get(Loop.Current).Palette[race switch
    {
        Unit.RACE.HISTORY => "historyD",
        Unit.RACE.MYTHOLOGY => "mythologyD",
        Unit.RACE.LITERATURE => "literatureD",
        _ => "night"
    }];

    public Sprite? GetHeroImage(int skin) => Resources.Load<Sprite>($"hero/{GetTemplateWithSkin(skin)}");

    public Sprite? GetFaceImage(int skin) => Resources.Load<Sprite>($"face/f_{GetTemplateWithSkin(skin)}");

    /// <summary>
    /// The name contains the race's numeric value, so reordering the enumeration would change the
    /// pictures.
    /// </summary>
    public Sprite? GetFloorImage() => Resources.Load<Sprite>($"race/floor_{(int)race}");

    string RaceHtml => race switch
    {
        Unit.RACE.HISTORY => UIColor.RACE_HTML_HISTORY,
        Unit.RACE.MYTHOLOGY => UIColor.RACE_HTML_MYTHOLOGY,
        Unit.RACE.LITERATURE => UIColor.RACE_HTML_LITERATURE,
        _ => "#FFFFFFFF",
    };

    /// <summary>
    /// Skin 0 has no suffix: the template "h01" stays "h01", while skin 2 gives "h01_2" and thus
    /// the face "face/f_h01_2".
    /// </summary>
    string GetTemplateWithSkin(int skin) => skin == 0 ? template : $"{template}_{skin}";
}
