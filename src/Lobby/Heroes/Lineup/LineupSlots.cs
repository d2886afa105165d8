namespace Fablemarch.Lobby;

/// <summary>
/// Buttons for the saved lineups of a battle mode. They mark which lineup is shown, which one is used in battle, and
/// which are still locked.
/// </summary>
public sealed class LineupSlots : Component
{
    LineupManager.KIND kind;

    /// <summary>Whether the player can buy locked lineups with these buttons.</summary>
    public bool Sells { get; set; }

    /// <summary>Called when the player has selected another lineup.</summary>
    public Action<int> Chosen { get; set; } = _ => { };

    public int Shown { get; private set; } = -1;

    public void SetData(LineupManager.KIND kind, int slot)
    {
        (this.kind, Shown) = (kind, slot);
        Refresh();
    }

    public void Refresh()
    {
        var lineups = LineupManager.Instance;
        for (int slot = 0; slot < Object.Children.Count; slot++)
        {
            var cell = Object.Children[slot];
            var isOpen = lineups.isOpenFormationSlot(kind, slot);
            var isShown = slot == Shown;
            cell.Part<Image>("Image").Sprite = Resources.Load<Sprite>(isShown ? "button/plain" : "button/quiet");
            cell.Part<Label>("Text").Color = Interface.Get(Loop).Palette[isShown ? "ink" : "cream"];
            cell.Part("Text").Active = isOpen;
            cell.Part("Lock").Active = !isOpen;
            cell.Part("Use").Active = isOpen && lineups.GetUseFormationSlot(kind) == slot;
        }
    }

    protected override void OnCreate()
    {
        for (int i = 0; i < Object.Children.Count; i++)
        {
            int slot = i;
            Object.Children[i].Part<Button>("Image").Tapped = () => Touch(slot);
        }
    }

    void Touch(int slot)
    {
        if (slot == Shown) return;
        if (LineupManager.Instance.isOpenFormationSlot(kind, slot))
        {
            Shown = slot;
            Refresh();
            Chosen(slot);
        }
        else if (Sells) OfferNext();
    }

    /// <summary>Asks whether the player wants to buy the next locked lineup: they are sold in their order.</summary>
    void OfferNext()
    {
        int next = 0;
        while (LineupManager.Instance.isOpenFormationSlot(kind, next)) next++;
        PopupMessage.RESOURCE_SUPER_BALL(LineupSlotPrices.BallSuper(next), null,
            Lang.MSG("FORMATION_SLOT_BUY_QUESTION"), "", modal: true,
            () => LineupManager.Instance.UnlockFormationSlot(kind, next, WhileAlive(Refresh)));
    }
}
