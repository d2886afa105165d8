/*
 * Describes a friendly duel and requests it from the server. Request sends the name of the
 * opponent in the shared SelectedBattle, so one must be chosen before. A successful reply puts the
 * seed and sync rate there and passes a preview to the callback.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Mode for a battle against a member of the same clan, without rewards.</summary>
public sealed class FriendlyMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.FRIENDLY;

    public override LineupManager.KIND Lineup => LineupManager.KIND.FRIENDLY;

    public override bool NeedsFullLineup => true;

    public override string Scene => "League";

    public override string Music => "BGM_League";

    public override bool IsDuel => true;

    protected override string ResultTitle => Lang.MSG("FRIENDLY");

    static SelectedBattle Next => GameMaster.Instance.SelectedBattle;

    public override void Request(int run, Action<BattlePreview?> answered) =>
        FriendlyStart.Request(Next.Opponent.Name, reply =>
        {
            if (!reply.IsSucceed())
            {
                // Null tells the caller that there is no battle to preview. The selected battle is
                // still unchanged here.
                answered(null);
                return;
            }
            Next.Seed = reply.seed;
            // Replaces only Sync, so the name and other data of the chosen opponent are kept.
            Next.Opponent = Next.Opponent with { Sync = UserData.Instance.GetSyncRate(reply.enemy_exp) };
            answered(BattlePreview.OfDuel(this, reply.user_banner, reply.enemy_banner, reply.enemy_hero_info));
        });

    public override Collider Wall(StageResourceManager field) => field.leagueWall;

    public override LineupRankingPage Page(ResultUIData result) => new(2, 0, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.FriendlyLoader();

    public override void Leave() => GameMaster.Instance.ToClanSelection();
}
