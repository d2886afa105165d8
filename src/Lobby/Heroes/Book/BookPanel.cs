namespace Fablemarch.Lobby;

/// <summary>
/// Card about a hero. A tap on the picture shows his next skin; a tap on the text shows the next page of text.
/// </summary>
public sealed class BookPanel : Screen
{
    const int FullyGrown = 99; // Rank with which the hero's values are shown.
    const int SideCount = 4; // Number of pages of the info box. A tap on it shows the next one.

    HeroData? hero;
    int side;

    public required Image FloorImage { get; set; }
    public required Portrait HeroImage { get; set; }
    public required Label HeroName { get; set; }
    public required SceneObject Info { get; set; }
    public required Label InfoTitles { get; set; }
    public required Label InfoValues { get; set; }
    public required Label InfoDesc { get; set; }

    public void SetData(int hero_id)
    {
        hero = new(hero_id, FullyGrown, 0);
        FloorImage.Sprite = Resources.Load<Sprite>($"race/floor_{(int)hero.UNIT_SCRIPT.race}");
        InfoTitles.Text = HeroDescription.Titles;
        InfoValues.Text = new HeroDescription(hero, FullyGrown, 0).Values();
        ShowSide(0);
        ShowLook();
    }

    /// <summary>Shows the next skin, and after the last one the hero's own clothes.</summary>
    public void OnClickHeroImage()
    {
        int worn = hero!.GetPreviewSkinID();
        hero.ApplyPreviewSkin(SkinScript.GET_LIST_FROM_HERO(hero.ID).FirstOrDefault(skin => skin.ID > worn)?.ID ?? 0);
        ShowLook();
        if (hero.GetPreviewSkinID() != worn) Object.Get<TweenPlayer>()!.Play("change");
    }

    public void OnClickInfoBox() => ShowSide((side + 1) % SideCount);

    void ShowLook()
    {
        HeroName.Text = UIColor.OnPaper(hero!.GetPreviewSkinName());
        HeroImage.Figure = SkinScript.GET(hero.GetPreviewSkinID())?.GetFace() ?? hero.UNIT_SCRIPT.template;
    }

    /// <summary>Shows a page of the card's text: values, way of fighting, or skills.</summary>
    void ShowSide(int next)
    {
        side = next;
        (Info.Active, InfoDesc.Object.Active) = (side == 0, side != 0);
        if (side == 1) InfoDesc.Text = DescribeNature(hero!.UNIT_SCRIPT);
        else if (side == 2)
            InfoDesc.Text = string.Join("\n\n",
                HeroSkillPanel.SkillsOf(hero!)
                    .Select(skill => $"{skill.GetSkillNameWithBattlePoint(0)}\n- {skill.GetSkillDesc(1)}"));
    }

    static string DescribeNature(StageUnitScript unit)
    {
        var pattern = PatternScript.GET(unit.pattern_id);
        string resistance = unit.resistance == Unit.RESISTANCE.NONE
            ? Lang.MSG("RESISTS_NOTHING")
            : Lang.Format("RESISTANCE_DESC", Lang.MSG(unit.resistance.Name()));
        return $"""
            <color=redD>{Lang.MSG("HERO_FEATURE")}</color>
            {unit.GetFeatureString()}, {unit.GetAtkTypeString()}
            {resistance}
            {Lang.MSG($"HERO_CHAIN_{(int)unit.chain_kind}")}

            <color=redD>{Lang.MSG("PATTERN")}</color>
            {pattern?.GetName()}
            {pattern?.GetDesc()}
            """;
    }
}
