using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Reads what players learn from the server, in the form of <see cref="StoredValues"/>. Times are described by the
/// hours from now.
/// </summary>
static class ReplyValues
{
    /// <summary>Seconds since 1970 of times that aren't shorter spans or amounts.</summary>
    const long FirstTime = 1_500_000_000;

    /// <summary>
    /// Secret keys and encrypted texts, which differ from run to run, and the public chat, which is full of bots.
    /// </summary>
    static readonly string[] ignored = ["bin", "s_id", "chat_address", "conquest_address", "otp", "t_h", "n_h", "s_h"];

    /// <summary>
    /// Totals that each reply repeats after a change. The game stores them, so its data shows whether they are right.
    /// </summary>
    static readonly string[] repeated =
    [
        "t_gold", "t_chip", "t_ball", "t_ball_super", "user_exp", "league_point", "record_info", "exp_info",
        "school_record_info", "tombstone_info",
        "w_w_m_1", "w_w_m_2", "w_w_m_3", "w_w_m_4", "w_w_m_5", "w_w_m_6",
    ];

    /// <summary>Adds the members of a reply. Numbers with the same path are summed up, texts are listed.</summary>
    public static void Add(Dictionary<string, object> all, string path, JsonNode? value, DateTime now)
    {
        switch (value)
        {
            case null: break;
            case JsonArray items:
                foreach (var item in items)
                {
                    if (item is JsonObject) Add(all, path, 1, now);
                    Add(all, path, item, now);
                }
                break;
            case JsonObject members:
                foreach (var (name, member) in members)
                    if (!ignored.Contains(name) && !(path == "" && repeated.Contains(name)))
                        Add(all, path == "" ? name : $"{path}.{name}", member, now);
                break;
            case JsonValue one when one.TryGetValue(out string? text): AddText(all, path, text, now); break;
            case JsonValue one when one.TryGetValue(out bool answer): AddNumber(all, path, answer ? 1 : 0, now); break;
            default: AddNumber(all, path, double.Parse(value.ToJsonString(), CultureInfo.InvariantCulture), now); break;
        }
    }

    public static void AddText(Dictionary<string, object> all, string path, string text, DateTime now)
    {
        // An object as JSON.
        if (text.StartsWith("eyJ", StringComparison.Ordinal))
            text = Encoding.UTF8.GetString(Convert.FromBase64String(text));
        if (text.StartsWith('{') || text.StartsWith('[')) Add(all, path, JsonNode.Parse(text), now);
        else if (long.TryParse(text, CultureInfo.InvariantCulture, out long number)) AddNumber(all, path, number, now);
        else if (DateTime.TryParseExact(text, "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture,
            DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var time))
        {
            AddNumber(all, path, (time - DateTime.UnixEpoch).TotalSeconds, now);
        }
        else if (text != "") all[path] = all.TryGetValue(path, out object? others) ? $"{others}; {text}" : text;
    }

    static void AddNumber(Dictionary<string, object> all, string path, double number, DateTime now)
    {
        if (number > FirstTime && number < 2 * FirstTime)
            number = Math.Round((DateTime.UnixEpoch.AddSeconds(number) - now).TotalHours);
        all[path] = all.GetValueOrDefault(path) is var sum && sum is string
            ? $"{sum}; {number}"
            : (long)(sum ?? 0L) + (long)Math.Round(number);
    }
}
