namespace Fablemarch.Lobby;

/// <summary>Panel about one item or mod: its effect, where it is found and whom it suits.</summary>
public abstract class EquipmentDetail : Screen
{
    static readonly Color chosen = new(255, 224, 140);

    int describedId; // The item or mod to which the text in Desc belongs.

    /// <summary>Tells the player what to do until he has selected something.</summary>
    public required SceneObject Hint { get; set; }
    public required SceneObject Tabs { get; set; }
    public required SceneObject Facts { get; set; }
    public required Button EffectButton { get; set; }
    public required Button PathButton { get; set; }
    public required Button HeroButton { get; set; }
    public required SceneObject ChattingInfoButton { get; set; }
    public required Label Status { get; set; }
    public required Label Desc { get; set; }

    /// <summary>Whether the player can show the item or mod to others in the chat.</summary>
    public bool CanShare { get; set; } = true;

    /// <summary>
    /// Whether the player has the item or mod, in stock or equipped on a hero. He can't show others what he doesn't
    /// have.
    /// </summary>
    protected abstract bool IsOwned { get; }

    protected abstract string Effect { get; }

    protected abstract string ObtainPath { get; }

    public void OnClickAbility() => ShowTab(EffectButton, Effect);

    public void OnClickObtainPath() => ShowTab(PathButton, ObtainPath);

    public abstract void OnClickHero();

    public abstract void OnClickChattingInfo();

    /// <summary>Shows an item or mod, or the hint if there is none.</summary>
    /// <param name="id">ID of the item or mod; 0 for none.</param>
    /// <param name="describe">
    /// Returns its description. For some it is chosen by chance, so it is called only when another item or mod is
    /// shown.
    /// </param>
    protected void Show(int id, Func<string> describe)
    {
        bool isThere = id > 0;
        Hint.Active = !isThere;
        Tabs.Active = isThere;
        Facts.Active = isThere;
        ChattingInfoButton.Active = isThere && CanShare && IsOwned;
        Desc.Object.Active = isThere;
        if (!isThere) return;
        if (id != describedId) Desc.Text = UIColor.OnPaper(Lang.Quote(describe()));
        describedId = id;
        OnClickAbility();
    }

    protected virtual void ShowTab(Button tab, string text)
    {
        Mark(tab, EffectButton, PathButton, HeroButton);
        Status.Text = text;
    }

    /// <summary>Highlights one of several tabs.</summary>
    internal static void Mark(Button tab, params ReadOnlySpan<Button> tabs)
    {
        foreach (var button in tabs) button.Object.Get<Image>()!.Color = button == tab ? chosen : Color.White;
    }
}
