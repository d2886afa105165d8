/*
 * Shows the grade celebration as a coroutine once the rewards have finished playing. GradeUp holds
 * playGradeupDirection true from its start to its end, even when there is no new grade to show,
 * and ShowGrade keeps the panel open for GradeTime.
 */
namespace Fablemarch.Game;

// A new class on the green is celebrated after the rewards.
public sealed partial class ResultUIManager
{
    const float GradeTime = 3.8f;

    IEnumerator<Wait> GradeUp(ResultUIData result)
    {
        playGradeupDirection = true;
        yield return Wait.Until(() => !RewardsPanel.IsPlaying);
        if (LobbyCalls.IsTutorialPlaying())
        {
            // With no earlier grade, BeforeGrade stays hidden and only the E is seen.
            yield return Wait.For(ShowGrade(null, "E"));
            GoOn();
        }
        else if (result.isGradeUp) yield return Wait.For(ShowGrade(result.league_before_grade, result.league_grade!));
        playGradeupDirection = false;
    }

    IEnumerator<Wait> ShowGrade(string? before, string now)
    {
        (BeforeGrade.Object.Active, BeforeGrade.Sprite, Grade.Sprite) = (before != null, before == null ? null : Letter(before), Letter(now));
        GradePanel.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.league_rank_up);
        yield return Wait.Seconds(GradeTime);
        GradePanel.Active = false;
    }

    static Sprite? Letter(string grade) => Resources.Load<Sprite>($"league/league_grade_{grade.ToLowerInvariant()}");
}
