namespace Fablemarch.Battle;

/// <summary>Plays the animations of a unit's entrance and of its cheering.</summary>
sealed class EntranceAnimations(StageAnimationHandler unit)
{
    /// <summary>Plays the animation of the unit's entrance.</summary>
    /// <param name="time">Seconds that the entrance should take. 0: the length of its clip.</param>
    /// <returns>Seconds that the entrance takes. 0 if the unit has no clip for it.</returns>
    public float Come(float time)
    {
        if (unit.Clips.Come is not { } come) return 0;
        if (time == 0) time = come.Length;
        unit.SetState(ActorState.COME, [come.Length / time, false]);
        return time;
    }

    /// <summary>
    /// Plays the entrance like <see cref="Come"/>, but hides the unit until the first pose of the clip is set.
    /// </summary>
    public float Appear(float time)
    {
        float length = Come(time);
        if (length > 0) unit.Start(unit.Size.HideForNow());
        return length;
    }

    /// <summary>Repeats the entrance clip, for units that play it on their way.</summary>
    public void ComeOn()
    {
        if (unit.Clips.Come != null) unit.SetState(ActorState.COME, [1f, true]);
    }

    /// <summary>Plays the cheering voice. Returns the seconds that the cheering clip and the voice need.</summary>
    public float Cheer()
    {
        float length = unit.Clips.Cheer?.Length ?? 0;
        return unit.soundHandler == null
            ? length
            : MathF.Max(length, unit.soundHandler.Cheer(unit.herodata) * BattleContext.Clock.GetTimeScale());
    }
}
