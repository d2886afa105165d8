/*
 * Shows the bridge defence: the last round held, the tries left, the boss ahead and the lineup on
 * watch. OnShow reads the round once and fills all parts from it and from the saved lineup. Only
 * the tries are drawn again later, through the ShowTries callback that both purchase buttons hand
 * to DrumrockGoods.
 */
namespace Fablemarch.Lobby;

/// <summary>Candlebridge: the five on their watch, and who comes in the tenth round.</summary>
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
    public required FactLine BossHp { get; set; }
    public required FactLine BossATKType { get; set; }
    public required FactLine BossResistanceType { get; set; }
    public required FactLine BossSkill3 { get; set; }
    public required FactLine BossSkill4 { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    /// <summary>Where the lineup stands its watch.</summary>
    public required SceneObject Five { get; set; }

    public void OnClickContentPlayCharge() => DrumrockGoods.AskForTry(DrumrockGoods.Bridge, ShowTries);

    public void OnClickContentDiceUP() => DrumrockGoods.AskForLuck(DrumrockGoods.Bridge, ShowTries);

    protected override void OnShow()
    {
        // One reading serves both the text and the boss, so the two always speak of the same
        // progress.
        int held = UserRecord.Instance.TotalDefenceRound;
        HeroLineupController.SetData(LineupManager.KIND.DEFENCE);
        DefenceText.Text = Lang.FILLED("DEFENCE_LAST_ROUND", held);
        ShowTries();
        ShowBoss(BridgeRounds.BossAfter(held));
        ShowWatch();
    }

    void ShowTries()
    {
        FellowshipDefenceText.Text = DrumrockGoods.TriesText(DrumrockGoods.Bridge);
        // Offered only while fewer tries have been bought than MAX_CHARGE_COUNT; on reaching it
        // the button goes.
        ContentPlayChargeButton.Active = DrumrockGoods.BoughtTries(DrumrockGoods.Bridge) < Game.Net.Http.ContentPlayCharge.MAX_CHARGE_COUNT;
        (SuperUPButton.Active, SuperUPEffect.Active) = (WarIslandView.BridgeHasFinds, DrumrockGoods.IsLucky(DrumrockGoods.Bridge));
    }

    void ShowBoss(int round)
    {
        // Null when the round has no first wave, which then hides the boss panel. The units are
        // looked up lazily, so the search below stops at the first boss.
        var units = DefenceWaveScript.GET_ROUND(round, DefenceWaveScript.WaveKind.WAVE1)?.Select(StageUnitScript.GET);
        // Describe runs only when a boss was found, and its result switches the panel on. Ids
        // without a unit are passed over.
        Boss.Active = units?.FirstOrDefault(unit => unit?.kind == Unit.KIND.BOSS) is { } boss && Describe(boss, round);
    }

    /// <summary>
    /// Always returns true, so that the caller can fill the panel and show it in one expression.
    /// </summary>
    bool Describe(StageUnitScript boss, int round)
    {
        // The figures in the script are not shown as they are: a hero is built from the boss at
        // the rank of this round, and its Hp is read from that.
        var hero = new HeroData(boss.id, StageUnitScript.GetDefenceRank(round), 0);
        BossTitle.Text = Lang.FILLED("DEFENCE_BOSS_TITLE", round);
        (BossImage.Figure, BossDesc.Text) = (boss.template, boss.name);
        BossHp.Show("stat/heart", Lang.MSG("Hp"), (int)hero.Hp);
        BossATKType.Show(boss.IsMelee() ? "mark/melee" : "mark/range", Lang.MSG(boss.IsMelee() ? "HERO_ATK_TYPE_MELEE" : "HERO_ATK_TYPE_RANGE"));
        bool resists = boss.resistance != Unit.RESISTANCE.NONE;
        // A boss without resistance has the line hidden, and its old text is left untouched
        // because nobody sees it.
        BossResistanceType.Object.Active = resists;
        if (resists)
            BossResistanceType.Show($"resistance/resistance_{(int)boss.resistance}", Lang.FILLED("RESISTANCE_DESC", Lang.MSG(boss.resistance.ToString())));
        BossSkill3.Show("division/division_1", boss.GetSkill(SkillSlot.Fixed).SkillName);
        BossSkill4.Show("division/division_2", boss.GetSkill(SkillSlot.FirstChoice).SkillName);
        return true;
    }

    void ShowWatch()
    {
        // Child i shows place i of the lineup, so the children of Five must stand in lineup order.
        // Their number decides how many places are asked for.
        for (int i = 0; i < Five.Children.Count; i++)
        {
            PlacedHero.Dress(Five.Children[i], LineupManager.Instance.GetLineup(LineupManager.KIND.DEFENCE, i));
        }
    }
}
