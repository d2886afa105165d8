using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests to list letters and to take their contents. A letter is kept as long as there is no space for its contents.
/// </summary>
static class MailRequests
{
    const int MostTaken = 1000; // Number of letters that can be taken at a time. Others wait meanwhile.

    static readonly string[] Ranks = ["normal", "rare", "legendary", "super"];

    /// <summary>
    /// A page of letters, newest first. The field "num" is the number of the last letter on the previous page; 0 for
    /// the first page.
    /// </summary>
    public static object MessageList(RequestContext context)
    {
        int last = context.Int("num");
        var page = context.Accounts.Letters.Newest(context.Account.Id, PlayerLimits.MailsPerPage, before: last)
            .ConvertAll(letter => AddTexts(context, letter) with { remain_time = GetSecondsLeft(context, letter) });
        return page.Count > 0 ? new { message_list = page } : new { };
    }

    public static object MessageRecv(RequestContext context)
    {
        int seq = context.Int("seq");
        var letter = context.Accounts.Letters.Find(context.Account.Id, seq)
            ?? throw new RequestRefusedException(ErrorCode.LetterGone);
        if (!HasRoom(context.Account, letter)) throw new RequestRefusedException(ErrorCode.NoRoom);
        var gifts = TakeContents(context, letter);
        var reply = new JsonObject();
        AddCurrencies(reply, gifts);
        foreach (var (kind, id, count) in gifts.Things())
        {
            string name = Name(context, kind, id);
            reply[$"{name}_id"] = id;
            reply[$"{name}_count"] = count;
        }
        reply["r_hero_id"] = gifts.hero_id;
        reply["r_skin_id"] = gifts.skin_id;
        return context.WithTotals(reply);
    }

    public static object MessageRecvAll(RequestContext context)
    {
        var sum = new MessageData();
        var lists = new SortedDictionary<string, List<int>>(StringComparer.Ordinal);
        var left = new JsonArray();
        foreach (var letter in Enumerable.Reverse(context.Accounts.Letters.Newest(context.Account.Id, MostTaken)))
        {
            if (!HasRoom(context.Account, letter))
            {
                left.Add(letter.seq);
                continue;
            }
            var gifts = TakeContents(context, letter);
            sum.gold += gifts.gold;
            sum.chip += gifts.chip;
            sum.ball += gifts.ball;
            sum.ball_super += gifts.ball_super;
            foreach (var (kind, id, count) in gifts.Things())
            {
                Add(Name(context, kind, id) + "_id", id);
                Add(Name(context, kind, id) + "_count", count);
            }
            if (gifts.hero_id > 0) Add("r_hero_id", gifts.hero_id);
            if (gifts.skin_id > 0) Add("r_skin_id", gifts.skin_id);
        }
        var reply = new JsonObject { ["left"] = left };
        AddCurrencies(reply, sum);
        foreach (var (name, numbers) in lists) reply[name] = string.Join(',', numbers);
        return context.WithTotals(reply);

        void Add(string name, int number)
        {
            if (!lists.TryGetValue(name, out var numbers)) lists[name] = numbers = [];
            numbers.Add(number);
        }
    }

    static MessageData AddTexts(RequestContext context, MessageData letter)
    {
        if (letter.kind != (int)RewardPlace.MessageAdmin) return letter;
        string Text(string key) => context.Content.Text(key, context.Account.Language);
        return letter with { sender = Text("LETTER_SENDER"), subject = Text($"LETTER_{letter.subject}_TITLE"),
            contents = string.Format(CultureInfo.InvariantCulture, Text($"LETTER_{letter.subject}_TEXT"),
                letter.contents.Split(',')) };
    }

    /// <summary>
    /// Seconds until a letter is deleted. A letter that expired while the player was away is kept until the end of the
    /// day.
    /// </summary>
    static long GetSecondsLeft(RequestContext context, MessageData letter) =>
        (long)(new[] { MessageTime.Read(letter.delete_date), context.Account.Today.End }.Max()
            - context.Now).TotalSeconds;

    static bool HasRoom(Account account, MessageData letter) =>
        letter.Things().All(thing => GetCounts(account, thing.Kind).HasRoom(thing.Id, thing.Count));

    static ItemCounts GetCounts(Account account, string kind) =>
        kind switch { "mod" => account.Mods, "item" => account.Items, _ => account.Sprays };

    /// <summary>
    /// Moves the contents of a letter to the account and deletes the letter. A hero or skin that the player owns
    /// already is replaced by super balls.
    /// </summary>
    /// <returns>The contents that were added to the account, after replacing duplicates.</returns>
    static MessageData TakeContents(RequestContext context, MessageData letter)
    {
        var (account, gifts) = (context.Account, letter with { });
        context.Accounts.Letters.Remove(account.Id, letter);
        if (gifts.hero_id > 0 && account.Heroes.Exists(hero => hero.id == gifts.hero_id))
        {
            gifts.hero_id = 0;
            gifts.ball_super += TodayHeroPrices.Hero;
        }
        if (gifts.skin_id > 0 && account.Skins.Contains(gifts.skin_id))
        {
            gifts.ball_super += TodayHeroPrices.Costume(context.Content.Skins[gifts.skin_id].Rank);
            gifts.skin_id = 0;
        }

        account.Earn(gifts.gold, gifts.chip, gifts.ball, gifts.ball_super);
        foreach (var (kind, id, count) in gifts.Things()) GetCounts(account, kind).Put(id, count);
        if (gifts.hero_id > 0) account.AddHero(gifts.hero_id, context.Content);
        if (gifts.skin_id > 0) account.Skins.Add(gifts.skin_id);
        return gifts;
    }

    static void AddCurrencies(JsonObject reply, MessageData sum)
    {
        reply["r_gold"] = sum.gold;
        reply["r_chip"] = sum.chip;
        reply["r_ball"] = sum.ball;
        reply["r_ball_super"] = sum.ball_super;
    }

    static string Name(RequestContext context, string kind, int id) =>
        kind == "spray"
            ? "r_spray"
            : $"r_{Ranks[kind == "mod" ? context.Content.ModRanks[id] : context.Content.Items[id].Rank]}_{kind}";
}
