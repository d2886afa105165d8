/*
 * Takes a tap on the boxes through animation, request and reward popup, and can repeat the last
 * two while boxes remain. OnClickReward starts Open, which ends in OpenBoxes; the reply handler
 * there gives the popup OpenBoxes again as the next step, or null when no box is left. From the
 * first tap on, isOpening blocks further ones until ShowClosed resets it: after a failed reply,
 * when the screen hides, or as the popup's callback.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>Shows the boxes that the player has earned in league matches, and opens them one after another.</summary>
public sealed class LeagueBoxPanel : Screen
{
    /// <summary>Duration of the opening animation, in seconds.</summary>
    const float OpeningSeconds = 0.6f;

    bool isOpening;

    public required SceneObject BoxNormal { get; set; }
    public required SceneObject BoxOpened { get; set; }
    public required SceneObject BoxOpenEffect { get; set; }
    public required Label BoxText { get; set; }
    public required UserBanner Banner { get; set; }

    static int Boxes => UserRecord.Instance.LeagueBox;

    public void Refresh() =>
        BoxText.Text = $"<color=amberL>{Digits.Text(Boxes)}</color> / {Digits.Text(PlayerLimits.MostLeagueBoxes)}";

    public void OnClickReward()
    {
        if (!isOpening && Boxes > 0) Start(Open());
    }

    protected override void OnHide() => ShowClosed();

    /// <summary>
    /// A value of 0 or less gives no card: with r_gold 500, r_mod_id 12 and zeros elsewhere, two
    /// cards remain, in random order.
    /// </summary>
    static List<PopupRewardItem.Reward> CreateRewards(LeagueReward reply)
    {
        List<PopupRewardItem.Reward> cards = [];
        Add(ResourceType.gold, reply.r_gold);
        Add(ResourceType.chip, reply.r_chip);
        Add(ResourceType.spray, reply.r_spray_id);
        Add(ResourceType.mod, reply.r_mod_id);
        Add(ResourceType.item, reply.r_item_id);
        Mathfx.Shuffle(cards);
        return cards;

        void Add(ResourceType type, int value)
        {
            if (value > 0) cards.Add(PopupRewardItem.GET_REWARD(type, value, 1));
        }
    }

    IEnumerator<Wait> Open()
    {
        isOpening = true;
        BoxNormal.Active = false;
        BoxOpened.Active = true;
        BoxOpenEffect.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.box_open);
        yield return Wait.Seconds(OpeningSeconds);
        BoxOpenEffect.Active = false;
        OpenBoxes();
    }

    void OpenBoxes() => LeagueReward.Request(Boxes, WhileAlive((LeagueReward reply) =>
    {
        if (!reply.IsSucceed() || !Running)
        {
            End();
            return;
        }
        Refresh();
        Banner.CheckSelf();
        if (OPEN(null, OpenKind.leagueBox, OpenType.NormalOpen, Digits.Text(Boxes), CreateRewards(reply), ShowClosed,
            Boxes > 0 ? OpenBoxes : null) == null)
        {
            // Without a popup there is nothing to call the ShowClosed passed above, and isOpening
            // would stay true and block the next tap.
            ShowClosed();
        }
    }));

    /// <summary>
    /// A later request can fail while the popup of an earlier box is still open, so both the popup
    /// and the box are closed.
    /// </summary>
    void End()
    {
        ClosePopup();
        ShowClosed();
    }

    void ShowClosed()
    {
        isOpening = false;
        BoxNormal.Active = true;
        BoxOpened.Active = false;
        BoxOpenEffect.Active = false;
    }
}
