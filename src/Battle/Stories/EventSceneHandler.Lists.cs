namespace Fablemarch.Battle;

// Scenes that don't belong to a section: in a defence, and in the tutorial of the league.
public sealed partial class EventSceneHandler
{
    IReadOnlyList<int>? stageEventIdList;
    int eventIndex;
    bool isFirstDie;

    public void PlayEvent(StageEventScript.DEFENCE_KIND kind, int id)
    {
        Begin(StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR);
        if (BattleContext.Controller is { isOver: true }) Done();
        else
            Play(kind == StageEventScript.DEFENCE_KIND.WAVE_EVENT
                ? StageEventScript.FindDefenceWaveEvent(kind, id)
                : StageEventScript.FindDefenceEvent(kind, id));
    }

    public void PlayEvent(IReadOnlyList<int> eventIdList)
    {
        Begin(StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR);
        (stageEventIdList, eventIndex) = (eventIdList, -1);
        PlayNextOfList();
    }

    /// <summary>Whether a match begins only after a story scene, which may not have started yet.</summary>
    public bool IsBeforeMatch =>
        then == Then.Match || GetLeagueScript(StageEventScript.SECTION_KIND.START_LEAGUE, isRemove: false) != null;

    /// <summary>
    /// Whether the next step of the story scene waits for the player to start a chain attack. The current text stays
    /// visible until then.
    /// </summary>
    public bool IsAskedNext =>
        (BattleMode.Current.HasStory
            ? GetEventScript(section, section_kind, isRemove: false)
            : GetLeagueScript(section_kind, isRemove: false)) is { } next
        && next.screen_direction == StageEventScript.SCREEN_DIRECTION.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET;

    public bool isExistNextEvent() => stageEventIdList != null && eventIndex + 1 < stageEventIdList.Count;

    public bool IsExistLeagueEvent(StageEventScript.SECTION_KIND section_kind)
    {
        if (section_kind == StageEventScript.SECTION_KIND.DIE_FIRST_ENEMY)
        {
            if (isFirstDie) return false;
            isFirstDie = true;
        }
        return GetLeagueScript(section_kind, isRemove: false) != null;
    }

    public void PlayLeagueEvent(StageEventScript.SECTION_KIND section_kind)
    {
        if (section_kind == StageEventScript.SECTION_KIND.START_LEAGUE) then = Then.Match;
        if (GetLeagueScript(section_kind, isRemove: true) is { } row)
        {
            Begin(section_kind);
            Play(row);
        }
        else Done();
    }

    void StartLeague()
    {
        // If the scene was stuck, the rest of it would hold the match's clock.
        int left = eventScripts.RemoveAll(static row =>
            row.section_kind == StageEventScript.SECTION_KIND.START_LEAGUE);
        if (left > 0) curEventScript = null; // It must not go on during the match.
        BattleContext.Units.GroupControl.BeginWithoutStory();
        if (BattleContext.Controller is { } controller) controller.isStart = true;
    }

    void PlayNextOfList()
    {
        var row = isExistNextEvent()
            ? StageEventScript.FindDefenceWaveEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT,
                stageEventIdList![++eventIndex])
            : null;
        if (row != null)
        {
            Play(row);
            return;
        }
        curEventScript = null;
        Done();
    }

    StageEventScript? GetLeagueScript(StageEventScript.SECTION_KIND kind, bool isRemove)
    {
        if (!BattleMode.Current.IsDuel || !ITutorial.Current.IsPlaying) return null;
        for (int i = 0; i < eventScripts.Count; i++)
            if (eventScripts[i].sort == StageEventScript.SORT.LEAGUE && eventScripts[i].section_kind == kind)
                return TakeAt(i, isRemove);
        return null;
    }
}
