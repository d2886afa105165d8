/*
 * Draws a card of nine cells from the comma-separated lists in the last server reply, and lets the
 * player pay points to fill a cell that the server picks. SetEnableData draws the state known so
 * far and requests EventBingoMain, whose successful reply Show stores. A tap goes through
 * OnClickReward to FillCell, which writes the result into the stored lists, so that Refresh can
 * redraw without another request.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of the bingo event (players: Quilt): nine cells, and the rewards for complete columns and rows.
/// </summary>
public sealed class BingoEventManager : EventPage
{
    const int FieldsOfSide = 3; // Number of fields in each row and column of the bingo card.
    const float MessageDelay = 0.2f; // Seconds until the message about a reward, after a field was filled.
    const float NextCardDelay = 1.5f; // Seconds after which a full card is replaced by the next one.

    static readonly IReadOnlyList<string> pictures = ["", "etc/gold_big", "etc/chip_big", "etc/mod2", "etc/item2",
        "etc/mod1", "etc/icon_spray"];

    EventBingoMain state = new();
    bool isAsked;

    public required Grid Cells { get; set; }

    /// <summary>Rewards for the columns. <see cref="Rows"/> contains those for the rows.</summary>
    public required Row Columns { get; set; }

    public required Column Rows { get; set; }
    public required Label TodayGetCount { get; set; }
    public required Label UseCount { get; set; }
    public required Button RewardButton { get; set; }

    int Left => state.point - state.use_point;

    public void OnClickReward()
    {
        if (!TopPanel.IsToday()) return;
        // Set before Refresh, which then disables the button, so that a second tap can't send
        // another request until the reply clears it.
        isAsked = true;
        Refresh();
        EventBingoReward.Request(WhileAlive((EventBingoReward reply) =>
        {
            isAsked = false;
            if (reply.IsSucceed()) FillCell(reply);
            Refresh();
        }));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        RewardButton.Refused = () =>
        {
            // With enough points, the button is refused because of a pending request or a full
            // card, and no message appears.
            if (Left < EventThresholds.BingoPointsPerCell)
                PopupMessage.MSG(null, "", Lang.Format("EVENT_BINGO_TOO_FEW", EventThresholds.BingoPointsPerCell),
                    modal: true, null);
        };
    }

    protected override void SetEnableData()
    {
        Refresh();
        if (IsSignedIn) EventBingoMain.Request(WhileAlive<EventBingoMain>(Show));
    }

    /// <summary>
    /// Dropping empty entries makes an empty list give no numbers, so lists can be joined without a
    /// stray entry.
    /// </summary>
    static List<int> Numbers(string list) =>
        [.. list.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(text => Cell.ToInt(text))];

    internal void Show(EventBingoMain reply)
    {
        if (reply.IsSucceed()) state = reply;
        Refresh();
    }

    void FillCell(EventBingoReward reply)
    {
        string[] filled = state.blank.Split(',');
        // The reply counts cells from 1, so 7 fills index 6.
        filled[Cell.ToInt(reply.blank) - 1] = "Y";
        state.blank = string.Join(',', filled);
        state.complete = string.Join(',', Numbers(state.complete).Concat(Numbers(reply.reward)));
        state.use_point += EventThresholds.BingoPointsPerCell;
        After(MessageDelay, PopupRewardMessage);
        // After the last cell, the server sends a new bingo.
        if (!filled.Contains("N")) After(NextCardDelay, () => EventBingoMain.Request(WhileAlive<EventBingoMain>(Show)));
    }

    void Refresh()
    {
        var filled = state.blank.Split(',');
        var values = Numbers(state.blank_reward_value);
        var complete = Numbers(state.complete);
        string[] kinds = state.blank_reward_kind.Split(',');
        Cells.Show([.. Enumerable.Range(0, FieldsOfSide * FieldsOfSide)], (field, i) =>
        {
            // Cells without a reward value stay without icon and amount, which also keeps the
            // index into kinds within the values received.
            bool isFilled = filled.ElementAtOrDefault(i) == "Y", isKnown = i < values.Count;
            // The picture of an open cell depends on its column: cell 4 has 4 % 3 + 1 = 2.
            field.Get<Image>()!.Sprite =
                Resources.Load<Sprite>(isFilled ? "event/patch_sewn" : $"event/patch_{i % FieldsOfSide + 1}");
            field.Part("Icon").Active = field.Part("Amount").Active = !isFilled && isKnown;
            if (!isKnown) return;
            field.Part<Image>("Icon").Sprite =
                Resources.Load<Sprite>(kinds[i] == "g" ? "etc/gold_big" : "etc/chip_big");
            field.Part<Label>("Amount").Show(values[i], "#,##0");
        });
        // Indexes 0 to 2 are the columns and 3 to 5 the rows. The list of complete lines counts
        // the same order from 1.
        var lines = Numbers(state.line_reward);
        Columns.Show([0, 1, 2], ShowLine);
        Rows.Show([3, 4, 5], ShowLine);
        TodayGetCount.Text = Lang.Format("EVENT_BINGO_TODAY_COUNT", state.point);
        UseCount.Text = Lang.Format("EVENT_BINGO_USE_COUNT", Left);
        RewardButton.Usable = !isAsked && Left >= EventThresholds.BingoPointsPerCell && filled.Contains("N");

        void ShowLine(SceneObject cell, int line)
        {
            // A line missing from the list is looked up as 0. If no row is found, its icon and
            // amount are cleared.
            var row = BingoScript.GET(lines.ElementAtOrDefault(line));
            cell.Part<Image>("Icon").Sprite = row == null ? null : Resources.Load<Sprite>(pictures[(int)row.reward]);
            cell.Part<Label>("Amount").Text = row is { value: > 1 } ? row.value.ToString("#,##0", Lang.Notation) : "";
            cell.Part("Complete").Active = complete.Contains(line + 1);
        }
    }
}
