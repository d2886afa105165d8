/*
 * Feeds the server's request dispatcher with forms that no real game client would produce, and
 * checks that it answers, keeps its data sound and stays small. Ask builds an HttpContext in
 * memory and calls the dispatcher directly, so no network is involved. AnyForm stands behind the
 * form and makes up a value for whichever field a handler asks for, so the tests need no list of
 * fields per route.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Extensions.Primitives;

namespace Fablemarch.Server.Tests;

/// <summary>Requests that the game would never send gain nothing and break nothing.</summary>
public sealed class InvalidRequestTests : ServerBed
{
    /// <summary>
    /// The 100,000 digits must stay last, because the random test below drops them with
    /// SkipLast(1).
    /// </summary>
    static readonly string[] odd = ["", "-1", "0", "7", "2147483647", "99999999999", "x", "1,2,3", "0,0,0,0,0", "{}",
        "[null]", "true", "\0%<'\"",
        new('9', 100_000)];

    [Test]
    public async Task Every_request_answers_whatever_values_it_gets()
    {
        foreach (string path in RequestRoutes.All.Keys.Order())
        {
            // InitAccount would delete the account that the other requests need.
            if (path.EndsWith("/InitAccount", StringComparison.Ordinal)) continue;
            foreach (string value in odd)
            {
                // The same value goes into each field that the handler reads.
                var (status, answer) = await Ask(path, value);
                Assert.That((status, answer is JsonObject), Is.EqualTo((200, true)),
                    $"{path} with '{value[..Math.Min(20, value.Length)]}'");
            }
        }
        // After the whole run no currency may have fallen below zero, for instance through a
        // negative count.
        var account = ReadAccount();
        Assert.That((account.Gold >= 0, account.Chip >= 0, account.Ball >= 0, account.BallSuper >= 0),
            Is.EqualTo((true, true, true, true)));
        // One stored copy of the longest value takes 100,000 characters, so about ten of them
        // would already exceed this limit.
        Assert.That(new FileInfo(Path).Length, Is.LessThan(1_000_000), "invalid requests don't fill the disk");
    }

    /// <summary>
    /// An exception in a handler counts as a fault of the server. Handlers must refuse invalid values instead.
    /// </summary>
    [Test]
    public async Task Inconsistent_values_cause_no_server_fault()
    {
        // Plausible numbers, names and lists are mixed with the odd ones, so that some requests
        // pass the first checks and reach deeper code.
        string[] values = [.. odd.SkipLast(1), "1", "2", "3", "5", "12", "30", "101", "1001", "false", "on", "mod",
            "item", "Momo", "Aladdin", "1,2", "1,2,3,4,5",
            "[1,2]", "[{\"id\":1}]", "{\"id\":1}",
            "A" + CompressedText.Pack("x")[1..]]; // A damaged battle log.
        // The fixed seed draws the same values in each run, so a fault can be reproduced.
        var dice = new Random(1);
        // The account owns plenty of currency and each hero and mod, so that handlers don't stop
        // early because something is missing.
        Change(account =>
        {
            account.Gold = 1_000_000_000;
            account.Chip = 1_000_000;
            account.Ball = 1_000_000;
            account.BallSuper = 1_000_000;
            foreach (int id in Content.Heroes.Keys) account.AddHero(id, Content);
            foreach (int id in Content.ModRanks.Keys) account.Mods.Put(id);
            foreach (var stage in account.Stages) stage.stage_now = 40;
        });
        // Collects the paths instead of failing at the first one, so a single run names all routes
        // that failed; the set holds each path once.
        var faults = new HashSet<string>();
        for (int round = 0; round < 20; round++)
            foreach (string path in RequestRoutes.All.Keys.Where(path =>
                !path.EndsWith("/InitAccount", StringComparison.Ordinal)).Order())
                if ((await Ask(path,
                    new AnyForm(field => field == "bin" ? Parameters() : values[dice.Next(values.Length)]))).Status
                    != 200)
                {
                    faults.Add(path);
                }
        Assert.That(faults, Is.Empty);
        Assert.That((bool)Player.Ask("Game/SessionCheck")["connect"]!, "the player stayed signed in");

        // The field "bin" carries enciphered parameters. Random text there would fail at
        // deciphering and never test the handler's use of the numbers inside.
        string Parameters() =>
            Player.Encipher(new { stage_id = Id(), summon_id = Id(), stageId = Id(), level = Id(), value = 0 });
        // The upper bound is exclusive, so ids run from -1 to 19 and include negative, zero and
        // small valid-looking ones.
        int Id() => dice.Next(-1, 20);
    }

    [Test]
    public async Task Repeated_long_request_is_recognized_without_storing_it()
    {
        // Passing true collects garbage first, so the difference below measures what is still
        // referenced.
        long before = GC.GetTotalMemory(true);
        // Each form holds 3,000,000 characters, about 6 MB as a .NET string. Keeping all eight
        // would take about 48 MB, far over the limit of 20 MB, while keeping one fits.
        for (int number = 1; number <= 8; number++)
        {
            var order = new FormCollection(
                new() { ["kind"] = "notice", ["agree"] = number % 2 == 0 ? "on" : "off",
                    ["more"] = new string('x', 3_000_000) });
            var (_, answer) = await Ask("/Game/PushChange", order, number);
            // This marks the account between the request and its repetition. If the repetition
            // were carried out again, "told" would be overwritten with "on" or "off".
            Change(account => account.Options.push.notice = "told");
            // The repetition has the same number and must return the first answer word for word.
            Assert.That(
                ((string?)answer!["notice"], (await Ask("/Game/PushChange", order, number)).Answer!.ToJsonString(),
                    ReadAccount().Options.push.notice),
                    Is.EqualTo(((string?)order["agree"], answer.ToJsonString(), "told")),
                    "a repeated request counts once");
        }
        Assert.That(GC.GetTotalMemory(true) - before, Is.LessThan(20_000_000),
            "only the last request is kept in memory");
    }

    [Test]
    public async Task Account_stores_only_a_number_that_a_game_can_have_given_its_request()
    {
        // The first number is the largest int and must be kept with the battle; the 30,000 digits
        // must leave StartRequest empty, so that a client can't swell the account.
        foreach (var (order, isStored) in new[] { ("2147483647", true), (new string('7', 30_000), false) })
        {
            await Ask("/Game/StageStart", new AnyForm(_ => Player.Encipher(new { stage_id = 1 })), order);
            Assert.That(ReadAccount().Battle!.StartRequest, isStored ? Does.EndWith(order) : Is.Empty);
        }
    }

    Task<(int Status, JsonNode? Answer)> Ask(string path, string value) => Ask(path, new AnyForm(_ => value));

    /// <summary>
    /// Without an order the request has no Order header. An empty body gives null, which the
    /// callers' check for a JsonObject then reports.
    /// </summary>
    async Task<(int Status, JsonNode? Answer)> Ask(string path, IFormCollection form, object? order = null)
    {
        var context = new DefaultHttpContext();
        if (order != null) context.Request.Headers["Order"] = $"{order}";
        context.Request.Path = path;
        context.Request.Headers.Cookie = Player.Cookie;
        context.Request.ContentType = "application/x-www-form-urlencoded";
        // Presets the parsed form, so that ASP.NET Core doesn't try to read one from the empty
        // request body.
        context.Features.Set<IFormFeature>(new FormFeature(form));
        using var body = new MemoryStream();
        context.Response.Body = body;
        await Server.Dispatcher.Answer(context);
        return (context.Response.StatusCode, body.Length == 0 ? null : JsonNode.Parse(body.ToArray()));
    }

    /// <summary>Returns a value for each field that a handler reads.</summary>
    sealed class AnyForm(Func<string, string> value) : IFormCollection
    {
        /// <summary>
        /// Remembers what each field was given. With random values, a handler that reads a field
        /// twice would otherwise see two different ones.
        /// </summary>
        readonly Dictionary<string, string> said = [];

        public int Count => 1;
        /// <summary>
        /// Keys and the enumerator stay empty although ContainsKey accepts any name, since a value
        /// exists only once a handler asks for the field by name.
        /// </summary>
        public ICollection<string> Keys => [];
        public IFormFileCollection Files { get; } = new FormFileCollection();
        public StringValues this[string key] =>
            said.TryGetValue(key, out string? known) ? known : said[key] = value(key);
        public bool ContainsKey(string key) => true;

        public bool TryGetValue(string key, out StringValues found)
        {
            found = this[key];
            return true;
        }

        public IEnumerator<KeyValuePair<string, StringValues>> GetEnumerator() =>
            Enumerable.Empty<KeyValuePair<string, StringValues>>().GetEnumerator();
        System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => GetEnumerator();
    }
}
