/*
 * Prepares the player for the next defence battle. OnShow takes the last round from the record and
 * derives the boss from it, then fills the tries, the boss panel and the figures on the bridge.
 * ShowTries is separate because it also runs after a purchase, when neither boss nor lineup has to
 * be rebuilt. ShowBoss looks for a boss in the round and leaves the details to Describe.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Screen of the defence (players: Candlebridge), a battle mode in rounds. It shows the player's lineup and the next
/// boss.
/// </summary>
public sealed class SubViewDefence : Screen
{
    public required Label DefenceText { get; set; }
    public required Label FellowshipDefenceText { get; set; }
    public required SceneObject ContentPlayChargeButton { get; set; }
    public required SceneObject SuperUPButton { get; set; }
    public required SceneObject SuperUPEffect { get; set; }
    public required SceneObject Boss { get; set; }
    public required Label BossTitle { get; set; }
    public required Portrait BossImage { get; set; }
    public required Label BossDesc { get; set; }
    public required IconTextRow BossHp { get; set; }
    public required IconTextRow BossATKType { get; set; }
    public required IconTextRow BossResistanceType { get; set; }
    public required IconTextRow BossSkill3 { get; set; }
    public required IconTextRow BossSkill4 { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    /// <summary>Parent of the 3D figures of the player's lineup.</summary>
    public required SceneObject Lineup { get; set; }

    /// <summary>Offers to buy one more try in the defence mode for today.</summary>
    public void OnClickContentPlayCharge() => WarIslandShop.AskForTry(WarIslandShop.Defence, WhileAlive(ShowTries));

    /// <summary>Offers to buy a higher chance of super mods in the defence mode for today.</summary>
    public void OnClickContentDiceUP() => WarIslandShop.AskForLuck(WarIslandShop.Defence, WhileAlive(ShowTries));

    protected override void OnShow()
    {
        int held = UserRecord.Instance.TotalDefenceRound;
        HeroLineupController.SetData(LineupManager.KIND.DEFENCE);
        DefenceText.Text = Lang.Format("DEFENCE_LAST_ROUND", held);
        ShowTries();
        ShowBoss(DefenceRounds.BossAfter(held));
        ShowWatch();
    }

    void ShowTries()
    {
        FellowshipDefenceText.Text = WarIslandShop.TriesText(WarIslandShop.Defence);
        // The button disappears once the number of bought tries reaches the limit.
        ContentPlayChargeButton.Active =
            WarIslandShop.BoughtTries(WarIslandShop.Defence) < Game.Net.Http.ContentPlayCharge.MAX_CHARGE_COUNT;
        SuperUPButton.Active = WarIslandView.DefenceHasRareDrops;
        SuperUPEffect.Active = WarIslandShop.IsLucky(WarIslandShop.Defence);
    }

    void ShowBoss(int round)
    {
        // Stays null if the round has no first wave. The query is lazy, so units are looked up
        // only until the boss is found.
        var units = DefenceWaveScript.GET_ROUND(round, DefenceWaveScript.WaveKind.WAVE1)?.Select(StageUnitScript.GET);
        // Describe runs only if a boss was found, and it fills the panel before the panel becomes
        // active. Without a wave or a boss the panel is hidden and keeps its old texts.
        Boss.Active = units?.FirstOrDefault(unit => unit?.kind == Unit.KIND.BOSS) is { } boss && Describe(boss, round);
    }

    /// <summary>
    /// Returns true in every case, so that the call can stand in the condition that activates the
    /// panel.
    /// </summary>
    bool Describe(StageUnitScript boss, int round)
    {
        // The rank comes from the round, so the health shown below is that of the boss in this
        // round and not a fixed value of the unit.
        var hero = new HeroData(boss.id, StageUnitScript.GetDefenceRank(round), 0);
        BossTitle.Text = Lang.Format("DEFENCE_BOSS_TITLE", round);
        (BossImage.Figure, BossDesc.Text) = (boss.template, boss.name);
        // The cast drops any fraction: 1234.9 would be shown as 1234.
        BossHp.Show("stat/heart", Lang.MSG("Hp"), (int)hero.Hp);
        BossATKType.Show(boss.IsMelee() ? "mark/melee" : "mark/range",
            Lang.MSG(boss.IsMelee() ? "HERO_ATK_TYPE_MELEE" : "HERO_ATK_TYPE_RANGE"));
        bool resists = boss.resistance != Unit.RESISTANCE.NONE;
        BossResistanceType.Object.Active = resists;
        // The icon is found by the number of the enum value and the text by its name. Renumbering
        // or renaming a resistance therefore requires matching changes to the sprites or the
        // language keys.
        if (resists)
            BossResistanceType.Show($"resistance/resistance_{(int)boss.resistance}",
                Lang.Format("RESISTANCE_DESC", Lang.MSG(boss.resistance.ToString())));
        // The skill rows pass no number, so IconTextRow hides their value label.
        BossSkill3.Show("division/division_1", boss.GetSkill(SkillSlot.Fixed).SkillName);
        BossSkill4.Show("division/division_2", boss.GetSkill(SkillSlot.FirstChoice).SkillName);
        return true;
    }

    /// <summary>Shows the heroes of the lineup on the bridge.</summary>
    void ShowWatch()
    {
        // The position of a child is its place in the lineup, so reordering the children moves the
        // heroes on the bridge.
        for (int i = 0; i < Lineup.Children.Count; i++)
        {
            HeroFigureSetup.Show(Lineup.Children[i], LineupManager.Instance.GetLineup(LineupManager.KIND.DEFENCE, i));
        }
    }
}
