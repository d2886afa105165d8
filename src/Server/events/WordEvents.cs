/*
 * Serves two events with the same rules, each with its own kind, progress and origin for what is
 * sent. Exchange trades points for a parcel, Complete rewards a finished word; both first have
 * Fair check the event and read the index through Index.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Points for parcels, and letters that become words.</summary>
[Answers("Game")]
static class WordEvents
{
    public static object EventWordExchange(Call call) => Exchange(call, EVENT_KIND.WORD, call.Account.Fair.Words, Origin.Place.EventWordPoint);

    public static object EventPlayPointExchange(Call call) => Exchange(call, EVENT_KIND.JPN_WORD, call.Account.Fair.BlueHour, Origin.Place.JpnEventWordPoint);

    public static object EventWordCompletion(Call call) => Complete(call, EVENT_KIND.WORD, call.Account.Fair.Words, Origin.Place.EventWord);

    public static object EventPlayPointCompletion(Call call) => Complete(call, EVENT_KIND.JPN_WORD, call.Account.Fair.BlueHour, Origin.Place.JpnEventWord);

    /// <summary>
    /// The points are checked and exchanged before the parcel is sent, so a refusal changes
    /// nothing.
    /// </summary>
    static object Exchange(Call call, EVENT_KIND kind, EventWordCompletionInfo words, Origin.Place from)
    {
        call.Account.Fair.Check(kind);
        int parcel = Index(call, EventWordCompletionInfo.WORD_EXCHANGE_NEED_POINTS.Count);
        if (!words.IsEnableExchange(parcel)) throw new Refusal(ErrorCode.TooFewPoints);
        words.Exchange(parcel);
        call.Send(from, kind, parcel);
        return new { };
    }

    static object Complete(Call call, EVENT_KIND kind, EventWordCompletionInfo words, Origin.Place from)
    {
        call.Account.Fair.Check(kind);
        int word = Index(call, EventWordCompletionInfo.WORD_LETTER_COUNTS.Count);
        // Asked before the letters, so that a word already rewarded is answered as taken and not
        // as missing. Adding it to Rewarded below is what keeps it from being paid twice.
        if (words.Rewarded.Contains(word)) throw new Refusal(ErrorCode.Taken);
        if (!words.IsEnableWordReward(word)) throw new Refusal(ErrorCode.Missing);
        words.Rewarded.Add(word);
        // Words are numbered from Gift.Words on, while parcels are sent under their bare index.
        call.Send(from, kind, Gift.Words + word);
        return new { };
    }

    /// <summary>
    /// Accepts 0 to count - 1: with a count of 4, index 3 passes and 4 is refused. The lists are
    /// indexed with it afterwards.
    /// </summary>
    static int Index(Call call, int count) => call.Int("index") is var index && index >= 0 && index < count ? index : throw new Refusal(ErrorCode.Unclear);
}
