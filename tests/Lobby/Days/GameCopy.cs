/*
 * Feeds the server's replies and messages to the game's own handlers, then flattens the data they
 * leave into one dictionary, so that a test can compare it before and after a request. The
 * constructor starts the game's loop and must come first, because reading texts needs the clock of
 * the current loop. Replies become handler objects through reflection, while channel messages are
 * deserialized directly. The results lie in static singletons, which is why nearly all methods
 * here are static.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// The data of a game that has sent the requests of a test. No frame passes, so the game sends nothing by itself and
/// shows nothing.
/// </summary>
sealed class GameCopy
{
    /// <summary>
    /// Keyed by the bare class name, which equals the request name. Two handlers with the same name
    /// would make this initializer throw.
    /// </summary>
    static readonly Dictionary<string, Type> handlers = Boot.Floors.SelectMany(floor => floor.GetTypes())
        .Where(type => type.IsSubclassOf(typeof(HttpHandler)) && !type.IsAbstract).ToDictionary(type => type.Name);

    static readonly MethodInfo read =
        typeof(HttpHandler).GetMethod(nameof(HttpHandler.Read), BindingFlags.Static | BindingFlags.NonPublic)!;

    readonly Loop loop;

    /// <param name="folder">Folder for the files of the player.</param>
    public GameCopy(string folder)
    {
        loop = Boot.Start(new Settings(), folder: folder);
        UIDataManager.Instance.Init();
    }

    /// <summary>
    /// Call it before a reply is taken: the date set here also goes to &lt;see
    /// cref="ReplyValues.AddText"/&gt; with each text that is read later.
    /// </summary>
    public void SetTime(DateTime now) => loop.Clock.Utc = now;

    public static void TakeLogin(JsonNode reply) => ((TestLogin)Read(nameof(TestLogin), reply)).Succeed();

    /// <param name="request">Name of the request, such as "ClanInfo".</param>
    /// <param name="sent">Fields that were sent with the request.</param>
    public static void Take(string request, JsonNode reply, OrderedDictionary<string, string> sent)
    {
        // A request without a handler class leaves the game's data as it is.
        if (!handlers.ContainsKey(request)) return;
        // Keeps the letter.
        if (request == nameof(MessageRecv) && long.TryParse(sent["seq"], out long letter))
            MessageRecv.Request(new() { seq = letter }, null);
        var handler = Read(request, reply);
        // Must precede the calls below, so that the handler can look up what was sent while it
        // applies the reply.
        handler.Sent = sent;
        if (handler.IsSucceed()) handler.Apply();
        else handler.Failed();
    }

    public static void Take(JsonNode message) => message.Deserialize<WebSocketHandler>()!.handle(() => { });

    /// <summary>The player's data by the path of each value, in the form of <see cref="StoredValues"/>.</summary>
    public static Dictionary<string, object> Read()
    {
        var all = new Dictionary<string, object>();
        AddMembers(all, "User", UserData.Instance);
        AddMembers(all, "Records", UserRecord.Instance);
        AddMembers(all, "Lineups", LineupManager.Instance);
        AddMembers(all, "Clan", ClanData.Instance);
        AddMembers(all, "Events", EventRecord.Instance);
        AddMembers(all, "Shared", UIDataManager.Instance);
        foreach (var reward in RecordManager.Instance.History)
            Add(all, $"History.{reward.place}", reward.itemInfo.Length);
        // Owned heroes share one path, so their numbers add up: values of 3 and 5 in the same
        // member are stored as 8.
        foreach (var hero in HeroData.HEROES_LIST)
            if (hero.IsOwn) AddMembers(all, "Heroes", hero);
        return all;
    }

    /// <summary>
    /// The name must be a key of &lt;see cref="handlers"/&gt;, or the lookup throws.
    /// </summary>
    static HttpHandler Read(string request, JsonNode reply) =>
        (HttpHandler)read.MakeGenericMethod(handlers[request]).Invoke(null, [reply.ToJsonString()])!;

    static void Add(Dictionary<string, object> all, string path, object? value)
    {
        // The order matters: a string is also IConvertible and IEnumerable, and a dictionary is
        // also IEnumerable.
        switch (value)
        {
            case null or float or Delegate or Component or SceneObject or IAsset: break;
            case string text: ReplyValues.AddText(all, path, text, Loop.Current.Clock.Utc.Date); break;
            // Adds to what the path already holds, so a list of 2 and 3 gives 5, whatever its
            // order. True counts as 1.
            case IConvertible number:
                all[path] = (long)all.GetValueOrDefault(path, 0L)
                    + Convert.ToInt64(number, CultureInfo.InvariantCulture);
                break;
            case IDictionary pairs:
                foreach (DictionaryEntry pair in pairs) Add(all, $"{path}.{pair.Key}", pair.Value);
                break;
            case IEnumerable items:
                foreach (object? item in items) Add(all, path, item);
                break;
            default:
                // A row with an id is stored by that id alone; other objects are walked member by
                // member.
                if (StateReader.IdOfRow(value) is { } id) Add(all, path, id);
                else AddMembers(all, path, value);
                break;
        }
    }

    static void AddMembers(Dictionary<string, object> all, string path, object owner)
    {
        foreach (var (name, read) in StateReader.MembersOf(owner.GetType())) Add(all, $"{path}.{name}", read(owner));
    }
}
