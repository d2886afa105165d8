namespace Fablemarch.Game.Net.Http;

/// <summary>Sends a question.</summary>
public sealed class CustomerWrite : HttpHandler
{
    /// <summary>What was typed stays on its sheet.</summary>
    public override bool MayGetLost => true;

    /// <param name="run_time">When it happened; empty where that means nothing.</param>
    public static void Request(string subject, string contents, int kind, string model, string os_info, string run_time, Action<CustomerWrite>? callback) =>
        Ask(new { subject, contents, kind, model, os_info, run_time }, callback);

    public override void Succeed() => PopupMessage.MSG(null, "", Lang.MSG("QUESTION_COMPLETE"), true, null);
}
