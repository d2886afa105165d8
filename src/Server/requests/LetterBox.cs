/*
 * Lists an account's letters and moves their gifts into the account. MessageRecv empties one
 * letter and MessageRecvAll as many as fit; both ask HasRoom first and then call Empty, which
 * removes the letter, books the gifts and returns what was really given. The replies are built
 * from that returned copy and not from the letter, since a hero or skin already owned is exchanged
 * on the way. Gift names in the replies come from Name, which puts the rank into the key.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Letters are read and emptied here. One whose gifts have no room stays until they do.</summary>
[Answers("Game")]
static class LetterBox
{
    const int Page = 20;

    /// <summary>
    /// Indexed by the rank number of a mod or item and built into the reply's keys, so a new order
    /// here would rename them.
    /// </summary>
    static readonly string[] Ranks = ["normal", "rare", "legendary", "super"];

    /// <summary>The newest first, from the one after the last that is shown.</summary>
    public static object MessageList(Call call)
    {
        int last = call.Int("num");
        // Needs Mail in rising order of seq. With letters 1 to 50, num 0 shows 50 down to 31, and
        // num 31 then shows 30 down to 11.
        var page = call.Account.Mail.Where(letter => last == 0 || letter.seq < last).Reverse().Take(Page)
            .Select(letter => Told(call, letter) with { remain_time = Left(call, letter) }).ToArray();
        return page.Length > 0 ? new { message_list = page } : new { };
    }

    public static object MessageRecv(Call call)
    {
        int seq = call.Int("seq");
        var letter = call.Account.Mail.Find(one => one.seq == seq) ?? throw new Refusal(ErrorCode.LetterGone);
        // Has to come before Empty, which takes the letter out of the mail at once.
        if (!HasRoom(call.Account, letter)) throw new Refusal(ErrorCode.NoRoom);
        var gifts = Empty(call, letter);
        var reply = new JsonObject();
        Tell(reply, gifts);
        foreach (var (kind, id, count) in gifts.Things()) (reply[Name(call, kind, id) + "_id"], reply[Name(call, kind, id) + "_count"]) = (id, count);
        (reply["r_hero_id"], reply["r_skin_id"]) = (gifts.hero_id, gifts.skin_id);
        return call.WithTotals(reply);
    }

    public static object MessageRecvAll(Call call)
    {
        var sum = new MessageData();
        var lists = new SortedDictionary<string, List<int>>(StringComparer.Ordinal);
        // Runs over a copy, because Empty removes letters from Mail during the loop.
        foreach (var letter in call.Account.Mail.ToArray())
        {
            // Asked afresh for each letter, as those before it may have filled a shelf. One that
            // doesn't fit is passed over, and later ones still get their turn.
            if (!HasRoom(call.Account, letter)) continue;
            var gifts = Empty(call, letter);
            sum.gold += gifts.gold;
            sum.chip += gifts.chip;
            sum.ball += gifts.ball;
            sum.ball_super += gifts.ball_super;
            foreach (var (kind, id, count) in gifts.Things())
            {
                // Id and count are added in the same step, so the lists stay in line: items 7 and
                // 9 of one rank, 1 and 3 of them, become "7,9" and "1,3".
                Add(Name(call, kind, id) + "_id", id);
                Add(Name(call, kind, id) + "_count", count);
            }
            if (gifts.hero_id > 0) Add("r_hero_id", gifts.hero_id);
            if (gifts.skin_id > 0) Add("r_skin_id", gifts.skin_id);
        }
        var reply = new JsonObject { ["left"] = new JsonArray([.. call.Account.Mail.Select(letter => JsonValue.Create(letter.seq))]) };
        Tell(reply, sum);
        foreach (var (name, numbers) in lists) reply[name] = string.Join(',', numbers);
        return call.WithTotals(reply);

        void Add(string name, int number)
        {
            if (!lists.TryGetValue(name, out var numbers)) lists[name] = numbers = [];
            numbers.Add(number);
        }
    }

    static MessageData Told(Call call, MessageData letter)
    {
        // Only letters of this kind hold keys instead of text: the subject picks the title and
        // body, and the contents are split at commas to fill the body, so "5,20" puts 5 in {0} and
        // 20 in {1}.
        if (letter.kind != (int)Origin.Place.MessageAdmin) return letter;
        string Text(string key) => call.World.Text(key, call.Account.Language);
        return letter with { sender = Text("LETTER_SENDER"), subject = Text($"LETTER_{letter.subject}_TITLE"),
            contents = string.Format(CultureInfo.InvariantCulture, Text($"LETTER_{letter.subject}_TEXT"), letter.contents.Split(',')) };
    }

    /// <summary>What has run out while one was away stays for that day.</summary>
    static long Left(Call call, MessageData letter) =>
        (long)(new[] { Day.Read(letter.delete_date), call.Account.Today.End }.Max() - call.Now).TotalSeconds;

    /// <summary>
    /// A letter without things has room at once, as All is true for an empty list.
    /// </summary>
    static bool HasRoom(Account account, MessageData letter) => letter.Things().All(thing => Shelf(account, thing.Kind).HasRoom(thing.Id, thing.Count));

    static Stock Shelf(Account account, string kind) => kind switch { "mod" => account.Mods, "item" => account.Items, _ => account.Sprays };

    /// <summary>Whoever came by another way meanwhile is paid out in golden yarn.</summary>
    /// <returns>What it has really brought.</returns>
    static MessageData Empty(Call call, MessageData letter)
    {
        // A copy, so that the exchange below leaves the letter as it was. It has to be done before
        // the sums are booked, or the yarn paid instead would be missing from them.
        var (account, gifts) = (call.Account, letter with { });
        account.Mail.Remove(letter);
        if (gifts.hero_id > 0 && account.Heroes.Exists(hero => hero.id == gifts.hero_id))
            (gifts.hero_id, gifts.ball_super) = (0, gifts.ball_super + GuestPrices.Hero);
        // The right side is worked out in full before anything is assigned, so the price is still
        // looked up by the old skin_id.
        if (gifts.skin_id > 0 && account.Skins.Contains(gifts.skin_id))
            (gifts.ball_super, gifts.skin_id) = (gifts.ball_super + GuestPrices.Costume(call.World.Skins[gifts.skin_id].Rank), 0);

        account.Gold += gifts.gold;
        account.Chip += gifts.chip;
        account.Ball += gifts.ball;
        account.BallSuper += gifts.ball_super;
        foreach (var (kind, id, count) in gifts.Things()) Shelf(account, kind).Put(id, count);
        if (gifts.hero_id > 0) account.Join(gifts.hero_id, call.World);
        if (gifts.skin_id > 0) account.Skins.Add(gifts.skin_id);
        return gifts;
    }

    static void Tell(JsonObject reply, MessageData sum) =>
        (reply["r_gold"], reply["r_chip"], reply["r_ball"], reply["r_ball_super"]) = (sum.gold, sum.chip, sum.ball, sum.ball_super);

    /// <summary>
    /// Sprays have no rank in their key; a mod of rank 1 becomes r_rare_mod.
    /// </summary>
    static string Name(Call call, string kind, int id) =>
        kind == "spray" ? "r_spray" : $"r_{Ranks[kind == "mod" ? call.World.ModRanks[id] : call.World.Items[id].Rank]}_{kind}";
}
