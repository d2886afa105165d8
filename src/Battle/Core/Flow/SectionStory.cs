namespace Fablemarch.Battle;

/// <summary>
/// Plays the story scenes of a section (part of a stage with one fight), and knows whether the battle waits for one.
/// </summary>
sealed class SectionStory(StagePlayController course)
{
    /// <summary>Whether a story scene is running for which the battle waits.</summary>
    public bool IsOn { get; set; }

    public bool IsOver { get; set; }

    static EventSceneHandler? Stage => BattleContext.Field.stageEvent;

    public bool Has(StageEventScript.SECTION_KIND moment) => Stage != null && Stage.isEventExist(course.wave, moment);

    /// <summary>
    /// Plays the story scene for this moment of the section and waits for its end. Does nothing if there is none.
    /// </summary>
    public IEnumerator<Wait> Tell(StageEventScript.SECTION_KIND moment)
    {
        if (!Has(moment)) yield break;
        course.SetEventState(true);
        course.PlayEvent(course.wave, moment);
        while (IsOn && !IsOver) yield return Wait.Frame;
    }

    public void PlayAmidFight()
    {
        const StageEventScript.SECTION_KIND Moment = StageEventScript.SECTION_KIND.START_FIRST_HERO_IN_BATTLE;
        if (Has(Moment)) Stage!.PlayEventDelay(course.wave, Moment, isFirst: false);
    }

    public static void Play(int wave, StageEventScript.SECTION_KIND moment)
    {
        if (Stage != null) Stage.PlayEvent(wave, moment);
    }

    public void End() => (IsOn, IsOver) = (false, true);
}
