/*
 * Fills the loading page that BattleLoadingScene picks when battery saving is off and the coming
 * battle has a defence round above 0. Show derives the block and its final round from that round,
 * then writes the texts, rewards and boss facts through Describe and ShowFact. The scene behind
 * them is set up separately, in a callback that keeps the round and the boss found here.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Loading page between two blocks of ten defence rounds. It shows the boss of the next block's final round, and the
/// rewards.
/// </summary>
public sealed class DefenceLoadingPage : BattleLoadingPage
{
    const int LastRoundOfFirstPlace = 50; // Up to this round, the first of two places is shown.

    public required ScenePreview Place { get; set; }
    public required Image EnvironmentImage { get; set; }
    public required Label FirstLineLabel { get; set; }
    public required Label BossTitle { get; set; }
    public required Label BossDesc { get; set; }
    public required SceneObject BossATKType { get; set; }
    public required SceneObject BossResistanceType { get; set; }
    public required SceneObject BossSkill3 { get; set; }
    public required SceneObject BossSkill4 { get; set; }
    public required SceneObject RewardDesc0 { get; set; }
    public required SceneObject RewardDesc1 { get; set; }

    public override void Show(BattlePreview coming)
    {
        // The block index counts from 0, hence the + 1: with ten rounds to a block, block 2 ends
        // at round 30.
        int round = coming.DefenceRound, block = DefencePayout.BlockOf(round),
            end = (block + 1) * DefenceRounds.RoundsOfBlock;
        FirstLineLabel.Text = Lang.Format("BRIDGE_ROUND", round);
        ShowWeather(EnvironmentImage, coming.Weather);
        BossTitle.Text = Lang.Format("DEFENCE_BOSS_TITLE", end);
        ShowFact(RewardDesc0, Lang.Format("DEFENCE_BRIDGE_LOADING_DESC_0", DefencePayout.GoldUp(block)));
        ShowFact(RewardDesc1, Lang.Format("DEFENCE_BRIDGE_LOADING_DESC_1", DefencePayout.BallsOf(block)));

        // Only the first wave of the final round is searched. If it has no boss, the boss facts
        // and the figure keep what the template contains, while the rewards still appear.
        var boss = DefenceWaveScript.GET_ROUND(end, DefenceWaveScript.WaveKind.WAVE1)?.Select(StageUnitScript.GET)
            .FirstOrDefault(unit => unit?.kind == Unit.KIND.BOSS);
        if (boss != null) Describe(boss, end);
        Place.Preparing = place =>
        {
            // Depends on the coming round, not on the block's end: 50 still shows the first place,
            // 51 the second.
            place.Part("Defence_1").Active = round <= LastRoundOfFirstPlace;
            place.Part("Defence_2").Active = round > LastRoundOfFirstPlace;
            if (boss != null) place.Part<Figure>("BossImage").Model = Loop.Assets.Load<Model>(boss.template);
        };
    }

    void Describe(StageUnitScript boss, int round)
    {
        // The round passed in is the block's final one, so the health shown fits the rank the boss
        // has there.
        var hero = new HeroData(boss.id, StageUnitScript.GetDefenceRank(round), 0);
        BossDesc.Text = string.Create(Lang.Notation, $"{Lang.MSG("Hp")} {hero.Hp:#,##0}");
        ShowFact(BossATKType, boss.GetAtkTypeString(), boss.IsMelee() ? "mark/melee" : "mark/range");
        ShowFact(BossResistanceType,
            boss.resistance == Unit.RESISTANCE.NONE
                ? Lang.MSG("RESISTANCE")
                : Lang.JoinWords(Lang.MSG(boss.resistance.ToString()), Lang.MSG("RESISTANCE")),
            $"resistance/resistance_{(int)boss.resistance}");
        Describe(BossSkill3, boss.GetSkill(SkillSlot.Fixed));
        Describe(BossSkill4, boss.GetSkill(SkillSlot.FirstChoice));
    }

    static void Describe(SceneObject fact, HeroSkill? skill)
    {
        // A boss without a skill in this slot gets no row, rather than an empty one.
        fact.Active = skill != null;
        if (skill != null) ShowFact(fact, skill.GetSkillNameWithBattlePoint(0));
    }

    static void ShowFact(SceneObject fact, string text, string? picture = null)
    {
        fact.Part<Label>("Text").Text = text;
        if (picture != null) fact.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(picture);
    }
}
