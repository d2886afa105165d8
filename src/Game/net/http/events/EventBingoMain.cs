namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoMain : HttpHandler
{
    /// <summary>Points that the player has earned.</summary>
    public int point { get; set; }

    /// <summary>Points that the player has used for cells.</summary>
    public int use_point { get; set; }

    /// <summary>"Y" for each cell that was bought. All lists in this class are separated by commas.</summary>
    public string blank { get; set; } = "";

    /// <summary>Kind of the reward of each cell: "g" for gold, otherwise chips.</summary>
    public string blank_reward_kind { get; set; } = "";

    public string blank_reward_value { get; set; } = "";

    /// <summary>For each line, the row of the bingo table that contains its reward.</summary>
    public string line_reward { get; set; } = "";

    /// <summary>The completed lines, from 1.</summary>
    public string complete { get; set; } = "";

    public override bool MayGetLost => true;

    public static void Request(Action<EventBingoMain>? callback) => HttpAgent.NEW.Request(callback);
}
