/*
 * Names the states and subjects of questions, and turns a subject into its guide and a server time
 * into text for the player.
 */
namespace Fablemarch.Lobby;

/// <summary>What a question can be about, and how far it is.</summary>
public static class QuestionDefine
{
    public enum QuestionState { NoCheck = 1, Check, Check2, answer }

    /// <summary>
    /// Counted from 0. QuestionAnswerPanel casts a letter's kind to this, so a changed order would
    /// give letters the wrong guide.
    /// </summary>
    public enum QuestionSort { Account, ConnectAndExecute, Payment, Bug, Restore, Suggest, Event, Etc }

    /// <summary>Whose subject it is.</summary>
    internal static string GuideOf(QuestionSort sort) => sort switch
    {
        QuestionSort.Account => "marigold",
        QuestionSort.ConnectAndExecute or QuestionSort.Event => "rubadub",
        QuestionSort.Payment => "saffron",
        QuestionSort.Restore => "colophon",
        QuestionSort.Etc => "bobbin",
        _ => "tallow",
    };

    internal static string LocalTime(string written)
    {
        // Goes through UTC to the device's own zone, so the day shown can differ from the
        // server's.
        var time = TimeUtil.ConverterServerTimeToDateTimeUTC(written).ToLocalTime();
        return UIDefine.TIME_STRING(time.Year, time.Month, time.Day, time.Hour, time.Minute);
    }
}
