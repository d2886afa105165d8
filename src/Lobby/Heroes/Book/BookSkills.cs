/*
 * Shows a hero's skills as tabs, with the name and text of the chosen one. OnCreate prepares the
 * tabs, SetData stores the hero and fills them, and Choose reads that stored hero, so SetData must
 * come before any tap.
 */
namespace Fablemarch.Lobby;

/// <summary>Describes a hero's four skills, including those that he learns later.</summary>
public sealed class BookSkills : Screen
{
    HeroData? hero;

    public required Layout Buttons { get; set; }
    public required Label SkillName { get; set; }
    public required Label SkillDesc { get; set; }

    public void SetData(HeroData shown)
    {
        hero = shown;
        Buttons.Show(HeroSkillPanel.SkillsOf(shown), (tab, skill) =>
        {
            tab.Part<SkillPanel>("Card").SetData(skill, withBattlePoint: false);
            tab.Part<Label>("Name").Text = skill.SkillName;
        });
        Choose(0);
    }

    protected override void OnCreate()
    {
        var tabs = Buttons.Object.Children;
        while (tabs.Count < 4) tabs[0].Copy(Buttons.Object);
        for (int i = 0; i < tabs.Count; i++)
        {
            // Each handler needs its own copy, because a captured i would equal tabs.Count after
            // the loop.
            int skill = i;
            tabs[i].Get<Button>()!.Tapped += () => Choose(skill);
        }
    }

    /// <summary>
    /// The index counts both tabs and skills, so the two must keep the same order.
    /// </summary>
    internal void Choose(int chosen)
    {
        for (int i = 0; i < Buttons.Object.Children.Count; i++)
            Buttons.Object.Children[i].Get<Image>()!.Sprite =
                Resources.Load<Sprite>(i == chosen ? "list/row_on" : "list/row");
        var skill = HeroSkillPanel.SkillsOf(hero!)[chosen];
        SkillName.Text = skill.GetSkillNameWithBattlePoint(0);
        SkillDesc.Text = $"{skill.GetReadiness(0)}\n- {skill.GetSkillDesc(hero!.Rank)}";
    }
}
