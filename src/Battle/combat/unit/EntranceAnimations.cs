namespace Fablemarch.Battle;

/// <summary>How a fighter steps onto the field, and cheers when all is over.</summary>
sealed class EntranceAnimations(StageAnimationHandler unit)
{
    /// <param name="time">How long it shall take; 0 for as long as its clip.</param>
    /// <returns>How long it takes; 0 for who has no clip for it.</returns>
    public float Come(float time)
    {
        if (unit.Clips.Come is not { } come) return 0;
        if (time == 0) time = come.Length;
        unit.SetState(ActorState.COME, [come.Length / time, false]);
        return time;
    }

    /// <summary>The same, unseen until its first pose stands.</summary>
    public float Appear(float time)
    {
        float length = Come(time);
        if (length > 0) unit.Start(unit.Size.HideForNow());
        return length;
    }

    /// <summary>Until it has arrived.</summary>
    public void ComeOn()
    {
        if (unit.Clips.Come != null) unit.SetState(ActorState.COME, [1f, true]);
    }

    /// <summary>Aloud; answers for how long the clip and the voice need.</summary>
    public float Cheer()
    {
        float length = unit.Clips.Cheer?.Length ?? 0;
        return unit.soundHandler == null ? length : MathF.Max(length, unit.soundHandler.Cheer(unit.herodata) * BattleContext.Clock.GetTimeScale());
    }
}
