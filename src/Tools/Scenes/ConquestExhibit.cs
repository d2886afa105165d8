/*
 * Runs one battle of the conquest mode for an offline player and records its outcome. Open signs
 * the player in, chooses class and place, registers the observer, and then requests a preview; the
 * battle's scene is loaded from the reply. When the battle ends, the observer stores the result,
 * writes its log and ends the exhibit.
 */
namespace Fablemarch.Tools;

public sealed class ConquestExhibit : AutoBattleExhibit
{
    public override string About =>
        "a battle of the conquest mode: place=1 (to 6) class=E (to S) lineup=7,2,53,58,42 hero=30 tech=20 gear=4 auto=1 (chooses the cards) seed=1 tap=Title/Weather";

    public override float Moment => 12;

    public override float? Longest => 3600;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings);
        OfflinePlayer.Enter(settings);
        var (master, march) = (GameMaster.Instance, ConquestGameManager.Instance);
        // A class that isn't in RANK_STR gives -1, which Max turns into the first rank.
        march.rank = Math.Max(0, SubViewConquest.RANK_STR.ToList().IndexOf(settings.Text("class", "E")));
        march.ConquestStart();
        march.SelectStageId = settings.Number("place", 1, 1, 6);
        master.Series.IsGoingOn = settings.Number("auto", 1) > 0;
        BattleObserver.ObserveNext(settings, result =>
        {
            Result = result;
            Write(settings, "record", result.Log);
            End(result.ToString());
        });
        // The preview and the seed have to be stored before LoadScene, so loading waits for this
        // reply.
        BattleMode.Get(GameMaster.SceneType.CONQUEST).Request(1, master.WhileAlive((BattlePreview? coming) =>
        {
            (master.SelectedBattle.Preview, master.SelectedBattle.Seed) = (coming!, settings.Text("seed", "1"));
            master.LoadScene(GameMaster.SceneType.CONQUEST, View.main, null, CommandManager.Mode.RECODING);
        }));
    }
}
