/*
 * Shows mission progress, rewards bought with points and the words that fill up with letters, for
 * whichever of two events kind selects. The page keeps no progress of its own: SetEnableData and
 * its helpers read it from EventRecord through Record. Taps lead to a question, then to the
 * request of the matching event, and the replies meet in Finish, which redraws the page.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of the two events in which the player collects letters and completes words. Both have the same rules.
/// </summary>
public sealed class WordEventManager : EventPage
{
    const float MessageDelay = 0.5f; // Seconds until the message about a reward, after the player has exchanged a word.

    public required SceneObject Lines { get; set; }
    public required SceneObject MissionCounts { get; set; }
    public required Label todayPoint { get; set; }
    public required Label totalUsablePoint { get; set; }
    public required Row PointRewards { get; set; }

    /// <summary>
    /// Read anew at each use, so a redraw sees the current record. An empty record stands in while
    /// there is none, which spares the callers null checks.
    /// </summary>
    EventWordCompletionInfo Record =>
        (kind == EVENT_KIND.WORD
            ? EventRecord.Instance.event_word_completion_info
            : EventRecord.Instance.event_play_point_completion) ?? new();

    protected override void SetEnableData()
    {
        // MissionCounts needs a child for each goal, since they are matched by index.
        var (record, goals) = (Record, EventWordCompletionInfo.WORD_MISSION_COUNTS);
        for (int i = 0; i < goals.Count; i++)
        {
            var text = MissionCounts.Children[i].Part<Label>("Text");
            text.Text = $"{record.GetMissionCount(i)}/{goals[i]}";
            text.Color = Interface.Palette[record.GetMissionCount(i) == goals[i] ? "greenD" : "ink"];
        }
        todayPoint.Text = Lang.Format("OPEN_EVENT_WORDS_TODAY_POINT", record.GetTodayPoint());
        totalUsablePoint.Text = Lang.Format("OPEN_EVENT_WORDS_USABLE_POINT", record.Points);
        PointRewards.Show([.. Enumerable.Range(0, EventWordCompletionInfo.WORD_EXCHANGE_NEED_POINTS.Count)],
            ShowPointReward);
        for (int word = 0; word < EventWordCompletionInfo.WORD_LETTER_COUNTS.Count; word++) ShowWord(word);
    }

    void ShowPointReward(SceneObject cell, int no)
    {
        cell.Name = $"PointReward{no}";
        EventRewardDisplay.Show(cell, EventRewardScript.GET_LIST(kind, no)[0]);
        cell.Part<Label>("Price/Text").Show(EventWordCompletionInfo.WORD_EXCHANGE_NEED_POINTS[no]);
        SetUsable(cell, Record.IsEnableExchange(no));
        cell.Get<Button>()!.Tapped = () => OnClickPointReward(no);
    }

    void ShowWord(int word)
    {
        var record = Record;
        // Letters are filled word by word, so those needed for the earlier words are subtracted
        // first. If these need 5 and this word has 4 letters, 7 parcels show 2 letters, 3 parcels
        // show 0 and 12 parcels show all 4.
        int before = word == 0 ? 0 : EventWordCompletionInfo.GetNeedExchangeCount(word - 1);
        Lines.Part<EventWordLine>($"Line{word}/Letters")
            .Show(Math.Clamp(record.Parcels - before, 0, EventWordCompletionInfo.WORD_LETTER_COUNTS[word]));
        var reward = Lines.Part($"Word{word}");
        bool isTaken = record.Rewarded.Contains(word), isReady = record.IsEnableWordReward(word);
        // Words and point rewards share one reward table per event. The offset leads to the
        // entries for words, while point rewards use their own number directly.
        EventRewardDisplay.Show(reward.Part<Row>("Things"), kind, EventReward.FirstOfWordEvent + word);
        reward.Part("Things").Active = !isTaken;
        reward.Part("Seal").Active = isTaken;
        reward.Part("Ready").Active = isReady;
        reward.Get<Button>()!.Usable = isReady;
        reward.Get<Button>()!.Tapped = () => OnClickWordCompletion(word);
    }

    void OnClickPointReward(int no)
    {
        if (!TopPanel.IsToday()) return;
        int price = EventWordCompletionInfo.WORD_EXCHANGE_NEED_POINTS[no];
        // A price of 1 has its own text, which takes only the name and no number.
        string name = EventRewardDisplay.NameOf(EventRewardScript.GET_LIST(kind, no)[0]),
            text = price == 1
                ? Lang.Format("OPEN_EVENT_WORD_EXCHANGE_ONE_POINT", name)
                : Lang.Format("OPEN_EVENT_WORD_EXCHANGE_QUESTION", price, name);
        PopupMessage.QUESTION(null, "", text, "", true, () => ExchangePoint(no), null);
    }

    void OnClickWordCompletion(int no)
    {
        if (TopPanel.IsToday())
            PopupMessage.QUESTION(null, "", Lang.MSG("OPEN_EVENT_WORD_COMPLETION_QUESTION"), "", true,
                () => WordComletion(no), null);
    }

    void ExchangePoint(int no)
    {
        // The two events have separate requests for the same action. Finish takes the base type
        // HttpHandler, so it can serve all four kinds of reply.
        if (kind == EVENT_KIND.WORD) EventWordExchange.Request(no, WhileAlive<EventWordExchange>(Finish));
        else EventPlayPointExchange.Request(no, WhileAlive<EventPlayPointExchange>(Finish));
    }

    void WordComletion(int no)
    {
        if (kind == EVENT_KIND.WORD) EventWordCompletion.Request(no, WhileAlive<EventWordCompletion>(Finish));
        else EventPlayPointCompletion.Request(no, WhileAlive<EventPlayPointCompletion>(Finish));
    }

    /// <summary>Updates the page after an exchange.</summary>
    void Finish(HttpHandler reply)
    {
        // A failed exchange gives no message, but the page is redrawn in both cases.
        if (reply.IsSucceed()) After(MessageDelay, PopupRewardMessage);
        SetEnableData();
    }

    static void SetUsable(SceneObject button, bool isAwake)
    {
        // Usable controls the taps, and the alpha only makes the locked state visible.
        button.Get<Button>()!.Usable = isAwake;
        button.GetOrAdd<Group>().Alpha = isAwake ? 1 : 0.5f;
    }
}
