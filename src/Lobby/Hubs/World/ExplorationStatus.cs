namespace Fablemarch.Lobby;

/// <summary>
/// Icons on the world map for the heroes of one race: they show whether some are exploring, and whether some are back
/// with a reward.
/// </summary>
public sealed class ExplorationStatus : Component
{
    public Unit.RACE Race { get; set; }

    public required SceneObject ExplorationOnEffect { get; set; }
    public required SceneObject ExplorationRewardEffect { get; set; }

    protected override void OnFrame()
    {
        (bool isOut, bool isBack) = (false, false);
        for (int slot = 0; slot < HeroData.EXPLORATION_MAX; slot++)
        {
            if (StageUnitScript.GET(HeroData.GET_EXPLORATION_HERO(slot))?.race != Race) continue;
            bool isHome = HeroData.GET_EXPLORATION_REMAIN_TIME(slot) <= 0;
            (isOut, isBack) = (isOut || !isHome, isBack || isHome);
        }
        (ExplorationOnEffect.Active, ExplorationRewardEffect.Active) = (isOut, isBack);
    }
}
