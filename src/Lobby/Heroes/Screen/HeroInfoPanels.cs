namespace Fablemarch.Lobby;

/// <summary>Pages about a hero: overview, abilities, skills and battle statistics.</summary>
public sealed class HeroInfoPanels : Screen
{
    readonly List<SkillPanel> cards = [];
    readonly List<Label> names = [];
    HeroData? hero;
    bool isNewSkillOpen; // Whether the page with the skills has opened by itself, because the hero has learned one.

    public required SceneObject InfoButtons { get; set; }
    public required Toggle MainButton { get; set; }
    public required Toggle AbilityButton { get; set; }
    public required Toggle SkillButton { get; set; }
    public required Toggle ContentsButton { get; set; }
    public required Label AbilityTitles { get; set; }
    public required Label AbilityValues { get; set; }
    public required Label AbilityDesc { get; set; }
    public required Label Marks { get; set; }
    public required HeroSkillPanel SkillPanel { get; set; }
    public required Label ContentsDesc { get; set; }

    ScrollArea AbilityView => Part<ScrollArea>("AbilityPanel/Slate/View");

    public void OnClickMainPanel() => MainButton.On = true;

    public void OnClickAbilityPanel() => AbilityButton.On = true;

    /// <summary>Opens the page with the skills.</summary>
    /// <param name="isDefault">Whether the page opens with the passive skill; else with the skill that was selected
    /// last.</param>
    public void OnClickSkillPanel(bool isDefault)
    {
        SkillButton.On = true;
        if (isDefault) SkillPanel.OnClickPassiveSkillButton();
    }

    public void OnClickContentsPanel() => ContentsButton.On = true;

    public void OnClickSkillContainer0() => OpenSkill(0);

    public void OnClickSkillContainer1() => OpenSkill(1);

    public void OnClickSkillContainer2() => OpenSkill(2);

    public void OnClickSkillContainer3() => OpenSkill(3);

    /// <summary>Shows a hero with certain levels on all pages.</summary>
    /// <param name="rank">Current or planned rank.</param>
    /// <param name="isRaised">Whether the hero is being upgraded. The pages then follow the plan, and the player can't
    /// turn them.</param>
    public void SetData(HeroData shown, int rank, int tech, bool isRaised)
    {
        bool isOther = hero != shown;
        if (isOther && isNewSkillOpen)
        {
            SkillPanel.OnClickPassiveSkillButton();
            OnClickMainPanel();
        }
        hero = shown;
        var words = new HeroDescription(shown, rank, tech);
        AbilityTitles.Text = StageUnitScript.GET_BASIC_ABILITY_TITLES();
        AbilityValues.Text = words.Values();
        AbilityDesc.Text = words.Write();
        AbilityView.Content.Size = new(AbilityView.Content.Size.X, AbilityDesc.Measure(AbilityView.Content.Size.X).Y);
        if (isOther) AbilityView.RelativeOffset = Vector2.Zero;
        HeroSkillPanel.Deal(cards, shown, rank);
        var skills = HeroSkillPanel.SkillsOf(shown);
        for (int i = 0; i < names.Count; i++)
            names[i].Text =
                UIColor.OnPaper(skills[i].GetSkillNameWithBattlePoint(i == 0 ? 0 : shown.GetBuffCountValue()));
        // Explains the marks after the names, with the cost of this skill as an example.
        Marks.Text = Lang.Format("SKILL_MARKS", skills[1].CostWith(shown.GetBuffCountValue()));
        SkillPanel.SetData(shown);
        var tabs = InfoButtons.GetOrAdd<Group>();
        (tabs.Touchable, tabs.Alpha) = (!isRaised, isRaised ? 0 : 1);
        foreach (var card in cards)
            card.Object.Parent!.Get<Button>()!.Usable = !isRaised || (rank, tech) == (shown.Rank, shown.Tech);
        if (ContentsButton.On) ShowRecords(isOther);
    }

    /// <summary>Opens the page with the skills at one that the hero has just learned. It closes with him.</summary>
    internal void ShowNewSkill(int skill)
    {
        OpenSkill(skill);
        isNewSkillOpen = true;
    }

    internal void OpenSkill(int skill)
    {
        SkillButton.On = true;
        SkillPanel.Choose(skill);
    }

    protected override void OnCreate()
    {
        for (int i = 0; i < 4; i++)
        {
            cards.Add(Part<SkillPanel>($"MainPanel/Skills/SkillContainer{i}/Card"));
            names.Add(Part<Label>($"MainPanel/Skills/SkillContainer{i}/Name"));
        }
        foreach (var tab in (Toggle[])[MainButton, AbilityButton, SkillButton, ContentsButton])
            tab.Changed += isOn =>
            {
                if (isOn) SlideIn.Play(tab.Page!);
            };
        ContentsButton.Changed += isOn => ShowRecords(isOn);
        SkillButton.Changed += _ => isNewSkillOpen = false;
    }

    /// <summary>Shows the hero's battle statistics.</summary>
    /// <param name="asks">Whether to request them. They are then shown when the server has sent them.</param>
    void ShowRecords(bool asks)
    {
        if (hero == null) return;
        Show(asks ? "" : hero.GetRecordText());
        if (asks) Game.Net.Http.HeroRecord.Request(WhileAlive(() => Show(hero.GetRecordText())));

        void Show(string records) => ContentsDesc.Text =
            $"<color=amberL>{Lang.Format("HERO_RECORD_OF_ALL", hero.UNIT_SCRIPT.name)}</color>\n\n{records}";
    }
}
