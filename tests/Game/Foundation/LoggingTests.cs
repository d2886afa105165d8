/*
 * Checks which log entries are reported to the server and what is removed from them. Faults that
 * occur before the player has signed in are kept and sent afterwards, with the text given to
 * AddLog at the end. FaultReport.RemoveSecrets is also tested alone, with one text for each rule.
 */
namespace Fablemarch.Game.Tests;

public sealed class LoggingTests : OnlineBed
{
    [Test]
    public void Faults_reach_the_server_once_the_player_has_signed_in()
    {
        var logger = ExceptionLogger.Instance;
        logger.AddLog("the shelf was empty");
        Loop.Log.Warn("no fault");
        Logger.Error("\"Stop\" is heard");
        Loop.Log.Write(LogKind.Error, "\"Stop\" at the start is none");
        // Only faults 0 to 9 are reported. Together with the one report of an error this makes the
        // 11 awaited below; the warning adds none.
        for (int i = 0; i < 12; i++)
            Loop.Log.Fault(new InvalidOperationException($"fault {i} with token=abc123, cookie: id=7"), null);
        Faults.Clear();

        Seconds(1);
        Assert.That(Reports, Is.Empty);
        SignInAs("Aladdin");
        Until(() => Reports.Count == 11, "all reports are there");
        Assert.That(Reports.Count(report => report.Contains("[][Exception]InvalidOperationException: fault")),
            Is.EqualTo(10));
        Assert.That(Reports, Has.None.Contains("fault 10").And.None.Contains("abc123").And.None.Contains("id=7"));
        string first = Reports.Single(report => report.Contains("[Error]"));
        Assert.That(first,
            Does.Contain("[LoggingTests::").And.Contain("\n    trace:").And.EndWith(
                " ///// SpecialLog: the shelf was empty"));
    }

    /// <summary>
    /// Folders are cut off up to the file name, even with a space in them, but web addresses stay
    /// whole. Values after secret names are replaced while the name and its quotes remain, and long
    /// ordinary identifiers must not be mistaken for tokens.
    /// </summary>
    [TestCase("at A.B() in /home/jane doe/src/A.cs:line 5", "at A.B() in A.cs:line 5")]
    [TestCase(@"C:\Users\jane\a.txt is missing", "a.txt is missing")]
    [TestCase("http://host/Game/Login said no", "http://host/Game/Login said no")]
    [TestCase("Set-Cookie: a=b; c=d", "Set-Cookie: …")]
    [TestCase("{\"accessToken\":\"abc\"}", "{\"accessToken\":\"…\"}")]
    [TestCase("pass_phrase = abc", "pass_phrase = …")]
    [TestCase("for eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJzdWIi.c2ln", "for …")]
    [TestCase("StageAnimationHandlerWithAVeryLongName.DoSomething", "StageAnimationHandlerWithAVeryLongName.DoSomething")]
    public void Fault_report_contains_no_secrets_or_folders(string said, string told) =>
    Assert.That(FaultReport.RemoveSecrets(said), Is.EqualTo(told));
}
