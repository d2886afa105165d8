namespace Fablemarch.Battle;

/// <summary>
/// Widget that shows the rewards of a lost battle, which are only gold and yarn, and a league grade that was lost with
/// it.
/// </summary>
public sealed class DefeatGains : Widget
{
    public SceneObject Gold { get; set; } = null!;

    public SceneObject Ball { get; set; } = null!;

    /// <summary>Label with the league grade before and after the match. Hidden if it is the same.</summary>
    public SceneObject Grade { get; set; } = null!;

    public void Show(ResultUIData result)
    {
        // The result page of a defence shows the sum of all its rounds.
        bool isPaid = BattleMode.Get(result.kind) is { RewardsImmediately: true, IsDefence: false };
        Show(Gold, isPaid ? result.gold : 0, result.GetGoldString());
        Show(Ball, isPaid ? result.ball : 0, result.GetBallString());
        Grade.Active = result.league_before_grade != result.league_grade;
        Grade.Part<Label>("Text").Text = Lang.Format("Grade", $"{result.league_before_grade} → {result.league_grade}");
    }

    static void Show(SceneObject amount, int count, string text)
    {
        amount.Active = count > 0;
        amount.Part<Label>("Label").Text = text;
    }
}
