/*
 * Fills and opens the panel with the outcome of a combination. SetData switches between two
 * layouts: mods and items share one, which it fills itself, while ShowHero fills the other. The
 * panel closes through OnClickResultOK, which GoBack also uses once the opening animation has
 * ended.
 */
using static Fablemarch.Rules.MixRules;

namespace Fablemarch.Lobby;

/// <summary>Shows the new mod, item or hero that was combined from four.</summary>
public sealed class MixResultPanel : Screen
{
    public required SceneObject ResultMod { get; set; }
    public required SceneObject ResultHero { get; set; }
    public required Image ResultModPanel { get; set; }
    public required Image Picture { get; set; }
    public required SceneObject ResultName { get; set; }
    public required Label ResultModDesc { get; set; }

    /// <summary>
    /// The ID must belong to the given kind, as it is looked up in that kind's scripts without a
    /// check for null.
    /// </summary>
    public void SetData(Kind kind, int id)
    {
        (ResultMod.Active, ResultHero.Active) = (kind != Kind.Hero, kind == Kind.Hero);
        if (kind == Kind.Hero) ShowHero(StageUnitScript.GET(id)!);
        else
        {
            Picture.Sprite = MixCandidate.Of(kind, id).Picture;
            ResultName.Part<Label>("Label").Text = kind == Kind.Mod
                ? ModScript.GET(id)!.GetName()
                : $"{ItemScript.GET(id)!.name} +{ItemScript.GET(id)!.Grade}";
            ResultModDesc.Text = kind == Kind.Mod
                ? ModScript.GET(id)!.GetBuffStrings()
                : ItemScript.GET(id)!.GetAbilityText(separation: false);
            // Mods take the super frame whatever their rank. Testing the kind first also keeps a
            // mod's ID from being looked up among the items.
            bool isSuper = kind == Kind.Mod || ItemScript.GET(id)!.Rank == UIDefine.RANK.SUPER;
            ResultModPanel.Sprite = Resources.Load<Sprite>(isSuper ? "cell/super" : "cell/legendary");
        }
        // Activated last, so that the panel opens with its new content.
        Object.Active = true;
    }

    public void OnClickResultOK() => Object.Active = false;

    /// <summary>Shows a result that is still appearing at once. Otherwise closes it.</summary>
    public void GoBack()
    {
        // Without a TweenPlayer, or with one that has ended, the pattern doesn't match and the
        // panel closes.
        if (Object.Get<TweenPlayer>() is { Ended: false } appearing) appearing.Finish();
        else OnClickResultOK();
    }

    void ShowHero(StageUnitScript unit)
    {
        // May be null. The picture and both texts are then emptied, so that nothing of an earlier
        // hero remains.
        var pattern = PatternScript.GET(unit.pattern_id);
        Picture("ResultHeroFloor", unit.GetFloorImage());
        ResultHero.Part<Portrait>("ResultHeroImage").Figure = unit.template;
        Write("ResultHeroName/Label", unit.name);
        // The number of the race picks the picture, while its name picks the text: a race with
        // value 3 loads "race/race_3".
        Picture("Kind/RaceSign", Resources.Load<Sprite>($"race/race_{(int)unit.race}"));
        Write("Kind/ResultHeroRace", Lang.MSG($"{unit.race}"));
        ResultHero.Part<Label>("Kind/ResultHeroRace").Color = unit.RaceLight;
        Picture("Kind/Signs/ResultHeroFeature", Resources.Load<Sprite>($"feature/feature_{(int)unit.feature}"));
        // A chain kind of 0 means no sign, so the sign is hidden and no picture is loaded for it.
        ResultHero.Part("Kind/Signs/ResultHeroChainKind").Active = unit.chain_kind > 0;
        if (unit.chain_kind > 0)
            Picture("Kind/Signs/ResultHeroChainKind", Resources.Load<Sprite>($"mark/chain_{(int)unit.chain_kind}"));
        ResultHero.Part("Kind/Signs/ResultHeroAttackMelee").Active = unit.IsMelee();
        ResultHero.Part("Kind/Signs/ResultHeroAttackRange").Active = !unit.IsMelee();
        Picture("Kind/ResultHeroPatternImage", pattern?.GetImage());
        Write("Kind/ResultHeroPatternName", pattern?.GetName() ?? "");
        Write("Kind/ResultHeroPatternDesc", pattern?.GetDesc() ?? "");
        Number("Hp", unit.hero_hp);
        Number("Attack", unit.hero_atk);
        Number("Defence", unit.hero_def);
        Number("AttackSpeed", unit.hero_atk_speed);
        Number("MoveSpeed", unit.hero_move_speed);

        // Inside this method, this function hides the property Picture, which belongs to the
        // layout for mods and items.
        void Picture(string part, Sprite? sprite) => ResultHero.Get<Image>(part)!.Sprite = sprite;
        void Write(string part, string text) => ResultHero.Get<Label>(part)!.Text = text;
        // The stat completes the path of the label: "Hp" writes to "Stats/ResultHeroStatusHp".
        void Number(string stat, float value) => Write($"Stats/ResultHeroStatus{stat}", value.ToString(Lang.Notation));
    }
}
