namespace Fablemarch.Lobby;

/// <summary>
/// Highlights the first visible button of a list that costs nothing, so that the player sees what to do next.
/// </summary>
public sealed class FirstButtonHighlight : Component
{
    /// <summary>Path of the button in each child.</summary>
    public string Button { get; set; } = "";

    public static void Show(SceneObject button, bool isFirst) =>
        button.Get<Image>()!.Sprite = Resources.Load<Sprite>(isFirst ? "button/primary" : "button/plain");

    protected override void OnLate()
    {
        bool isFirst = true;
        foreach (var child in Object.Children)
        {
            if (child.Find(Button) is not { ActiveInScene: true } button) continue;
            // A button with a price is never highlighted: the game urges nobody to spend.
            bool isGift = button.Find("Price") is not { Active: true };
            Show(button, isFirst && isGift);
            isFirst &= !isGift;
        }
    }
}
