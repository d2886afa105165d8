namespace Fablemarch.Engine;

/// <summary>
/// Steps back, by the back key or a button with <see cref="Button.StepsBack"/>. If the game can't take a step yet,
/// because something is still opening or a reply is awaited, it is kept, and taken as soon as possible. Only one is
/// kept, so that impatient presses don't close more than the player sees.
/// </summary>
sealed class BackKey(Interface ui)
{
    /// <summary>Real seconds after a step during which another press belongs to it, as in a double click.</summary>
    const double DoublePressSeconds = 0.25;

    bool isKept, isRetrying, wasLocked;
    object? target; // Value of Interface.BackTarget when the step was kept.
    Button? locked; // The topmost back button when the step was kept because the controls were locked.
    double steppedAt = double.MinValue;

    /// <summary>Takes a step back. Ignores it if it repeats the last one.</summary>
    public void Step(Action step)
    {
        if (isKept || ui.Clock.RealNow - steppedAt < DoublePressSeconds) return;
        step();
        if (!isKept) steppedAt = ui.Clock.RealNow;
    }

    /// <summary>Keeps the step that the game can't take yet.</summary>
    public void Keep()
    {
        if (!isRetrying) target = ui.BackTarget?.Invoke();
        isKept = true;
    }

    /// <summary>Keeps the step until the controls are unlocked.</summary>
    /// <param name="button">The topmost back button, or null for none.</param>
    public void KeepLocked(Button? button)
    {
        if (!wasLocked) (wasLocked, locked) = (true, button);
        Keep();
    }

    /// <summary>
    /// Whether something has opened while the controls were locked, such as the result of a battle. A step that was
    /// kept would close it before the player sees it.
    /// </summary>
    /// <param name="button">The topmost back button now, or null for none.</param>
    public bool IsOutdated(Button? button) => wasLocked && button != locked;

    /// <summary>
    /// Drops a step that was kept, because the player has done something else since. The next press then counts,
    /// however soon it comes.
    /// </summary>
    public void Forget()
    {
        steppedAt = double.MinValue;
        isKept = wasLocked = false;
        target = locked = null;
    }

    /// <summary>
    /// Tries again to take a step that was kept. Drops it if something has appeared that the player didn't see when he
    /// pressed the key.
    /// </summary>
    public void Frame()
    {
        if (!isKept) return;
        if (!Equals(target, ui.BackTarget?.Invoke()))
        {
            Forget();
            return;
        }
        (isKept, isRetrying) = (false, true);
        try
        {
            ui.GoBack();
        }
        finally
        {
            isRetrying = false;
        }
        if (isKept) return;
        Forget();
        steppedAt = ui.Clock.RealNow;
    }
}
