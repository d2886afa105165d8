using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Over a shelf lies the night cloth, and over that a sheet about whatever is looked at.</summary>
public sealed class ToChipMixPopup : Screen
{
    public required ToChipManager ToChipManager { get; set; }
    public required SceneObject DetailPanel { get; set; }
    public required ItemDetail ItemDetail { get; set; }
    public required ModDetail ModDetail { get; set; }

    /// <summary>What the player owns of a kind has changed.</summary>
    public static event Action<Unravelling.Kind> ResultAction = delegate { };

    public static void SHOW(Unravelling.Kind division) => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.COMBINATION_SPLIT)?.Get<ToChipMixPopup>()!.OpenUI(division);

    internal static void Tell(Unravelling.Kind kind) => ResultAction(kind);

    public void OpenUI(Unravelling.Kind division)
    {
        DetailPanel.Active = false;
        Object.Active = true;
        ToChipManager.OpenUI(division);
    }

    /// <summary>Of a dye there is no more to tell than its colour.</summary>
    public void OpenDetailView(Unravelling.Kind kind, int id)
    {
        if (kind == Unravelling.Kind.Spray) return;
        (ItemDetail.Object.Active, ModDetail.Object.Active, DetailPanel.Active) = (kind == Unravelling.Kind.Item, kind == Unravelling.Kind.Mod, true);
        if (kind == Unravelling.Kind.Item) ItemDetail.SetData(id);
        else ModDetail.SetData(id);
    }

    public void OnClickCloseInfo() => DetailPanel.Active = false;

    /// <summary>The way back of the bar above: first from the sheet.</summary>
    public void GoHome()
    {
        if (DetailPanel.Active) OnClickCloseInfo();
        else Object.Active = false;
    }

    public void OpenOptions() => TopPanel.Instance.OnClickSetupButton();

    protected override void OnCreate() => Object.Get<Popup>()!.CloseAction = GoHome;
}
