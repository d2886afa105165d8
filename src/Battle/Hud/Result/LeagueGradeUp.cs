/*
 * Waits in a coroutine until the rewards have appeared, then opens the grade panel for a fixed
 * time; ResultAutoRepeat holds its countdown while IsPlaying is true.
 */
namespace Fablemarch.Battle;

/// <summary>Shows that the player has reached a new league grade, after the rewards were shown.</summary>
sealed class LeagueGradeUp(ResultUIManager screen)
{
    const float GradeSeconds = 3.8f; // Seconds for which the new grade is shown.

    public bool IsPlaying { get; private set; }

    public IEnumerator<Wait> Play(ResultUIData result)
    {
        // Set before the wait for the rewards, so that the countdown can't start between them and
        // the grade.
        IsPlaying = true;
        yield return Wait.Until(() => !screen.RewardsPanel.IsPlaying);
        if (ITutorial.Current.IsPlaying)
        {
            // The tutorial shows grade E whatever the result contains; null hides the earlier
            // grade.
            yield return Wait.For(ShowGrade(null, "E"));
            screen.GoOn();
        }
        else if (result.isGradeUp) yield return Wait.For(ShowGrade(result.league_before_grade, result.league_grade!));
        IsPlaying = false;
    }

    IEnumerator<Wait> ShowGrade(string? before, string now)
    {
        screen.BeforeGrade.Object.Active = before != null;
        screen.BeforeGrade.Sprite = before == null ? null : Letter(before);
        screen.Grade.Sprite = Letter(now);
        screen.GradePanel.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.league_rank_up);
        yield return Wait.Seconds(GradeSeconds);
        screen.GradePanel.Active = false;
    }

    /// <summary>
    /// Lower case matches the resource names: "E" loads league/league_grade_e.
    /// </summary>
    static Sprite? Letter(string grade) => Resources.Load<Sprite>($"league/league_grade_{grade.ToLowerInvariant()}");
}
