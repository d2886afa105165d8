/*
 * Describes a friendly duel, whose scene, music, wall and book page are fixed and hang on no grade
 * or stage; leaving it leads to the clan selection.
 */
namespace Fablemarch.Game;

/// <summary>Against somebody of the same company, for nothing but the fun of it.</summary>
public sealed class FriendlyMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.FRIENDLY;

    public override LineupManager.KIND Lineup => LineupManager.KIND.FRIENDLY;

    /// <summary>
    /// LeagueMode names the same scene for its grades up to 2, so both share what is in it.
    /// </summary>
    public override string Scene => "League";

    public override string Music => "BGM_League";

    public override bool IsDuel => true;

    protected override string ResultTitle => Lang.MSG("FRIENDLY");

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override Collider Wall(StageResourceManager field) => field.leagueWall;

    public override BookPage Page(ResultUIData result) => new(2, 0, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.FriendlyLoader();

    public override void Leave() => GameMaster.Instance.ToClanSelection();
}
