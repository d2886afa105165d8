namespace Fablemarch.Battle;

/// <summary>
/// Decides whether the warning about a hero's low health is visible. Damage and healing often alternate around the
/// limit, so the warning follows the health only after a moment. A dead hero's warning disappears at once.
/// </summary>
sealed class LowHealthWarning
{
    /// <summary>Share of full health below which a hero counts as in danger.</summary>
    public const float HealthShare = 0.3f;

    /// <summary>
    /// Real seconds for which the health must have been below the limit, or above it, before the warning follows.
    /// </summary>
    const double Delay = 0.4;

    bool isLow;
    double changed = double.MinValue;

    public bool IsVisible { get; private set; }

    /// <summary>Call this when the health changes.</summary>
    /// <param name="now">Time in real seconds.</param>
    public void SetHealth(float current, float full, double now)
    {
        bool isLowNow = current > 0 && current < full * HealthShare;
        if (isLowNow != isLow) (isLow, changed) = (isLowNow, now);
        if (current <= 0) IsVisible = false;
    }

    /// <summary>Call this in each frame.</summary>
    /// <param name="now">Time in real seconds.</param>
    public void Update(double now)
    {
        if (now - changed >= Delay) IsVisible = isLow;
    }
}
