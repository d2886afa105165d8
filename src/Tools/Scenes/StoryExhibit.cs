/*
 * Plays the story scenes of a stage one after another without a real fight. Read checks the chosen
 * stage, and Open places three heroes and, if wanted, a talking monster. The coroutine Tell then
 * goes through sub-stages, sections and moments, and plays each event that exists. Before each
 * one, Settle moves camera, units and the boss's place to the section, using the list of units
 * that Open has filled. The scene ends after the last event, with the number of scenes told.
 */
namespace Fablemarch.Tools;

public sealed class StoryExhibit : Exhibit
{
    /// <summary>
    /// TalkingMonsterId: ID of a monster that can talk all the time. DialogId: ID of the texts that it says.
    /// </summary>
    const int TalkingMonsterId = 1001, DialogId = 100;

    const float BossX = 17; // Distance from the start of the section at which the boss lies, in metres.
    const float SectionMiddle = 7.5f; // Position of the section's middle along the z axis, in metres.

    /// <summary>
    /// Tell tries the moments of a section in this order, so it is also the order in which the
    /// scenes are seen.
    /// </summary>
    static IReadOnlyList<StageEventScript.SECTION_KIND> Moments { get; } =
    [
        StageEventScript.SECTION_KIND.START_FIRST_HERO, StageEventScript.SECTION_KIND.START_FIRST_HERO_IN_BATTLE,
        StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR,
        StageEventScript.SECTION_KIND.LOW_HP_BOSS, StageEventScript.SECTION_KIND.DIE_BOSS,
        StageEventScript.SECTION_KIND.END,
    ];

    public override string About =>
        "all story scenes of a stage, each at its place and in order: stage=3, or stage=3-1 for a sub-stage; mutter=yes (a monster talks at the same time)";

    public override float Moment => 3;

    public override float? Longest => 300;

    /// <summary>Reads the stage and the sub-stage, which is 0 if all of them are wanted.</summary>
    static (int Stage, int Only) Read(Settings settings)
    {
        // The stage tables must be loaded before StageDataScript.GET is asked below.
        if (!ScriptManager.IsCoreLoaded) ScriptManager.LoadAllScripts(true);
        string[] parts = settings.Text("stage", "1-1").Split('-');
        int only = 0;
        // "3" gives (3, 0) and "3-1" gives (3, 1). Refused are "3-0", "3-1-1", an unknown stage
        // and a sub-stage above SubStageCount.
        if (parts.Length <= 2 && int.TryParse(parts[0], out int stage) && StageDataScript.GET(stage) is { } row
            && (parts.Length < 2 || int.TryParse(parts[1], out only) && only > 0 && only <= row.SubStageCount))
        {
            return (stage, only);
        }
        throw settings.Refuse("stage", "it should be like 3, or 3-1 for a sub-stage");
    }

    public override void Open(Loop loop, Settings settings)
    {
        var (stage, only) = Read(settings);
        var battle = new TestBattle(loop, scene: $"stage_{stage}");
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        GameMaster.Instance.SelectedBattle.StageID = stage;
        GameMaster.Instance.SelectedBattle.StageNow = 1;
        var units = new List<(SceneObject Who, Vector3 Place)>();
        for (int hero = 1; hero <= 3; hero++)
        {
            // Places are relative to the start of a section. The heroes get x 3.5, 6 and 8.5 with
            // z 12, 9 and 6, so they stand in a slanted row.
            var place = new Vector3(2.5f * hero + 1, 0, 15 - 3 * hero);
            units.Add((battle.Place(hero, isBlue: true, place.X, place.Z), place));
        }
        if (settings.Text("mutter") == "yes") units.Add((Mutter(battle), new(21, 0, 12)));
        battle.Controller.Start(Tell(battle.Field.stageEvent!));

        IEnumerator<Wait> Tell(EventSceneHandler story)
        {
            yield return Wait.Seconds(0.1f);
            int scenes = 0;
            int[] pages = only > 0 ? [only] : [.. Enumerable.Range(1, StageDataScript.GET(stage)!.SubStageCount)];
            foreach (int page in pages)
            {
                var map = MapJsonManager.GetSaveJsonToObject(loop.Assets.Text($"map/{stage}-{page}.json")!).S;
                // The map and the expected page are set before the sections are searched, since
                // the events belong to one sub-stage.
                BattleContext.MapSettings.stage = map;
                story.Expect(stage, page);
                for (int section = 0; section < map.WC; section++)
                    foreach (var moment in Moments)
                    {
                        if (!story.isEventExist(section, moment)) continue;
                        scenes++;
                        // Comes before PlayEvent, so that the scene starts with everyone in its
                        // section.
                        Settle(battle.Controller, section);
                        story.PlayEvent(section, moment);
                        while (story.IsEventPlaying()) yield return Wait.Frame;
                        // Leaves a short gap, so that two scenes do not run into each other.
                        yield return Wait.Seconds(1);
                    }
            }
            End($"{scenes} scenes told in {loop.Clock.Now:0} s");
        }

        void Settle(StagePlayController controller, int section)
        {
            // The wave is set before the controller is asked where that wave starts.
            controller.wave = section;
            var start = new Vector3(controller.GetWaveStartPosX(), 0, 0);
            BattleContext.Camera.Transform.Position = start;
            controller.bossDiePos = start + new Vector3(BossX, 0, SectionMiddle);
            // With a start of 24, the first hero goes to x 27.5. Setting the place anew each time
            // also undoes what an earlier scene did to it.
            foreach (var (who, place) in units) who.Transform.Position = start + place;
        }
    }

    /// <summary>Places a monster that speaks.</summary>
    static SceneObject Mutter(TestBattle battle)
    {
        // The position 0, 0 is only temporary: Settle moves the monster along with the heroes.
        var monster = battle.Place(TalkingMonsterId, isBlue: false, 0, 0);
        var dialog = monster.Add<MobDialog>();
        // Takes only the texts from the existing script; term and rate are set here, so that it
        // keeps talking.
        dialog.SetData(
            new DialogScript(Cells.Blank) { term = 2, rate = 100, dialogs = DialogScript.GET(DialogId)!.dialogs });
        dialog.StartMobDialog();
        return monster;
    }
}
