namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the text of a notice by the operators.</summary>
public sealed class NoticeContent : HttpHandler
{
    public string content { get; set; } = "";

    protected override string[] Needed => ["content"];

    public static void Request(int number, Action<NoticeContent>? callback) => Ask(new { number }, callback);

    public override void Failed()
    {
        if (E != ErrorCode.NoAccount) base.Failed();
    }
}
