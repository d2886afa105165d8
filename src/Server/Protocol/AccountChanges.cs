using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablemarch.Server;

/// <summary>
/// Detects changes to those values of an account that the game caches, and adds them to the reply under the protocol's
/// names. So handlers needn't return them.
/// </summary>
sealed class AccountChanges(RequestContext context, Account account)
{
    static readonly (string Name, Func<RequestContext, Account, object?> Of)[] all =
    [
        ("record_info", (_, account) => account.Records),
        ("exp_info", (_, account) => account.Wins),
        ("school_record_info", (_, account) => account.School),
        ("tombstone_info", (_, account) => account.Tombstone),
        ("user_exp", (_, account) => account.Exp),
        ("league_point", (_, account) => LeagueSeason.Points(account)),
        .. Enumerable.Range(0, 6)
            .Select(guide =>
                ($"w_w_m_{guide + 1}",
                    (Func<RequestContext, Account, object?>)((_, account) =>
                        account.Today.WorldMissions.ElementAtOrDefault(guide)))),
        .. EventReplies.Counted,
    ];

    JsonNode?[] lastValues = Read(context, account);
    (int, int, int, int) lastTotals = GetTotals(account);

    /// <summary>Lets the next reply contain all values, also unchanged ones.</summary>
    /// <param name="withTotals">Whether it contains the player's resources, too.</param>
    public void TellAll(bool withTotals)
    {
        lastValues = new JsonNode?[all.Length];
        if (withTotals) lastTotals = (-1, -1, -1, -1);
    }

    /// <summary>
    /// Adds all changed values to a reply. Values that the reply contains already aren't overwritten.
    /// </summary>
    public void AddTo(JsonObject reply)
    {
        if (lastTotals != GetTotals(account) && !reply.ContainsKey("t_gold")) context.AddTotals(reply);
        var now = Read(context, account);
        for (int i = 0; i < all.Length; i++)
            if (!JsonNode.DeepEquals(now[i], lastValues[i])) reply.TryAdd(all[i].Name, now[i]?.DeepClone());
        (lastValues, lastTotals) = (now, GetTotals(account));
    }

    /// <summary>Returns the player's resources.</summary>
    static (int, int, int, int) GetTotals(Account account) =>
        (account.Gold, account.Chip, account.Ball, account.BallSuper);

    static JsonNode?[] Read(RequestContext context, Account account) =>
        Array.ConvertAll(all, one => JsonSerializer.SerializeToNode(one.Of(context, account)));
}
