namespace Fablemarch.Battle;

/// <summary>Widget that shows the rewards of a lost battle. A defeat gives only gold and yarn.</summary>
public sealed class DefeatGains : Widget
{
    public SceneObject Gold { get; set; } = null!;

    public SceneObject Ball { get; set; } = null!;

    public void Show(ResultUIData result)
    {
        // The result page of a defence shows the sum of all its rounds.
        bool isPaid = BattleMode.Get(result.kind) is { RewardsImmediately: true, IsDefence: false };
        Show(Gold, isPaid ? result.gold : 0, result.GetGoldString());
        Show(Ball, isPaid ? result.ball : 0, result.GetBallString());
    }

    static void Show(SceneObject amount, int count, string text)
    {
        amount.Active = count > 0;
        amount.Part<Label>("Label").Text = text;
    }
}
