using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows a hero's four skills and describes one of them. From rank
/// <see cref="StageUnitScript.REQ_RANK_ADDITIONAL_SKILL2"/> on, he can choose between the last two.
/// </summary>
public sealed class HeroSkillPanel : Screen
{
    const int AlwaysOpenSkills = 2; // Number of skills that a hero has from the start. They come first in the list.

    readonly List<SkillPanel> cards = [];
    HeroData? heroData;
    int chosen;

    public required SceneObject Buttons { get; set; }
    public required Label SkillName { get; set; }
    public required Label SkillDesc { get; set; }
    public required Button ChangeSkillButton { get; set; }
    public required SceneObject SkillOpenConditionPanel { get; set; }
    public required Label SkillOpenConditionText { get; set; }

    /// <summary>
    /// Returns the passive skill, the fixed skill, and the two additional ones of which the hero uses one.
    /// </summary>
    internal static HeroSkill[] SkillsOf(HeroData hero) =>
        [hero.GetPassiveSkill(), hero.GetFixedSkill(), hero.GetAdditionalSkill1(), hero.GetAdditionalSkill2()];

    /// <summary>
    /// Shows a hero's skills on cards. The additional skill that he doesn't use is disabled; skills that he has not
    /// learned yet are locked.
    /// </summary>
    internal static void Deal(IReadOnlyList<SkillPanel> cards, HeroData hero, int rank)
    {
        var skills = SkillsOf(hero);
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].SetData(skills[i], withBattlePoint: false);
            if (i >= AlwaysOpenSkills && rank < RankFor(i)) cards[i].SetLock();
            else if (i >= AlwaysOpenSkills && i - AlwaysOpenSkills != hero.AdditionalSkillIndex) cards[i].SetDisable();
            else cards[i].SetUnlock();
        }
    }

    public void SetData(HeroData hero)
    {
        heroData = hero;
        Deal(cards, hero, hero.Rank);
        Choose(chosen);
    }

    public void OnClickPassiveSkillButton() => Choose(0);

    [FixedName] public void OnClickFixedSkillButton() => Choose(1);

    [FixedName] public void OnClickAdditionalSkillButton1() => Choose(AlwaysOpenSkills);

    [FixedName] public void OnClickAdditionalSkillButton2() => Choose(AlwaysOpenSkills + 1);

    /// <summary>Asks the server to use the selected skill. Nothing changes until it answers.</summary>
    public void OnClickChangeSkill()
    {
        if (heroData is not { Rank: >= StageUnitScript.REQ_RANK_ADDITIONAL_SKILL2 } hero) return;
        HeroChangeSkill.Request(hero.ID, chosen - AlwaysOpenSkills,
            WhileAlive((HeroChangeSkill _) => SetData(heroData)));
    }

    internal void Choose(int skill)
    {
        chosen = skill;
        for (int i = 0; i < cards.Count; i++)
            cards[i].Object.Parent!.Get<Image>()!.Color = i == skill ? Color.White : Color.None;
        if (heroData is not { } hero) return;
        var shown = SkillsOf(hero)[skill];
        int eased = skill == 0 ? 0 : hero.GetBuffCountValue();
        SkillName.Text = shown.GetSkillNameWithBattlePoint(eased);
        SkillDesc.Text =
            $"{UIColor.SetColorHtml(UIColor.Color.YELLOW, shown.GetReadiness(eased))}\n- {shown.GetSkillDesc(hero.Rank)}";
        bool isLocked = skill >= AlwaysOpenSkills && hero.Rank < RankFor(skill);
        SkillOpenConditionPanel.Active = isLocked;
        if (isLocked) SkillOpenConditionText.Key = $"ADDTION{skill - AlwaysOpenSkills + 1}_SKILL_OPEN_DESC";
        ChangeSkillButton.Object.Active = skill >= AlwaysOpenSkills
            && hero.Rank >= StageUnitScript.REQ_RANK_ADDITIONAL_SKILL2
            && hero.AdditionalSkillIndex != skill - AlwaysOpenSkills;
        ChangeSkillButton.Usable = true;
    }

    protected override void OnCreate()
    {
        for (int i = 0; i < Buttons.Children.Count; i++)
        {
            int skill = i;
            cards.Add(Part<SkillPanel>($"Buttons/{i}/Card"));
            Buttons.Children[i].Get<Button>()!.Tapped += () => Choose(skill);
        }
    }

    /// <summary>Fills the skill cards, which don't exist before the page is opened.</summary>
    protected override void OnShow()
    {
        if (heroData != null) SetData(heroData);
    }

    /// <summary>
    /// Returns the slot number of the additional skill that a hero learns when his rank rises from one value to
    /// another; 0 if he learns none. If he learns both, returns the second.
    /// </summary>
    internal static int LearnedBetween(int from, int to) =>
        Enumerable.Range(AlwaysOpenSkills, 2).LastOrDefault(skill => from < RankFor(skill) && to >= RankFor(skill));

    static int RankFor(int skill) =>
        skill == AlwaysOpenSkills
            ? StageUnitScript.REQ_RANK_ADDITIONAL_SKILL1
            : StageUnitScript.REQ_RANK_ADDITIONAL_SKILL2;
}
