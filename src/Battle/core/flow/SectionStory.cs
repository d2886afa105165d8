namespace Fablemarch.Battle;

/// <summary>What is told in a section, and whether the battle waits for it.</summary>
sealed class SectionStory(StagePlayController course)
{
    /// <summary>One that the course itself has begun.</summary>
    public bool IsOn { get; set; }

    public bool IsOver { get; set; }

    static EventSceneHandler? Stage => BattleContext.Field.stageEvent.OrNull();

    public bool Has(StageEventScript.SECTION_KIND moment) => Stage != null && Stage.isEventExist(course.wave, moment);

    /// <summary>When there is one for this moment, and until it is over.</summary>
    public IEnumerator<Wait> Tell(StageEventScript.SECTION_KIND moment)
    {
        if (!Has(moment)) yield break;
        course.SetEventState(true);
        course.PlayEvent(course.wave, moment);
        while (IsOn && !IsOver) yield return Wait.Frame;
    }

    public void TellAmidFight()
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
