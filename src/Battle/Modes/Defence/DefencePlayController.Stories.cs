namespace Fablemarch.Battle;

// Story scenes before, during and after a round, and the gates through which monsters come.
public partial class DefencePlayController
{
    // Number of monsters in a wave that enter through a visible gate. Further ones enter without one.
    const int MaxGates = 8;
    const float GateSeconds = 4; // Seconds for which the gates are visible.

    readonly List<SceneObject> potals = [];
    Coroutine? coWaveStartEvent;

    /// <summary>
    /// Coroutine before the first round: plays the opening story or a camera movement over the bridge, then lets the
    /// heroes appear.
    /// </summary>
    protected IEnumerator<Wait> playDefenceStartEvent()
    {
        int round = DefenceManager.calculationRound(wave + 1);
        if (HasStories && Manager.playRoundStartEvent && round == Manager.startRound)
        {
            BattleContext.Camera.playBattleCameraAnimation();
            RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, round);
            yield return Wait.For(Tell(round, DefenceWaveScript.WaveKind.DEFENCE_BEFORE));
            yield return Wait.For(BattleContext.Camera.playBlendingToDefault());
        }
        else Start(BattleContext.Camera.playBlendingBattleCameraAnimation(isBlending: false));
        yield return Wait.Seconds(hmanager.HeroAppear());
    }

    protected IEnumerator<Wait> playRoundStartEvent() =>
        Tell(DefenceManager.calculationRound(wave + 1), DefenceWaveScript.WaveKind.WAVE_BEFORE);

    protected IEnumerator<Wait> playRoundEndEvent()
    {
        while (coWaveStartEvent is { Ended: false } || Story.IsEventPlaying()) yield return Wait.Frame;
        yield return Wait.For(Tell(DefenceManager.calculationRound(wave + 1), DefenceWaveScript.WaveKind.WAVE_AFTER));
    }

    IEnumerator<Wait> waveStartEvent(int round, int waveNo)
    {
        while (isPlayingBossDirection) yield return Wait.Frame;
        if (Events(round, (DefenceWaveScript.WaveKind)waveNo) is not { Count: > 0 } events) yield break;
        Story.Done();
        yield return Wait.Seconds(0.5f);
        foreach (int id in events)
        {
            DefenceManager.StageEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, id);
            while (Story.IsEventPlaying()) yield return Wait.Frame;
        }
    }

    /// <summary>Plays the story scenes of a wave.</summary>
    IEnumerator<Wait> Tell(int round, DefenceWaveScript.WaveKind kind)
    {
        if (Events(round, kind) is not { Count: > 0 } events) yield break;
        DefenceManager.StageEvent(events);
        while (Story.IsEventPlaying()) yield return Wait.Frame;
    }

    /// <summary>Returns the IDs of the story scenes of a wave.</summary>
    List<int> Events(int round, DefenceWaveScript.WaveKind kind) =>
        !HasStories ? [] : [.. DefenceWaveScript.GET_STAGE_EVENT_LIST(round, kind).Where(id => id != 0).Order()];

    /// <summary>Shows a gate at each monster that has no entrance animation of its own.</summary>
    protected void OpenGates()
    {
        if (Resources.Load<SceneObject>("mob_potal_00") is not { } template) return;
        while (potals.Count < MaxGates)
        {
            var gate = template.Copy(Object);
            gate.Active = false;
            potals.Add(gate);
        }
        using var mobs = Loop.RentList<SceneObject>();
        BattleContext.Units.GetRedTeamWaveStart(mobs);
        for (int i = 0; i < Math.Min(mobs.Count, MaxGates); i++)
        {
            if (mobs[i].Get<StageAnimationHandler>()!.Clips.Come != null) continue;
            potals[i].SetParent(mobs[i].Parent, keepPlace: true);
            potals[i].Transform.LocalPosition = mobs[i].Transform.LocalPosition;
            potals[i].Transform.LocalScale = mobs[i].Transform.LocalScale;
            potals[i].Active = true;
        }
        Cancel(deactivePotals); // The call planned for the wave before would hide the new gates too early.
        After(GateSeconds, deactivePotals);
    }

    public void deactivePotals()
    {
        foreach (var gate in potals) if (gate != null) gate.Active = false;
    }
}
