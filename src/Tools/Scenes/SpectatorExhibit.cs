/*
 * Follows a battle that another running game hosts, and ends with its result. After signing in,
 * SpectatorPlayback follows the host, and its callback loads the stage in CLIENT mode. Once the
 * scene has loaded, a BattleObserver waits for the end of the battle.
 */
namespace Fablemarch.Tools;

public sealed class SpectatorExhibit : Exhibit
{
    public override string About =>
        "watches a battle that runs with --scene battle --set host=yes: host=NAME stage=1-1 seed=1 (as in that battle)";

    public override float Moment => 12;

    /// <summary>Longest duration of the scene in seconds: the host's battle, and some time to wait for him.</summary>
    public override float? Longest => 400;

    public override bool IsGame => true;

    /// <summary>Result of the battle. Null until it is over.</summary>
    public BattleResult? Result { get; private set; }

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        // Lives in the persistent scene because it must outlast the loading of the stage; it is
        // destroyed when the battle ends.
        var host = new SceneObject("Following", loop.Scenes.Persistent).Add<SpectatorPlayback>();
        host.Follow(settings.Text("host"), () =>
        {
            BattleExhibit.Choose(settings);
            var master = GameMaster.Instance;
            master.SceneLoaded += Watch;
            master.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.CLIENT);

            void Watch(GameMaster.SceneType scene)
            {
                // Removes itself at the first load, so that later loads do not create a second
                // observer.
                master.SceneLoaded -= Watch;
                new SceneObject("Watch").Add<BattleObserver>().Ended += result =>
                {
                    Result = result;
                    host.Object.Destroy();
                    End(result.ToString());
                };
            }
        });
    });
}
