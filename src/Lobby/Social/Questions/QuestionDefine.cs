/*
 * Gives the numbers of question subjects and states their names, and turns a subject into a guide
 * and a server time into local text.
 */
namespace Fablemarch.Lobby;

/// <summary>Subjects and states of questions to the support.</summary>
public static class QuestionDefine
{
    public enum QuestionState { NoCheck = 1, Check, Check2, answer }

    /// <summary>
    /// Counts from Account = 0 to Etc = 7. QuestionAnswerPanel casts the kind from the server's
    /// reply straight to this type, so the order must stay.
    /// </summary>
    public enum QuestionSort { Account, ConnectAndExecute, Payment, Bug, Restore, Suggest, Event, Etc }

    /// <summary>Returns the guide who is responsible for a subject.</summary>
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
        var time = TimeUtil.ConverterServerTimeToDateTimeUTC(written).ToLocalTime();
        return UIDefine.TIME_STRING(time.Year, time.Month, time.Day, time.Hour, time.Minute);
    }
}
