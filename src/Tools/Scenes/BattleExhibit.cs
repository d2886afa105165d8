/*
 * Runs a stage battle with the scene's options and ends the scene with its result. Open calls
 * Begin at once or, for host=yes, after sign-in and once the broadcast has opened. Begin sets up
 * the player and the stage through Choose and has GameMaster load the battle. When that scene is
 * loaded, Watch adds the observer, whose Ended event stores the result, writes the record and ends
 * the scene.
 */
namespace Fablemarch.Tools;

public sealed class BattleExhibit : AutoBattleExhibit
{
    const string FiveStarters = "7,2,53,58,42";

    public override string About =>
        $"a battle of the world: stage=1-1 (1-c3 for a challenge) lineup={FiveStarters} (or as a battle log contains it, with all levels and equipment) rank=1 tech=1 gear=0 raised=0 (number of heroes with a higher rank) seed=1 told=yes (the sub-stage was won before, so it has no story) record=FILE replay=FILE camera=1 (camera preset) endings=never (once, well or late: use of chain attacks) things=never (first, kept or all: use of objects on the field) tap=Send,BattleSlot3 vanish=0 (seconds between units that disappear) host=yes (others can watch it, see --log)";

    public override float Moment => 12;

    public override float? Longest => 330;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings, pause: 0.4f);
        if (settings.Text("host") == "yes")
            ExhibitSignIn.Enter(() =>
                new SceneObject("Broadcast", loop.Scenes.Persistent).Add<SpectatorBroadcast>().Opened = () =>
                    Begin(settings));
        else Begin(settings);
    }

    /// <summary>Sets the lineup, the stage and the random seed of the battle from the scene's options.</summary>
    internal static void Choose(Settings settings)
    {
        OfflinePlayer.Enter(settings,
            new((int)settings.Number("rank", 1), (int)settings.Number("tech", 1), settings.Number("gear"),
                (int)settings.Number("raised")));
        string stage = settings.Text("stage", "1-1");
        if (!OfflinePlayer.Exists(stage)) throw settings.Refuse("stage", "it should be like 3-2, or 3-c1 for a challenge");
        OfflinePlayer.Choose(stage, settings.Text("seed", "1"), settings.Text("told") == "yes");
    }

    void Begin(Settings settings)
    {
        // Runs first, so that a refused stage throws before the handler is attached and loading
        // starts.
        Choose(settings);
        string replay = settings.Text("replay");
        // Null means that no preset was asked for, and Watch then adds no cinema object. A plain 0
        // would count as a preset.
        int? camera = settings.Text("camera") == "" ? null : (int)settings.Number("camera");
        float pause = settings.Number("vanish");
        if (replay != "") UIDataManager.Instance.battleLog = File.ReadAllText(replay);
        var master = GameMaster.Instance;
        master.SceneLoaded += Watch;
        var recording = settings.Text("host") == "yes" ? CommandManager.Mode.HOST : CommandManager.Mode.RECODING;
        // A replay takes precedence over host=yes: the mode is then REPLAY, and the other two
        // modes apply only without a replay file.
        master.LoadScene(GameMaster.SceneType.STAGE, View.main, null,
            replay != "" ? CommandManager.Mode.REPLAY : recording);

        void Watch(GameMaster.SceneType scene)
        {
            // The handler removes itself on its first call; otherwise each later scene change
            // would add another observer.
            master.SceneLoaded -= Watch;
            var watch = new SceneObject("Watch");
            if (camera is { } preset)
                Resources.Load<SceneObject>("tools/cinema")!.Copy().Get<SkillCinema>()!.fileNo = preset;
            if (pause > 0) watch.Add<RandomUnitRemoval>().Pause = pause;
            var end = watch.Add<BattleObserver>();
            end.Player = SimulatedPlayer.Of(settings);
            if (settings.Text("skills") == "yes") end.CountTargets();
            end.Ended += result =>
            {
                Result = result;
                Write(settings, "record", result.Log);
                // With a broadcast in the scene, End waits until the broadcast reports that it has
                // closed.
                if (Loop.Current.Scenes.Get<SpectatorBroadcast>() is { } shown)
                    shown.Closed = () => End(result.ToString());
                else End(result.ToString());
            };
        }
    }
}
