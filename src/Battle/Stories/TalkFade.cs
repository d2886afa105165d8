namespace Fablemarch.Battle;

/// <summary>Fades a part of the talk box in and out. The direction can change at any time.</summary>
sealed class TalkFade(Group group)
{
    Coroutine? running;
    bool isLeaving;

    public bool IsShown => group.Object.Active && !isLeaving;

    public void Come(float seconds)
    {
        if (IsShown) return;
        if (!group.Object.Active) group.Alpha = 0;
        group.Object.Active = true;
        Fade(1, seconds);
    }

    /// <summary>Fades the part out, then hides it. Returns the running coroutine, or null if there is none.</summary>
    public Coroutine? Go(float seconds) => IsShown ? Fade(0, seconds) : running;

    public void Hide()
    {
        running?.Stop();
        isLeaving = false;
        group.Object.Active = false;
        group.Alpha = 1;
    }

    /// <summary>Completes the fading at once, because the talk box is being hidden.</summary>
    public void Settle()
    {
        if (isLeaving) Hide();
        else group.Alpha = 1;
    }

    Coroutine? Fade(float to, float seconds)
    {
        running?.Stop();
        isLeaving = to == 0;
        if (!group.Object.ActiveInScene)
        {
            // The part appears and disappears together with the one that contains it.
            if (isLeaving) Hide();
            else group.Alpha = to;
            return null;
        }
        running = group.Start(Steps());
        return running.Value;

        IEnumerator<Wait> Steps()
        {
            float from = group.Alpha;
            yield return Wait.Over(seconds, share => group.Alpha = float.Lerp(from, to, share));
            if (isLeaving) Hide();
        }
    }
}
