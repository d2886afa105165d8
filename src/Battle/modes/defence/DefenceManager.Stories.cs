/*
 * Hands the story events of a defence run to Story, and loads ahead the heroes who enter in the
 * events before and after a round.
 */
namespace Fablemarch.Game;

// What is said on the bridge.
public sealed partial class DefenceManager
{
    public static void StageEvent(StageEventScript.DEFENCE_KIND kind, int id)
    {
        // Id 0 means no event only for WAVE_EVENT; the other kinds pass it on.
        if (kind != StageEventScript.DEFENCE_KIND.WAVE_EVENT || id != 0) Story.PlayEvent(kind, id);
    }

    public static void StageEvent(List<int> events) => Story.PlayEvent(events);

    /// <summary>Who acts before or after that round is there in time.</summary>
    public static void PreadingEventActor(int round)
    {
        // Only rows with ENTER and a SCREEN or MSG_AND_SCREEN direction name heroes to load. An id
        // without a row fails the pattern and is skipped.
        foreach (var kind in (ReadOnlySpan<DefenceWaveScript.WaveKind>)[DefenceWaveScript.WaveKind.DEFENCE_BEFORE, DefenceWaveScript.WaveKind.WAVE_AFTER])
            foreach (int id in DefenceWaveScript.GET_STAGE_EVENT_LIST(round, kind))
                if (StageEventScript.FindDefenceWaveEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT,
                    id) is { screen_direction: StageEventScript.SCREEN_DIRECTION.ENTER,
                        direction_kind: StageEventScript.DIRECTION_KIND.SCREEN or StageEventScript.DIRECTION_KIND.MSG_AND_SCREEN } row)
                    Story.PreloadingHero(StageEventScript.setEventHeroList(row.screen_direction_value));
    }
}
