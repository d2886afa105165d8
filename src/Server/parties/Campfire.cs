using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What happens in a party by itself: invented players come along, say something and get ready, and the march begins.</summary>
static class Campfire
{
    /// <summary>Phrases of that kind.</summary>
    public const int ForParties = 3;

    /// <summary>The first of them; others are for the way.</summary>
    const int Greetings = 3;

    /// <summary>As often as twenty minutes hold. In seconds.</summary>
    const int FightEvery = MarchClasses.Length / MarchClasses.WholeShare;

    /// <summary>Whoever is cut off keeps his stool for so long.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    static readonly TimeSpan look = TimeSpan.FromSeconds(1);

    /// <summary>With whom somebody marches.</summary>
    public static Party? Of(Call call, long account)
    {
        if (Find(call, account) is not { } party) return null;
        Reach(call, party);
        return Find(call, account);
    }

    /// <summary>Lets a party live for as long as that line is open and its owner sits there, or is on his way.</summary>
    public static void Watch(Call call, Line line, long party) => call.After(look, later =>
    {
        if (line.Socket.IsClosed || Find(later, line.Account) is not { } here || here.Id != party || here.End <= later.Now) return;
        if (here.Begun != null) March(later, here);
        else if (Reach(later, here)) Tell(later, here);
        Watch(later, line, party);
    });

    /// <summary>Everybody there sees the room as it is now.</summary>
    public static void Tell(Call call, Party party, long except = 0) =>
        call.Lines.Tell(Circle.Party, "ConquestExile", new { info = Info(call, party) }, party.Members.Select(one => one.Id).Where(id => id != except));

    public static object Info(Call call, Party party)
    {
        var listeners = call.Lines.Listeners(Circle.Party).ToHashSet();
        var all = party.Members.Select(one => (One: one, Account: Companies.Person(call, one.Id)!, Company: Companies.Of(call, one.Id))).ToArray();
        return new
        {
            rank = party.Rank,
            secret = party.IsSecret,
            master = Companies.Person(call, party.Leader)!.Nickname,
            nickname = all.Select(one => one.Account.Nickname),
            clanname = all.Select(one => one.Company?.Name ?? ""),
            line_up = all.Select(one => one.Account.Five(LineupKind.Conquest)),
            line_up_skin = all.Select(one => one.Account.Worn(LineupKind.Conquest)),
            contribute = all.Select(one => one.Account.Records.TotalConquest),
            ready = all.Select(one => one.One.IsReady),
            connect = all.Select(one => one.One.Id < 0 || listeners.Contains(one.One.Id)),
            left = party.End is { } end ? (int?)Math.Max(0, (end - call.Now).TotalSeconds) : null,
        };
    }

    /// <summary>One of the invented players who are free and up to it, else the strongest of them.</summary>
    public static long NextGuest(Call call, Party party, Random dice)
    {
        var taken = call.Accounts.Parties.All.SelectMany(other => other.Members).Concat(party.Members).Select(one => one.Id).Concat(party.SentHome).ToHashSet();
        if (party.Invited.Find(id => id < 0 && !taken.Contains(id)) is not 0 and var invited) return invited;
        var free = call.World.People.All.Where(one => !taken.Contains(-one.id));
        if (party.IsSecret) free = Companies.Of(call, party.Leader) is { } company ? free.Where(one => company.Find(-one.id) != null) : [];
        People.Person[] all = [.. free.OrderByDescending(Strength)];
        int able = all.Count(one => Strength(one) >= MarchClasses.Least[party.Rank]);
        return all.Length == 0 ? 0 : -all[able == 0 ? 0 : dice.Next(able)].id;

        static int Strength(People.Person one) => Math.Min(one.rank, one.tech);
    }

    static Party? Find(Call call, long account) => call.Accounts.Parties.All.FirstOrDefault(one => one.Find(account) != null);

    /// <returns>Whether anything is different now.</returns>
    static bool Reach(Call call, Party party)
    {
        party.TurnBack(call.Now);
        bool isChanged = Miss(call, party) | (party.Begun == null && Gather(call, party));
        if (!party.Members.Exists(one => one.Id > 0))
        {
            call.Accounts.Parties.Remove(party);
            return false;
        }
        party.Ready = party.IsReady ? party.Ready ?? call.Now : null;
        if (party.Begun != null || !(party.Ready?.AddSeconds(MarchClasses.Countdown) <= call.Now)) return isChanged;
        party.Begun = call.Now;
        foreach (var one in party.Members)
            if (one.Id > 0 && call.Accounts.Get(one.Id).March is { } march) march.End = party.End;
        return true;
    }

    /// <summary>Nobody holds up the others for long. On a march nobody has to be there, but it ends for whoever is not.</summary>
    static bool Miss(Call call, Party party)
    {
        var listeners = call.Lines.Listeners(Circle.Party).ToHashSet();
        bool isChanged = false;
        foreach (var one in party.Members.ToArray())
        {
            if (one.Id < 0) continue;
            one.Gone = listeners.Contains(one.Id) ? null : one.Gone ?? call.Now;
            if (call.Accounts.Find(one.Id) != null && (one.Gone == null || (party.Begun == null ? one.Gone + patience : party.End) > call.Now)) continue;
            party.Leave(one);
            isChanged = true;
        }
        return isChanged;
    }

    static bool Gather(Call call, Party party)
    {
        var dice = new Random(call.Now.GetHashCode());
        if (!party.HasRoom)
        {
            if (party.Members.Find(one => one.Id < 0 && !one.IsReady && one.Id != party.Leader) is not { } late) return false;
            return late.IsReady = true;
        }
        if (call.Now < party.NextStep || NextGuest(call, party, dice) is not (< 0 and var guest)) return false;
        party.Members.Add(new(guest));
        // The last stool is taken within half a minute, but not before everybody who looks now had his chance.
        party.NextStep = call.Now.AddSeconds(dice.Next(5, 7));
        int[] phrases = [.. call.World.Phrases.Where(one => one.Value == ForParties).Select(one => one.Key).Order().Take(Greetings)];
        call.After(look * 1.5, later => Say(later, guest, phrases[dice.Next(phrases.Length)]));
        return true;
    }

    /// <summary>The invented players fight, too, and now and then one of them calls the others.</summary>
    static void March(Call call, Party party)
    {
        if (call.Now < party.NextStep || party.Members.FindAll(one => one.Id < 0) is not { Count: > 0 } all) return;
        var dice = new Random(call.Now.GetHashCode());
        party.NextStep = call.Now.AddSeconds(dice.Next(FightEvery / 2, FightEvery * 3 / 2) / all.Count);
        var one = all[dice.Next(all.Count)];
        int place = PlaceOf(call.World, one);
        if (dice.Next(4) == 0) Signal(call, party, one.Id, place, dice.Next(Parties.ComeHere, Parties.Help + 1));
        else
        {
            bool isWon = dice.Next(4) > 0;
            if (isWon) one.Won++;
            Report(call, party, one.Id, place, isWon);
        }
    }

    /// <summary>Each begins somewhere else, and goes on once a place is beaten.</summary>
    static int PlaceOf(World world, Party.Marcher one)
    {
        int place = (int)(-one.Id % world.MarchPlaces.Count), left = one.Won;
        while ((left -= world.MarchPlaces[place + 1].Wins) >= 0) place = (place + 1) % world.MarchPlaces.Count;
        return place + 1;
    }

    /// <summary>The others hear how somebody's fight went.</summary>
    public static void Report(Call call, Party party, long who, int place, bool isWon) =>
        call.Lines.Tell(Circle.Party, "ConquestRecord", new { nickname = Companies.Person(call, who)!.Nickname, place, won = isWon },
            party.Members.Select(one => one.Id).Where(id => id != who));

    /// <summary>It hangs over the place on everybody's map.</summary>
    public static void Signal(Call call, Party party, long who, int place, int signal) =>
        call.Lines.Tell(Circle.Party, "ConquestSignal", new { nickname = Companies.Person(call, who)!.Nickname, place, signal },
            party.Members.Select(one => one.Id));

    /// <summary>To all who sit there with him.</summary>
    public static void Say(Call call, long who, int phrase)
    {
        if (Find(call, who) is { } party)
            call.Lines.Tell(Circle.Party, "ConquestMacroChat", new { nickname = Companies.Person(call, who)!.Nickname, msg = $"{phrase}" },
                party.Members.Select(one => one.Id));
    }
}
