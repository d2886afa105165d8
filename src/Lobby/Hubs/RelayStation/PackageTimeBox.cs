/*
 * Shows the panel for players with or without a super pass and counts down until the box can be
 * claimed. A claim is sent with TimeBoxOpen, and a successful reply opens the reward popup, which
 * receives Leave as a callback. Greet can open the popup as one step in a chain: it keeps the
 * caller's callback in the static whenClosed, and Leave hands control back through it.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Popup of the free time box (players: snack box). It can be opened again after some time, and contains more with a
/// super pass.
/// </summary>
public sealed class PackageTimeBox : Screen
{
    static Action? whenClosed;

    /// <summary>
    /// Seconds last written to the buttons. OnShow sets -1, which the clamped time can't equal, so
    /// the first frame after that writes them again.
    /// </summary>
    int shown;

    public required SceneObject NormalPanel { get; set; }
    public required SceneObject SuperpassPanel { get; set; }
    public required Button RewardNormalButton { get; set; }
    public required Button RewardSuperpassButton { get; set; }
    public required Label SuperPassDesc { get; set; }

    public void OnClickReward()
    {
        // Read at the tap, so a pass that ends before the reply doesn't change the kind of box
        // shown.
        bool hasPass = UserData.Instance.ValidSuperPassTime();
        TimeBoxOpen.Request(WhileAlive((TimeBoxOpen reply) =>
        {
            if (!reply.IsSucceed() || !Running) return;
            OPEN(null, hasPass ? OpenKind.package_superpass_box : OpenKind.package_box, OpenType.NormalOpen, "",
                [PopupRewardItem.GET_REWARD(ResourceType.gold, reply.r_gold, 1),
                    PopupRewardItem.GET_REWARD(ResourceType.chip, reply.r_chip, 1),
                    PopupRewardItem.GET_REWARD(ResourceType.mod, reply.r_mod, 1)],
                Leave, null);
        }));
    }

    public void OnClickSuperpassBuy()
    {
        Leave();
        RelayStationView.ShowPass();
    }

    public void Leave()
    {
        Object.Active = false;
        var closed = whenClosed;
        // Cleared before the call, so a second Leave doesn't run the callback again, and one
        // stored during the call is kept.
        whenClosed = null;
        closed?.Invoke();
    }

    protected override void OnCreate() => Object.Add<Popup>().CloseAction = Leave;

    protected override void OnShow() => shown = -1;

    protected override void OnFrame()
    {
        bool hasPass = UserData.Instance.ValidSuperPassTime();
        (NormalPanel.Active, SuperpassPanel.Active) = (!hasPass, hasPass);
        int left = Math.Max(0, UserData.Instance.GetTimeBoxTime());
        if (hasPass) SuperPassDesc.Text = SuperPassCard.LeftText();
        if (left == shown) return;
        shown = left;
        string text = left == 0
            ? Lang.MSG("Receive")
            : Lang.Format("PACKAGE_BOX_REMAIN_TIME", UIDefine.COUNTDOWN_STRING(left, addText: false, onlyDay: false));
        foreach (var button in (ReadOnlySpan<Button>)[RewardNormalButton, RewardSuperpassButton])
        {
            button.Usable = left == 0;
            button.Object.Part<Label>("Label").Text = text;
        }
    }

    /// <summary>Opens the popup if the box is ready. Part of the popups that the player sees on a new day.</summary>
    internal static void Greet(Action closed)
    {
        if (UserData.Instance.GetTimeBoxTime() > 0
            || UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.PACKAGE) is not { } popup)
        {
            // The caller continues from this callback, so it must also run when nothing opens.
            closed();
            return;
        }
        whenClosed = closed;
        popup.Active = true;
    }

    internal static void ResetStatics() => whenClosed = null;
}
