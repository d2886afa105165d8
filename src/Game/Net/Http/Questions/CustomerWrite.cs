namespace Fablemarch.Game.Net.Http;

/// <summary>Request that sends a question to the support.</summary>
public sealed class CustomerWrite : HttpHandler
{
    /// <param name="run_time">Time of the problem. Empty for questions that don't need it.</param>
    public static void Request(string subject, string contents, int kind, string model, string os_info, string run_time,
        Action<CustomerWrite>? callback) =>
        Ask(new { subject, contents, kind, model, os_info, run_time }, callback);

    public override void Succeed() => PopupMessage.MSG(null, "", Lang.MSG("QUESTION_COMPLETE"), true, null);
}
