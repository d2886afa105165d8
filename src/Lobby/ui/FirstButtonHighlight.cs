namespace Fablemarch.Lobby;

/// <summary>Where several wait with the same button, only the first calls in amber: there is one thing to do next.</summary>
public sealed class FirstButtonHighlight : Component
{
    /// <summary>Its path in each child.</summary>
    public string Button { get; set; } = "";

    public static void Show(SceneObject button, bool isFirst) =>
        button.Get<Image>()!.Sprite = Resources.Load<Sprite>(isFirst ? "button/primary" : "button/plain");

    protected override void OnLate()
    {
        bool isFirst = true;
        foreach (var child in Object.Children)
        {
            if (child.Find(Button) is not { ActiveInScene: true } button) continue;
            bool isGift = button.Find("Price") is not { Active: true }; // Nobody is called to spend.
            Show(button, isFirst && isGift);
            isFirst &= !isGift;
        }
    }
}
