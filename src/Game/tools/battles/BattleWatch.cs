namespace Fablemarch.Game;

/// <summary>Sees how a battle ends, and stops before its result is told: there is no account that it counts for.</summary>
sealed class BattleWatch : Component
{
    bool isWon;

    /// <summary>Called once, with whether the heroes have won.</summary>
    public event Action<StagePlayController, bool> Ended = delegate { };

    protected override void OnLate()
    {
        if (FactoryManager.Instance?.PlayController is not { Destroyed: false, isOver: true } battle) return;
        if (CommandManager.Instance.commandMode != CommandManager.Mode.CLIENT)
        {
            isWon = !battle.hmanager.CheckBlueDefeat() && battle.isMobDefeat(); // Afterwards the losers fall, whoever they are.
            return;
        }
        battle.StopAll();
        Ended(battle, isWon);
        Enabled = false;
    }
}
