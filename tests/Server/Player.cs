using System.Globalization;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Sends requests as the game does.</summary>
sealed class Player(Uri address, string machine = "here") : IDisposable
{
    /// <summary>PERF: all players have the same keys, because creating them takes several milliseconds.</summary>
    static readonly RSAParameters keys = KeyExchange.NewKeys();

    readonly HttpClient client = new(new HttpClientHandler { UseCookies = false }) { BaseAddress = address };
    string key = "", lastStart = "";
    int packetBase, packetCount;

    public Player(GameServer server, string machine = "here") : this(server.Address, machine) { }

    /// <summary>The session cookie.</summary>
    public string Cookie { get; private set; } = "";

    /// <summary>If set, <see cref="EndBattle"/> first moves this clock by <see cref="BattleSeconds"/>.</summary>
    public ManualTimeProvider? Time { get; init; }

    /// <summary>Time that battles take. By default it is the length of the longest battle.</summary>
    public double BattleSeconds { get; set; } = 300;

    /// <summary>Address of the player that a proxy in front of the server tells.</summary>
    public string Sender { init => client.DefaultRequestHeaders.Add("X-Forwarded-For", value); }

    /// <summary>Number of the next request. Two requests with the same number count once.</summary>
    public int? Order { get; set; }

    /// <summary>
    /// Whether the game was closed before the last start of a battle got its reply. The next login then tells it.
    /// </summary>
    public bool HasUnseenStart { get; set; }

    public JsonNode Ask(string path, params (string Name, object Value)[] fields)
    {
        using var form = new FormUrlEncodedContent(
            fields.Append(("machine_id", machine)).Select(field => KeyValuePair.Create(field.Item1, $"{field.Item2}")));
        using var request = new HttpRequestMessage(HttpMethod.Post, path) { Content = form };
        if (Cookie != "") request.Headers.Add("Cookie", Cookie);
        if (Order != null) request.Headers.Add("Order", $"{Order}");
        if (path == "Game/Login" && HasUnseenStart) request.Headers.Add("Unseen", lastStart);
        if (path.EndsWith("Start", StringComparison.Ordinal)) lastStart = BattleStartId.Of(key, $"{Order}");
        using var answer = client.Send(request);
        if (answer.Headers.TryGetValues("Set-Cookie", out var set)) Cookie = set.Single();
        return JsonNode.Parse(answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync().Result)!;
    }

    /// <summary>0 if the request succeeds.</summary>
    public ErrorCode Refusal(string path, params (string Name, object Value)[] fields) =>
        (ErrorCode)int.Parse(Error(path, fields), CultureInfo.InvariantCulture);

    public string Error(string path, params (string Name, object Value)[] fields) =>
        (string?)Ask(path, fields)["E"] ?? "0";

    public void ExchangeKeys()
    {
        var answer = Ask("Auth/ReqKey", ("modulus", Convert.ToHexString(keys.Modulus!)),
            ("exponent", Convert.ToHexString(keys.Exponent!)));
        key = (string)JsonNode.Parse(KeyExchange.Decipher((string)answer["bin"]!, keys))!["map"]!["key"]!;
        packetBase = int.Parse(
            (string)JsonNode.Parse(FieldCipher.Decipher((string)answer["s_id"]!, key))!["map"]!["b_k"]!,
            CultureInfo.InvariantCulture);
        packetCount = 0;
    }

    /// <summary>Sends a request with one encrypted field and other plain ones.</summary>
    public JsonNode AskEncrypted(string path, object parameters, params (string Name, object Value)[] fields) =>
        Ask(path, [.. fields, ("bin", Encipher(parameters))]);

    public string Encipher(object parameters) => FieldCipher.Encipher(JsonSerializer.Serialize(parameters), key);

    /// <param name="counts">False if the reply gets lost, so that the next battle log has the same packet
    /// number.</param>
    public JsonNode EndBattle(string path, string log, bool counts = true, params (string Name, object Value)[] fields)
    {
        Time?.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(BattleSeconds));
        var answer = AskEncrypted(path, new { value = packetCount * packetBase },
            [.. fields, ("result", CompressedText.Pack(log))]);
        if (counts && answer["E"] == null) packetCount++;
        return answer;
    }

    /// <param name="language">Number by which the game names its language: 1 for English.</param>
    public JsonNode Login(string otp, int language = 1) =>
        JsonNode.Parse(CompressedText.Unpack((string)Ask("Game/Login", ("lang", language),
            ("bin", FieldCipher.Encipher(JsonSerializer.Serialize(new { otp, machine_id = machine }), key)))["zip"]!))!;

    /// <summary>Exchanges keys, creates an account and signs in.</summary>
    public JsonNode Register(string nickname)
    {
        ExchangeKeys();
        return Login((string)Ask("Auth/GuestRegister", ("nickname", nickname))["otp"]!);
    }

    /// <summary>Completes every step of the tutorial. Of each pair of heroes it chooses the left one.</summary>
    public void CompleteTutorial(GameContent content)
    {
        foreach (var step in content.TutorialSteps.Day)
            Ask("Game/TutorialPlay",
                [("play_id", step.Id), .. step.IsPair ? [("select", step.Left)] : Array.Empty<(string, object)>()]);
    }

    /// <summary>Exchanges keys and signs in to an existing account.</summary>
    public JsonNode SignIn(string guest)
    {
        ExchangeKeys();
        string ticket = FieldCipher.Decipher((string)AskEncrypted("Auth/GuestLogin", new { id = guest })["bin"]!, key);
        return Login((string)JsonNode.Parse(ticket)!["map"]!["otp"]!);
    }

    /// <summary>Signs in to the account of this machine again.</summary>
    public JsonNode SignIn()
    {
        ExchangeKeys();
        string guest = (string)Ask("Auth/CheckAccount")["id"]!;
        return Login(
            (string)JsonNode.Parse(
                FieldCipher.Decipher((string)AskEncrypted("Auth/GuestLogin", new { id = guest })["bin"]!,
                    key))!["map"]!["otp"]!);
    }

    public void Dispose() => client.Dispose();
}
