namespace Fablemarch.Battle;

/// <summary>A part of the talk box that comes and goes softly, and may change its mind halfway.</summary>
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

    /// <summary>Hidden when it has ended.</summary>
    public Coroutine? Go(float seconds) => IsShown ? Fade(0, seconds) : running;

    public void Hide()
    {
        running?.Stop();
        (isLeaving, group.Object.Active, group.Alpha) = (false, false, 1);
    }

    /// <summary>The box closes before it is through.</summary>
    public void Settle()
    {
        if (isLeaving) Hide();
        else group.Alpha = 1;
    }

    Coroutine Fade(float to, float seconds)
    {
        running?.Stop();
        isLeaving = to == 0;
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
