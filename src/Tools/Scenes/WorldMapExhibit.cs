/*
 * Prepares an advanced player and opens either the world map or the lineup screen, depending on
 * the option "open". After sign-in, Advance fills in the progress, then the lineup is replaced if
 * asked for, and the scene switch comes last. Page selects the part of the world map that opens
 * directly. What needs a loaded view is left to Show, which runs when the scene has loaded and
 * presses the remaining buttons or changes data there.
 */
namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the world map and the lineup screen for an advanced sample player. The progress exists
/// only in this game, not on the server.
/// </summary>
public sealed class WorldMapExhibit : Exhibit
{
    const int HighestRank = 42; // Rank of the player's strongest hero. The others have up to 10 ranks less.

    public override string About =>
        "the world map, lineup and exploration screens of an advanced player: told=7 (finished stages), open=next, tale, finds, favour (of=3, done=20), porch, night, camp, board, endings (of=9) or company, lineup=7,2,53,58,42, tap=1235x415";

    public override float Moment => 7;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        Advance(settings.Number("told", 7, 0, StageDataScript.GET_LIST().Length));
        ScriptedTaps.Follow(loop, settings);
        string open = settings.Text("open");
        // Two of these heroes can begin a chain attack, and two can continue it.
        if (open == "endings")
            LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up = [46, 3, 49, 19, 1];
        // This comes after the heroes set for "endings", so a lineup given as an option wins over
        // them.
        if (settings.Units("lineup", "") is { Length: > 0 } lineup)
            LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up = lineup;
        bool isCamp = open is "camp" or "board" or "endings" or "company";
        // The option counts from 1 and the code from 0: of=3 becomes index 2.
        int whose = (int)settings.Number("of", 1) - 1, done = (int)settings.Number("done");
        // Show must be registered before the switch that loads the scene, since it looks up views
        // of that scene.
        GameMaster.Instance.SceneLoaded += _ => Show(open, whose, done);
        GameMaster.Instance.SceneToUIFlow(isCamp ? View.lineup : View.world,
            isCamp
                ? LineupView.BuildInitData(LineupManager.KIND.WORLD)
                : WorldView.BuildInitData(Page(open), (int)Unit.RACE.MYTHOLOGY));
    });

    /// <summary>
    /// "next" gets no page here, because Show finishes a stage first and then opens the map again.
    /// </summary>
    static WorldView.View Page(string open) => open switch
    {
        "tale" or "finds" => WorldView.View.stageInfo,
        "favour" => WorldView.View.weekMission,
        "porch" => WorldView.View.exploration,
        "night" => WorldView.View.challengeInfo,
        _ => WorldView.View.none,
    };

    void Show(string open, int whose, int done)
    {
        var camp = UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!;
        if (camp.Object.Active)
        {
            if (open == "board") camp.OnClickFormation();
            if (open == "endings")
            {
                var lineups = LineupManager.Instance;
                // The index must lie within the sets that the current lineup allows, so "of"
                // depends on the five heroes chosen.
                var ending =
                    LineupManager.ChainAttackSets(lineups.GetLineup(LineupManager.KIND.WORLD, completed: false))[whose];
                // The set is stored as hero IDs joined by commas, with 0 for an empty place. It is
                // stored before the settings open.
                lineups.SetChainAttack(LineupManager.KIND.WORLD,
                    string.Join(',', ending.Select(hero => hero?.ID ?? 0)));
                camp.OnClickChainAttackSetting();
            }
            if (open == "company") camp.OnClickRecommendInfo();
        }
        if (open == "next")
        {
            // Picks the first unfinished stage in list order. Finishing it, returning to the main
            // view and pushing the map after a delay makes the map open with that stage newly
            // done.
            var stage =
                StageDataScript.GET_LIST().FirstOrDefault(stage => !UserData.Instance.IsCompletedStage(stage.ID));
            if (stage == null)
            {
                End("open=next needs a player who has not finished all stages.", exitCode: 1);
                return;
            }
            UserData.Instance.SetStageNow(stage.ID, stage.SubStageCount + 1);
            UIViewManager.Instance.GoMain();
            UIViewManager.Instance.After(1, () => UIViewManager.Instance.PushView(View.world));
        }
        if (open == "favour")
        {
            // The count is changed before Init is called for the same mission.
            UserRecord.Instance.GetWorldMission(whose)!.c = done;
            UIViewManager.Instance.GetUIView(View.world)!.Object.GetBelow<WorldMissionInfo>(hiddenToo: true)!.Init(
                whose);
        }
        if (open == "finds")
            UIViewManager.Instance.GetUIView(
                View.world)!.Object.Get<WorldView>()!.HeroLineupController.OnClickDropInfo();
    }

    static void Advance(int told)
    {
        var user = UserData.Instance;
        user.Gold = 1_284_500;
        user.Chip = 3_420;
        user.Ball = 216;
        user.BallSuper = 38;
        // Stage IDs must run from 1 without gaps, as each is looked up directly. The remainder by
        // 4 varies the results: stage 7 gets 3 extra upgrade steps and challenge levels 1 to 4,
        // stage 4 gets no extra step and level 1 only.
        for (int id = 1; id <= told; id++)
        {
            var stage = StageDataScript.GET(id)!;
            user.SetStageNow(id, stage.SubStageCount + 1);
            user.SetStageUpgradeOrDowngrade(id, stage.SubStageCount + 1 + id % 4);
            for (int level = 1; level <= id % 4 + 1; level++) user.SetCompleteChallenge(id, level);
        }
        // With told=7, stage 8 is under way at sub-stage 2.
        user.SetStageNow(told + 1, 2);
        GameMaster.Instance.SetSelectedStage(told - 1);
        foreach (var hero in HeroData.GET_HERO_DATAS())
        {
            // The remainders spread the heroes: ID 13 gets rank 42 - 2 = 40 and tech 39 - 4 = 35.
            // Ranks stay within 32 to 42 and tech within 31 to 39.
            hero.Purchase();
            (hero.Rank, hero.Tech) = (HighestRank - hero.ID % 11, HighestRank - 3 - hero.ID % 9);
        }
        // Takes at most two heroes of the race that the world map is opened with, leaving out
        // those in a lineup.
        var away = HeroData.GET_HERO_DATAS()
            .Where(hero =>
                hero.UNIT_SCRIPT.race == Unit.RACE.MYTHOLOGY
                && !LineupManager.Instance.IsLineup(hero.ID, useSlot: false)).Take(2).ToList();
        long now = (long)TimeUtil.GetUnixTimestamp();
        // The first hero's time lies a minute in the past, the second's 5 hours, 11 minutes and 40
        // seconds ahead, so the two explorations differ.
        for (int i = 0; i < away.Count; i++)
            HeroData.SET_EXPLORATION(i, away[i].ID, $"{now + (i == 0 ? -60 : 18_700)}", 8);
    }
}
