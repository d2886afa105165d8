/*
 * Copies four balances from UserData to their labels in every frame, so whoever changes one has no
 * bar to notify.
 */
namespace Fablemarch.Lobby;

/// <summary>What the player owns, on every bar that shows it.</summary>
public sealed class Purse : Component
{
    public required Label Gold { get; set; }
    public required Label Chips { get; set; }
    public required Label Balls { get; set; }
    public required Label Supers { get; set; }

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        // The final 0 in the format keeps a balance of zero visible as "0".
        Gold.Show(user.Gold, "#,##0");
        Chips.Show(user.Chip, "#,##0");
        Balls.Show(user.Ball, "#,##0");
        Supers.Show(user.BallSuper, "#,##0");
    }
}
