namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoMain : HttpHandler
{
    /// <summary>Patches that came in, and those that are sewn on.</summary>
    public int point { get; set; }

    public int use_point { get; set; }

    /// <summary>"Y" for each field that is sewn; as all lists here, with commas between.</summary>
    public string blank { get; set; } = "";

    /// <summary>"g" for gold, else buttons.</summary>
    public string blank_reward_kind { get; set; } = "";

    public string blank_reward_value { get; set; } = "";

    /// <summary>A row of the bingo table for each line.</summary>
    public string line_reward { get; set; } = "";

    /// <summary>The full lines, from 1.</summary>
    public string complete { get; set; } = "";

    public override bool MayGetLost => true;

    public static void Request(Action<EventBingoMain>? callback) => HttpAgent.NEW.Request(callback);
}
