namespace Fablemarch.Game.Net.Http;

/// <summary>Request for one page (up to 10) of the player's questions to the support, newest first.</summary>
public sealed class CustomerList : BackgroundRequest
{
    public ListItem[]? list { get; set; }

    public int max_page { get; set; }

    protected override string[] Needed => ["list"];

    public static void Request(int page, Action<CustomerList>? callback) => Ask(new { page }, callback);

    public sealed record ListItem(int seq, string subject, string wr_time, int action_kind);
}
