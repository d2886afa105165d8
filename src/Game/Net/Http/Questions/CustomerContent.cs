namespace Fablemarch.Game.Net.Http;

/// <summary>Request for one of the player's questions to the support, with its answers.</summary>
public sealed class CustomerContent : BackgroundRequest
{
    public int seq { get; set; }

    public string subject { get; set; } = "";

    public string contents { get; set; } = "";

    public int kind { get; set; }

    public string wr_time { get; set; } = "";

    public int action_kind { get; set; }

    public ListItem[] list { get; set; } = [];

    protected override string[] Needed => ["seq", "contents", "list"];

    public static void Request(int seq, Action<CustomerContent>? callback) => Ask(new { seq }, callback);

    public sealed record ListItem(int seq, string contents, string wr_time);
}
