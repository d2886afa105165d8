namespace Fablemarch.Lobby;

/// <summary>
/// Loading page in power-saving mode: the number of the current run of the repeated battle, and the heroes who fight.
/// </summary>
public sealed class PowerSavingLoadingPage : BattleLoadingPage
{
    public required ScenePreview Place { get; set; }
    public required Label SavingModeDesc { get; set; }

    public override void Show(BattlePreview coming)
    {
        int last = GameMaster.Instance.GetLastRetryCount(), left = GameMaster.Instance.GetRetryCount();
        SavingModeDesc.Text =
            $"{Lang.Format("REPEAT_BATTLE_COUNT", $"{last - left + 1}/{last + 1}")}\n<size=19>{Lang.MSG("LOADING_BATTLE")}</size>";
        Place.Preparing = place => ShowLineup(place.Part("Party"), coming.Mode, "walk");
    }
}
