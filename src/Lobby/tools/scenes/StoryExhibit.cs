/*
 * Plays whatever scenes a stage has for a fixed set of moments, one after the other, in an arena
 * with three heroes and a monster that keeps talking. Open reads the stage, fills the arena,
 * starts the monster's dialog and hands the Tell coroutine to the arena's controller. Tell then
 * asks the stage's event handler about each section and moment, waits until a scene is over, and
 * ends the exhibit with their number and the time.
 */
using System.Globalization;

namespace Fablemarch.Lobby;

public sealed class StoryExhibit : Exhibit
{
    /// <summary>A monster who has something to say all the time.</summary>
    const int Mutterer = 1001, Lines = 100;

    static IReadOnlyList<StageEventScript.SECTION_KIND> Moments { get; } =
    [
        StageEventScript.SECTION_KIND.START_FIRST_HERO, StageEventScript.SECTION_KIND.START_FIRST_HERO_IN_BATTLE, StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR,
        StageEventScript.SECTION_KIND.LOW_HP_BOSS, StageEventScript.SECTION_KIND.DIE_BOSS, StageEventScript.SECTION_KIND.END,
    ];

    public override string About => "everything that is told in a stage, one scene after the other, while a monster mutters: --set stage=3-1";

    public override float Moment => 3;

    public override float? Longest => 200;

    public override void Open(Loop loop, Settings settings)
    {
        // "3-1" becomes [3, 1]; a missing or empty setting counts as 1-1, and a part that is no
        // whole number makes int.Parse throw.
        int[] stage = [.. (settings.Text("stage") is { Length: > 0 } wanted ? wanted : "1-1").Split('-').Select(part => int.Parse(part, CultureInfo.InvariantCulture))];
        // Only the first number chooses the scene: "3-1" loads stage_3. The second goes to the
        // game master below, where a missing one or zero becomes 1.
        var arena = new Arena(loop, scene: $"stage_{stage[0]}");
        arena.Field.battleManager.Object.Get<Canvas>()!.Enabled = false;
        var master = GameMaster.Instance;
        (master.SelectedStageID, master.SelectedStageNow) = (stage[0], stage.ElementAtOrDefault(1) is > 0 and var part ? part : 1);
        // Heroes 1, 2 and 3 get the places (6, 3), (5, 6) and (6, 9).
        for (int hero = 1; hero <= 3; hero++) arena.Place(hero, isBlue: true, 5 + hero % 2, 3 * hero);
        var monster = arena.Place(Mutterer, isBlue: false, 18, 8).Add<MobDialog>();
        monster.SetData(new DialogScript(Cells.Blank) { term = 2, rate = 100, dialogs = DialogScript.GET(Lines)!.dialogs });
        monster.StartMobDialog();
        arena.Controller.Start(Tell(arena.Field.stageEvent!));

        IEnumerator<Wait> Tell(EventSceneHandler story)
        {
            yield return Wait.Seconds(0.1f);
            int scenes = 0;
            // The section is the outer loop, so its six moments are asked in the order of Moments
            // before the next section begins: 30 questions at most.
            for (int section = 0; section < 5; section++)
                foreach (var moment in Moments)
                {
                    if (!story.isEventExist(section, moment)) continue;
                    scenes++;
                    story.PlayEvent(section, moment);
                    while (story.IsEventPlaying()) yield return Wait.Frame;
                    yield return Wait.Seconds(1);
                }
            End($"{scenes} scenes told in {loop.Clock.Now:0} s");
        }
    }
}
