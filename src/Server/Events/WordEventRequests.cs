/*
 * Handles two word events with the same code: the public methods differ only in the event kind,
 * the player's progress object and the reward place that they pass on. Exchange and Complete both
 * check the event, validate the index, test the player's progress, record the change there and
 * then send the reward.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Events in which players exchange points for rewards and letters, and get more rewards for complete words.
/// </summary>
static class WordEventRequests
{
    public static object EventWordExchange(RequestContext context) =>
        Exchange(context, EVENT_KIND.WORD, context.Account.Events.Words, RewardPlace.EventWordPoint);

    public static object EventPlayPointExchange(RequestContext context) =>
        Exchange(context, EVENT_KIND.JPN_WORD, context.Account.Events.JpnWords, RewardPlace.JpnEventWordPoint);

    public static object EventWordCompletion(RequestContext context) =>
        Complete(context, EVENT_KIND.WORD, context.Account.Events.Words, RewardPlace.EventWord);

    public static object EventPlayPointCompletion(RequestContext context) =>
        Complete(context, EVENT_KIND.JPN_WORD, context.Account.Events.JpnWords, RewardPlace.JpnEventWord);

    static object Exchange(RequestContext context, EVENT_KIND kind, EventWordCompletionInfo words, RewardPlace from)
    {
        context.Account.Events.Check(kind);
        int parcel = Index(context, EventWordCompletionInfo.WORD_EXCHANGE_NEED_POINTS.Count);
        if (!words.IsEnableExchange(parcel)) throw new RequestRefusedException(ErrorCode.TooFewPoints);
        words.Exchange(parcel);
        context.Send(from, kind, parcel);
        return new { };
    }

    /// <summary>
    /// Rewards each word once. A word that was already rewarded is refused as Taken before its
    /// letters are looked at.
    /// </summary>
    static object Complete(RequestContext context, EVENT_KIND kind, EventWordCompletionInfo words, RewardPlace from)
    {
        context.Account.Events.Check(kind);
        int word = Index(context, EventWordCompletionInfo.WORD_LETTER_COUNTS.Count);
        if (words.Rewarded.Contains(word)) throw new RequestRefusedException(ErrorCode.Taken);
        if (!words.IsEnableWordReward(word)) throw new RequestRefusedException(ErrorCode.Missing);
        words.Rewarded.Add(word);
        // The offset separates these reward numbers from those of Exchange, which sends its index
        // unchanged.
        context.Send(from, kind, EventReward.FirstOfWordEvent + word);
        return new { };
    }

    /// <summary>
    /// Accepts 0 to count - 1, so callers can use the result as a list position without another
    /// check.
    /// </summary>
    static int Index(RequestContext context, int count) =>
        context.Int("index") is var index && index >= 0 && index < count
            ? index
            : throw new RequestRefusedException(ErrorCode.Unclear);
}
