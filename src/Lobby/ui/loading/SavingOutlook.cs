namespace Fablemarch.Lobby;

/// <summary>While power is saved: which of how many marches it is, and nothing else.</summary>
public sealed class SavingOutlook : Outlook
{
    public required Label SavingModeDesc { get; set; }

    public override void Show(BattlePreview coming)
    {
        int last = GameMaster.Instance.GetLastRetryCount(), left = GameMaster.Instance.GetRetryCount();
        SavingModeDesc.Text = $"{Lang.FILLED("REPEAT_BATTLE_COUNT", $"{last - left + 1}/{last + 1}")} {Lang.MSG("LOADING_BATTLE")}";
    }
}
