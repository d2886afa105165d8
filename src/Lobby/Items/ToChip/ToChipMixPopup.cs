using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Popup for taking equipment apart and for combining it. Details about a thing open above it.</summary>
public sealed class ToChipMixPopup : Screen
{
    public required ToChipManager ToChipManager { get; set; }
    public required MixManager MixManager { get; set; }
    public required SceneObject ClothTabs { get; set; }
    public required Label Title { get; set; }
    public required MixResultPanel ResultPanel { get; set; }
    public required SceneObject DetailPanel { get; set; }
    public required ItemDetail ItemDetail { get; set; }
    public required ModDetail ModDetail { get; set; }

    /// <summary>Raised when the player's equipment of a kind has changed.</summary>
    public static event Action<ToChipYield.Kind> ResultAction = delegate { };

    /// <summary>Opens the popup on the page for taking things of a kind apart.</summary>
    /// <param name="thing">ID of the thing to which the list is scrolled; 0 for none.</param>
    public static void SHOW(ToChipYield.Kind division, int thing = 0) =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.COMBINATION_SPLIT)?.Get<ToChipMixPopup>()!.OpenUI(division,
            thing);

    /// <summary>Opens the popup on the page for combining things of a kind.</summary>
    /// <param name="thing">ID of the thing of which one piece is selected; 0 for none.</param>
    public static void SHOW(MixRules.Kind division, int thing = 0) =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.COMBINATION_SPLIT)?.Get<ToChipMixPopup>()!.OpenUI(division,
            thing);

    internal static void RaiseResult(ToChipYield.Kind kind) => ResultAction(kind);

    public void OpenUI(ToChipYield.Kind division, int thing = 0)
    {
        Open(isCombining: false);
        ToChipManager.OpenUI(division, thing);
    }

    public void OpenUI(MixRules.Kind division, int thing = 0)
    {
        Open(isCombining: true);
        MixManager.OpenUI(division, thing);
    }

    /// <summary>
    /// Opens the page for taking things apart: at the mods, or at another kind if only that can be taken apart.
    /// </summary>
    public void OnClickUnravel()
    {
        if (MixManager.IsBusy || ToChipManager.Object.Active) return;
        ToChipYield.Kind[] kinds = [ToChipYield.Kind.Mod, ToChipYield.Kind.Item, ToChipYield.Kind.Spray];
        OpenUI(kinds.FirstOrDefault(ToChipManager.Has, ToChipYield.Kind.Mod));
    }

    /// <summary>Opens the page for combining things: at the first kind that can be combined, or at the mods.</summary>
    public void OnClickCombine()
    {
        if (!ToChipManager.IsBusy && !MixManager.Object.Active)
            OpenUI(MixCandidate.Possible() ?? MixRules.Kind.Mod);
    }

    /// <summary>Shows the details of an item or a mod. A spray has none besides its colour.</summary>
    public void OpenDetailView(ToChipYield.Kind kind, int id)
    {
        if (kind == ToChipYield.Kind.Spray) return;
        ItemDetail.Object.Active = kind == ToChipYield.Kind.Item;
        ModDetail.Object.Active = kind == ToChipYield.Kind.Mod;
        DetailPanel.Active = true;
        if (kind == ToChipYield.Kind.Item) ItemDetail.SetData(id);
        else ModDetail.SetData(id);
    }

    public void OnClickCloseInfo() => DetailPanel.Active = false;

    /// <summary>
    /// Goes back: closes the result, the details or the help if one of them is open, otherwise the popup. A result that
    /// is on its way is shown first.
    /// </summary>
    public void GoBack()
    {
        if (ResultPanel.Object.Active) ResultPanel.GoBack();
        else if (MixManager.IsPlayingResult) MixManager.CombinationAnimator.Finish();
        else if (DetailPanel.Active) OnClickCloseInfo();
        else if (MixManager.TipPanel.ActiveInScene) MixManager.CloseTip();
        else Object.Active = false;
    }

    public void OpenOptions() => TopPanel.Instance.OnClickSetupButton();

    protected override void OnCreate()
    {
        Object.Get<Popup>()!.CloseAction = GoBack;
        ItemDetail.Leaving = () => Object.Active = false;
        DetailPanel.GetOrAdd<Opening>();
    }

    void Open(bool isCombining)
    {
        DetailPanel.Active = ResultPanel.Object.Active = false;
        var before = isCombining ? ToChipManager.Object : MixManager.Object;
        if (before.ActiveInScene) Afterimage.Fade(before);
        Object.Active = true;
        (ToChipManager.Object.Active, MixManager.Object.Active) = (!isCombining, isCombining);
        Title.Text = Lang.MSG(isCombining ? "COMBINATION" : "DECOMPOSITION");
        for (int tab = 0; tab < ClothTabs.Children.Count; tab++)
        {
            bool isOpen = tab == (isCombining ? 1 : 0);
            ClothTabs.Children[tab].Get<Image>()!.Sprite =
                Resources.Load<Sprite>(isOpen ? "tab/cloth_on" : "tab/cloth_off");
            ClothTabs.Children[tab].Part<Label>("Label").Color = Interface.Get(Loop).Palette[isOpen ? "ink" : "cream"];
        }
    }

    internal static void ResetStatics() => ResultAction = delegate { };
}
