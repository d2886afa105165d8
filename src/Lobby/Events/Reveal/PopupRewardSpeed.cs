namespace Fablemarch.Lobby;

/// <summary>Progress bar that is shown when many balls are opened at once.</summary>
public sealed class PopupRewardSpeed : Component
{
    const int BallCount = 1000; // Number of balls that are opened.

    /// <summary>Number of balls that the progress bar counts per real second.</summary>
    const float BallsPerSecond = 300;

    /// <summary>
    /// Degrees by which the ball has turned at the end (FinalAngle), and its final size as a share of the original one
    /// (FinalSize).
    /// </summary>
    const float FinalAngle = 2160, FinalSize = 0.45f;

    /// <summary>Real seconds for which the final text is shown.</summary>
    const float FinalTextSeconds = 0.4f;

    public required Image Gague { get; set; }

    public required Label GaugeText { get; set; }

    /// <summary>The ball, which gets smaller while balls are opened. The <see cref="Yarn"/> on it turns.</summary>
    public required SceneObject Ball { get; set; }

    public required SceneObject Yarn { get; set; }

    public IEnumerator<Wait> Count()
    {
        yield return Wait.Over(BallCount / BallsPerSecond, share =>
        {
            Gague.Amount = share;
            Yarn.Transform.LocalEuler = new(0, 0, -FinalAngle * share);
            Ball.Transform.LocalScale = new(1 - (1 - FinalSize) * share, 1 - (1 - FinalSize) * share, 1);
            GaugeText.Text = string.Create(Lang.Notation,
                $"{Lang.MSG("REWARD_POPUP_SPEED_PROGRESS")}({(int)(share * BallCount)}/{BallCount:#,##0})");
        }, isReal: true);
        string all = BallCount.ToString("#,##0", Lang.Notation);
        GaugeText.Text = Lang.Format("REWARD_POPUP_SPEED_COMPLETE", all, all);
        yield return Wait.RealSeconds(FinalTextSeconds);
    }
}
