/*
 * Checks the tutorial steps and the story scenes. Each test defines rows in which only the
 * relevant columns are filled, loads them with INIT and looks them up by kind, stage or id. The
 * static ids that the tutorial table derives from its rows are reset when a load fails.
 */
namespace Fablemarch.Game.Tests;

public sealed class StoryTableTests : TableBed
{
    const int FirstLogin = (int)TutorialScript.SORT.FIRST_LOGIN;

    [Test]
    public void Tutorial_table_gives_the_ids_of_its_main_steps()
    {
        // The last id is the highest one of kind FIRST_LOGIN: 30, although row 9 comes after it
        // and row 40 is higher but of another kind. Column 15 marks the steps for skipping (105)
        // and for the league (203).
        SetTable("tutorial", Row(35, (0, 20), (3, FirstLogin), (15, 105)),
            Row(35, (0, 30), (3, FirstLogin), (15, 203), (28, 5)), Row(35, (0, 9), (3, FirstLogin)),
            Row(35, (0, 40), (3, 2), (15, 105)));
        Assert.That(TutorialScript.INIT());
        Assert.That(
            (TutorialScript.LAST_TUTORIAL_ID, TutorialScript.SKIP_TUTORIAL_ID, TutorialScript.LEAGUE_TUTORIAL_ID),
            Is.EqualTo((30, 20, 30)));
        // Only step 30 has a value in column 28, which makes IsAlhaPanel true.
        Assert.That(
            (TutorialScript.GET_SORT(TutorialScript.SORT.FIRST_JOE)?.tutorial_Id, TutorialScript.GET(30)!.IsAlhaPanel(),
                TutorialScript.GET(20)!.IsAlhaPanel()),
            Is.EqualTo((40, true, false)));

        // The repeated id fails the load, and the last id returns from 30 to 0.
        SetTable("tutorial", Row(35, (0, 20), (3, FirstLogin)), Row(35, (0, 20)));
        Assert.That((TutorialScript.INIT(), TutorialScript.LAST_TUTORIAL_ID, TutorialScript.GET(20)),
            Is.EqualTo((false, 0, default(TutorialScript))));
        Assert.That(TakeFaults(), Does.Contain("EXIST_ID"));
    }

    [Test]
    public void Scenes_of_a_stage_list_each_actor_once()
    {
        SetTable("stage_event",
            Row(27, (0, 1), (4, 1), (5, 2), (8, 3), (25, "3;4")),
            Row(27, (0, 2), (4, 1), (5, 2), (8, 3), (25, "4;3")),
            Row(27, (0, 3), (4, 1), (5, 2), (8, 3), (23, 102), (25, "3;4"), (26, 9)),
            Row(27, (0, 4), (4, 1), (5, 2), (8, 4), (25, "8")),
            Row(27, (0, 5), (1, 2), (2, 1)),
            Row(27, (0, 6), (1, 2), (3, 77)));
        Assert.That(StageEventScript.INIT());
        // Scenes 1 and 2 name the same actors in a different order and give one group. Scene 3
        // adds only 9 although it names 3 and 4 too. Scene 4 differs in column 8, and its actor 8
        // is left out.
        Assert.That(StageEventScript.FindHeros(1, 2), Is.EqualTo(new[] { new[] { 3, 4 }, [9] }));
        // The null entry shows that the given list is emptied before it is filled. If it stayed,
        // reading its ID would throw.
        var scenes = new List<StageEventScript> { null! };
        StageEventScript.GetAllCurrentEvents(1, 2, scenes);
        Assert.That(scenes.Select(scene => scene.ID), Is.EqualTo(new[] { 1, 2, 3, 4 }));
        // The wave event is found by its own id, 5, but the buff selection by the 77 in column 3.
        Assert.That((StageEventScript.FindDefenceWaveEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, 5)?.ID,
            StageEventScript.FindDefenceEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 77)?.ID),
            Is.EqualTo((5, 6)));
    }

    /// <summary>
    /// The pairs work in both directions, 10 with 11 and 12 with 13. A direction without a partner,
    /// such as 5, gives 0.
    /// </summary>
    [TestCase(10, 11)]
    [TestCase(11, 10)]
    [TestCase(12, 13)]
    [TestCase(13, 12)]
    [TestCase(5, 0)]
    public void Some_entrances_come_in_pairs(int one, int other) =>
        Assert.That((int)StageEventScript.GetSameTimeDirection((StageEventScript.SCREEN_DIRECTION)one),
            Is.EqualTo(other));
}
