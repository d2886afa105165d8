namespace Fablemarch.Lobby;

/// <summary>
/// Shows the player's gold, chips, balls and super balls (both are reward containers). A changed amount counts up or
/// down to the new value, so that the player notices it.
/// </summary>
public sealed class CurrencyBar : Component
{
    const float CountingSeconds = 0.5f; // Seconds in which a number counts up or down to its new value.
    const float JumpSeconds = 0.2f; // Seconds for which the icon jumps when its number changes.
    const float JumpGrowth = 0.15f; // Share of its size by which the jumping icon grows.

    readonly Sum gold = new(), chips = new(), balls = new(), supers = new();

    public required Label Gold { get; set; }
    public required Label Chips { get; set; }
    public required Label Balls { get; set; }
    public required Label Supers { get; set; }

    protected override void OnShow()
    {
        foreach (var sum in (ReadOnlySpan<Sum>)[gold, chips, balls, supers]) sum.Since = double.NegativeInfinity;
    }

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        Show(Gold, gold, user.Gold);
        Show(Chips, chips, user.Chip);
        Show(Balls, balls, user.Ball);
        Show(Supers, supers, user.BallSuper);
    }

    void Show(Label label, Sum sum, int now)
    {
        if (sum.To != now)
        {
            sum.From = double.IsNegativeInfinity(sum.Since) ? now : sum.Shown;
            sum.To = now;
            sum.Since = Clock.RealNow;
        }
        float time = (float)Math.Min(Clock.RealNow - sum.Since, 10), left = 1 - MathF.Min(1, time / CountingSeconds);
        sum.Shown = sum.To - (int)((sum.To - (long)sum.From) * left * left * left);
        label.Show(sum.Shown, "#,##0");
        if (sum.From == sum.To || label.Object.Parent!.Find("Icon") is not { } icon) return;
        float size = 1 + JumpGrowth * MathF.Sin(MathF.PI * MathF.Min(1, time / JumpSeconds));
        icon.Transform.LocalScale = new(size, size, 1);
    }

    sealed class Sum
    {
        public int From, To, Shown;
        public double Since = double.NegativeInfinity;
    }
}
