/*
 * Checks the tables for stages, summons, conquest, defence waves, defence cards and monster
 * dialogs. Some tests use the game's own rows to verify a rule across the whole table, others set
 * a few rows of their own to reach one case. Rows refer to each other by id, so units or buffs are
 * loaded before the rows that need them.
 */
namespace Fablemarch.Game.Tests;

public sealed class StageTableTests : TableBed
{
    [Test]
    public void Stage_takes_its_race_from_the_linked_unit()
    {
        ScriptManager.LoadUnitScripts();
        var stage = new StageDataScript(Cells.Blank) { HeroID = 3 };
        Assert.That(stage.GetRace(), Is.EqualTo(StageUnitScript.GET(3)!.race));
        // A linked unit takes precedence over HeroID. The second condition makes sure that units 2
        // and 3 differ in race, as otherwise the test couldn't tell which one was used.
        var linked = new StageDataScript(Cells.Blank) { HeroID = 3, LinkUnit = 2 };
        Assert.That(linked.GetRace(), Is.EqualTo(StageUnitScript.GET(2)!.race).And.Not.EqualTo(stage.GetRace()));
    }

    [Test]
    public void Needed_rank_never_falls_from_one_sub_stage_to_the_next()
    {
        ScriptManager.LoadAllScripts(true);
        // Puts the sub-stages of all stages into one sequence by stage id, so the step from the
        // last page of a stage to the first of the next is checked too. Equal neighbours are
        // allowed.
        int[] ranks = [.. from stage in StageDataScript.GET_LIST().OrderBy(stage => stage.ID)
            from page in Enumerable.Range(1, stage.SubStageCount)
            select stage.NeededFor(page).Rank];
        Assert.That(ranks, Is.Ordered);
    }

    [Test]
    public void Enemies_of_a_stage_are_listed_once_by_their_template()
    {
        SetTable("unit", Unit(100, "giant"), Unit(101, "ogre"), Unit(102, "ogre"), Unit(103, "cook"),
            Unit(105, "mouse"));
        Assert.That(StageUnitScript.INIT());
        // The search starts at the stage's HeroID, 100. The second ogre is skipped, and the mouse
        // with id 105, behind the gap at 104, isn't listed. Unused places among the five stay
        // null.
        Assert.That(HeroLineupController.GetWorldEnemys(new(Cells.Blank) { HeroID = 100 }),
            Is.EqualTo(new[] { "giant", "ogre", "cook", null, null }));
        static string Unit(int id, string template) => Row(159, (0, id), (13, template));
    }

    [Test]
    public void Summon_pattern_is_read_word_by_word()
    {
        // Words are case-sensitive: "MOVE" is known, but "move" gives ERROR. "100" stands for a
        // random skill.
        Assert.That(SummonScript.SetPattern(["MOVE", "R90", "100", "move"]),
            Is.EqualTo(
                new[] { SummonScript.PATTERN.MOVE, SummonScript.PATTERN.RIGHT_90, SummonScript.PATTERN.SKILL_RANDOM,
                    SummonScript.PATTERN.ERROR }));
        SummonScript.INIT();
        Assert.That(
            (SummonScript.GET(9400)!.partsInfos.Count, SummonScript.GET(9400)!.partsInfos[4].partId,
                SummonScript.GET_KEY_ALL()[0]), Is.EqualTo((5, 9405, 9400)));
    }

    [TestCase(ConquestScript.StageKind.None, 0)]
    [TestCase(ConquestScript.StageKind.CONTROL, 70)]
    [TestCase(ConquestScript.StageKind.NAMED, 70)]
    public void Conquest_monsters_have_the_rank_of_the_party(ConquestScript.StageKind kind, int rank)
    {
        // Column 1 holds the kind. With the same second argument, 5, kind None gives rank 0 and
        // the other two give 70.
        SetTable("conquest", Row(14, (0, 1), (1, (int)kind)));
        Assert.That(ConquestScript.INIT());
        Assert.That((ConquestScript.GET_RANK(1, 5), ConquestScript.CONQUEST_STAGE_MAX()), Is.EqualTo((rank, 1)));
    }

    [Test]
    public void Defence_waves_are_found_by_round_and_kind()
    {
        // Both rows belong to round 60 and the same kind. GET_ROUND returns the units of the first
        // row without its zeros, while the event list collects the last cell of both rows.
        SetTable("defence_wave", "1,60,0,1,12,0,0,15,0,0,0,7", "2,60,0,1,3,0,0,0,0,0,0,8");
        DefenceWaveScript.INIT();
        Assert.That(DefenceWaveScript.GET_ROUND(60, DefenceWaveScript.WaveKind.WAVE1), Is.EqualTo(new[] { 12, 15 }));
        Assert.That(DefenceWaveScript.GET_STAGE_EVENT_LIST(60, DefenceWaveScript.WaveKind.WAVE1),
            Is.EqualTo(new[] { 7, 8 }));
        // A wave that doesn't exist gives null and not an empty array.
        Assert.That((DefenceWaveScript.GET_ROUND(60, DefenceWaveScript.WaveKind.WAVE2),
            DefenceWaveScript.EXIST_STAGE_EVENT(1, DefenceWaveScript.WaveKind.WAVE1)),
            Is.EqualTo((default(int[]), false)));
        // Loading again replaces the rows, so the last round falls from 60 to 40.
        SetTable("defence_wave", "1,40,0,1,12,0,0,15,0,0,0,7");
        DefenceWaveScript.INIT();
        Assert.That(DefenceWaveScript.GET_LAST_ROUND(), Is.EqualTo(40));
    }

    [Test]
    public void Defence_card_for_dead_heroes_needs_a_dead_hero()
    {
        BuffScript.INIT();
        // Cards 1 and 3 have 13 in column 5, which ties them to a target. Without one, card 2 is
        // the only SPECIAL card that can be drawn, and ATTACK has none.
        SetTable("defence_buff", "1,0,0,3,5,13,0,901,0,0", "2,0,0,3,5,0,0,0,0,902", "3,0,0,1,5,13,0,0,0,0");
        DefenceBuffScript.INIT();
        // The query is lazy: each assertion that enumerates it draws 30 new cards. That is why the
        // second check sees the changed battle state. If two cards are equally likely, 30 draws
        // miss one of them about once in 500 million runs.
        var drawn = Enumerable.Range(0, 30)
            .Select(_ => DefenceBuffScript.GET_SORT_RANDOM(DefenceBuffScript.Sort.SPECIAL)!.id).Distinct();
        Assert.That(drawn, Is.EqualTo(new[] { 2 }));
        Assert.That(DefenceBuffScript.GET_SORT_RANDOM(DefenceBuffScript.Sort.ATTACK), Is.Null);
        IBattleState.Current = new FallenHero();
        Assert.That(drawn, Is.EquivalentTo(new[] { 1, 2 }));
        // Card 2 is found through its buff 902. The number 0 fills unused cells and never counts
        // as a buff.
        Assert.That(
            (DefenceBuffScript.GET_DEFENCE_BUFF(902)?.id, DefenceBuffScript.IS_DEFENCE_BUFF(903),
                DefenceBuffScript.IS_DEFENCE_BUFF(0)), Is.EqualTo((2, false, false)));
    }

    [TestCase("7,0,30,50,5,0,0,0,7", new[] { 5 })]
    [TestCase("7,0,30,50", new int[0])]
    [TestCase("7,0,30,50,9", new[] { 9 })]
    public void Monster_dialog_uses_every_second_cell(string row, int[] lines)
    {
        SetTable("stage_dec_group", row);
        Assert.That(DialogScript.INIT());
        Assert.That(DialogScript.GET(7)!.dialogs, Is.EqualTo(lines));
    }

    /// <summary>
    /// A battle in which every card finds its target, as if a hero had fallen.
    /// </summary>
    sealed class FallenHero : BattleState
    {
        public override bool HasTarget(DefenceBuffScript card) => true;
    }
}
