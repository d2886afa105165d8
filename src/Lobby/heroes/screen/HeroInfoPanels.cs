namespace Fablemarch.Lobby;

/// <summary>What there is to read about a hero: how he is, what makes him strong, what he can do, and where he has been.</summary>
public sealed class HeroInfoPanels : Screen
{
    readonly List<SkillPanel> cards = [];
    readonly List<Label> names = [];
    HeroData? hero;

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

    /// <param name="isDefault">Whether it opens with what he does by himself, else where it was left.</param>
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

    /// <param name="rank">What he has, or what is planned for him.</param>
    /// <param name="isRaised">While he is raised, the pages follow the plan and are not turned by hand.</param>
    public void SetData(HeroData shown, int rank, int tech, bool isRaised)
    {
        bool isOther = hero != shown;
        hero = shown;
        var words = new HeroDescription(shown, rank, tech);
        (AbilityTitles.Text, AbilityValues.Text, AbilityDesc.Text) = (StageUnitScript.GET_BASIC_ABILITY_TITLES(), words.Values(), words.About());
        AbilityView.Content.Size = new(AbilityView.Content.Size.X, AbilityDesc.Measure(AbilityView.Content.Size.X).Y);
        if (isOther) AbilityView.RelativeOffset = Vector2.Zero;
        HeroSkillPanel.Deal(cards, shown, rank);
        var skills = HeroSkillPanel.SkillsOf(shown);
        for (int i = 0; i < names.Count; i++) names[i].Text = skills[i].GetSkillNameWithBattlePoint(i == 0 ? 0 : shown.GetBuffCountValue());
        Marks.Text = Lang.FORMAT("SKILL_MARKS", skills[1].CostWith(shown.GetBuffCountValue())); // One number explains them all.
        SkillPanel.SetData(shown);
        InfoButtons.GetOrAdd<Group>().Touchable = !isRaised;
        foreach (var card in cards) card.Object.Parent!.Get<Button>()!.Usable = !isRaised || (rank, tech) == (shown.Rank, shown.Tech);
        if (ContentsButton.On) ShowRecords(isOther);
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
        ContentsButton.Changed += isOn => ShowRecords(isOn);
    }

    /// <summary>What is known at once; the server's newer figures follow.</summary>
    void ShowRecords(bool asks)
    {
        if (hero == null) return;
        Show();
        if (asks) Game.Net.Http.HeroRecord.Request(WhileAlive(Show));

        void Show() => ContentsDesc.Text = $"<color=amberL>{Lang.FORMAT("HERO_RECORD_OF_ALL", hero.UNIT_SCRIPT.name)}</color>\n\n{hero.GetRecordText()}";
    }
}
