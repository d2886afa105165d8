namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoMain : BackgroundRequest
{
    /// <summary>Points that the player has earned in the bingo event.</summary>
    public int point { get; set; }

    /// <summary>Points that the player has spent on cells of the bingo card.</summary>
    public int use_point { get; set; }

    /// <summary>State of each cell of the bingo card, separated by commas: "Y" if the player has bought it.</summary>
    public string blank { get; set; } = "";

    /// <summary>Kind of the reward of each cell, separated by commas: "g" for gold, otherwise chips.</summary>
    public string blank_reward_kind { get; set; } = "";

    public string blank_reward_value { get; set; } = "";

    /// <summary>
    /// For each line of the card, the id of the row in the bingo table that contains its reward; separated by commas.
    /// </summary>
    public string line_reward { get; set; } = "";

    /// <summary>Numbers of the completed lines, from 1, separated by commas.</summary>
    public string complete { get; set; } = "";

    public static void Request(Action<EventBingoMain>? callback) => HttpAgent.NEW.Request(callback);
}
