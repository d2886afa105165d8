/*
 * Shows the loading screen of one battle mode with a gauge that stands at 62 percent. Open enters
 * an offline player, lets Preview describe the battle and stores that in SelectedBattle. The usual
 * modes then copy BattleLoadingScene, while the saving mode marks a series as going on and fills a
 * separate page directly.
 */
using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Tools;

/// <summary>Development scene that shows the loading screens of all battle modes.</summary>
public sealed class LoadingExhibit : Exhibit
{
    /// <summary>
    /// These are names of figures, not unit IDs; Preview uses them for the own side and Others for
    /// the opposing one.
    /// </summary>
    static string[] Five => ["siegfried", "joan", "redhood", "sun_wukong", "hare"];

    static string[] Others => ["gilgamesh", "annebonny", "pussinboots", "medusa", "nightingale"];

    public override string About =>
        "the loading screens: mode=stage, league, friendly, tombstone, defence, summon, conquest, bridge or saving, unit=9430 (monster of the summon mode)";

    public override void Open(Loop loop, Settings settings)
    {
        // Skipped if the core scripts are loaded already, for instance by a scene shown earlier.
        if (!ScriptManager.IsCoreLoaded) UIDataManager.Instance.Init();
        OfflinePlayer.Enter(settings);
        string mode = settings.Text("mode", "stage");
        var master = GameMaster.Instance;
        UserData.Instance.SetStageNow((int)settings.Number("stage", 1), 2);
        // The monster is looked up in every mode, although only summon uses it.
        master.SelectedBattle.Preview = Preview(mode, (int)settings.Number("stage", 1),
            (int)settings.Number("round", 11), StageUnitScript.GET(settings.Unit("unit", 9430))!);
        master.LoadingGauge = 0.62f;
        if (mode != "saving")
        {
            Resources.Load<SceneObject>("BattleLoadingScene")!.Copy().Active = true;
            return;
        }
        (master.LoadedScene, master.Series.IsGoingOn) = (SceneType.STAGE, true);
        // The page is filled before it becomes active; hiddenToo lets the search find the
        // component until then.
        var page = Resources.Load<SceneObject>("screens/loading_saving")!.Copy();
        page.GetBelow<BattleLoadingPage>(hiddenToo: true)!.Show(master.SelectedBattle.Preview);
        page.Active = true;
    }

    /// <summary>
    /// The first three modes are parsed as SceneType names regardless of case, so a mode added
    /// there must match an enum member. Defence takes the bridge preview and changes its round to 0
    /// and its weather to snow. The last case serves stage, saving and unknown texts, with the
    /// enemies replaced by a fixed five.
    /// </summary>
    static BattlePreview Preview(string mode, int stage, int round, StageUnitScript monster) => mode switch
    {
        "league" or "friendly" or "tombstone" => new(Enum.Parse<SceneType>(mode, ignoreCase: true))
        {
            Own = new("1;TeaAndMaps;Mio;412", Five),
            Other = new("4;;TomThimble;62", Others),
        },
        "defence" => DefenceMode.Preview(round) with { DefenceRound = 0, Weather = StageDataScript.ENV.SNOW },
        "summon" => new(SceneType.WARISLAND_SUMMON)
        {
            Title = monster.name,
            Progress = Lang.Format("LOADING_HEALTH", 82),
            Weather = StageDataScript.ENV.DUST,
            SummonFigure = monster.template,
        },
        "conquest" => new(SceneType.CONQUEST)
        {
            Title = StageDataScript.GET(stage)!.Name,
            Progress = Lang.Format("LOADING_FIGHT", 3, 5),
        },
        "bridge" => DefenceMode.Preview(round),
        _ => WorldMode.Choose(stage, 2, "seed") with
        {
            Enemies = ["crumbcrow", "twigbailiff", "oldoven", "gumlobber", "understudy"],
        },
    };
}
