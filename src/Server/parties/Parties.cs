/*
 * Answers what players send on the party line: creating, joining and leaving a party, inviting,
 * getting ready, signalling, and the leader's decisions. Handlers look up the caller's party with
 * Campfire.Of, often through Mine or Led, which refuse whoever has none or does not lead. Create,
 * join and invited join meet in Enter, which takes the price, writes the account's March and adds
 * the member; Seat then builds the answer. Leaving, exile and coming back without a party end in
 * PaidMarch.Settle, which clears that March and pays what is due. A search lives on the caller's
 * line, between one ConquestJoin and the next.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How players find each other for a march, and what its leader may do.</summary>
[Hears(Circle.Party, first: nameof(ConquestLogin), Last = nameof(Gone))]
static class Parties
{
    /// <summary>
    /// The kind of phrase that is allowed here besides Campfire.ForParties.
    /// </summary>
    const int ForEverybody = 1;

    internal const int ComeHere = 1, Help = 2;

    /// <summary>Seconds until a search ends, and what is told of it.</summary>
    const int Soonest = 5, Latest = 20, Usually = 12, FirstGuest = 8;

    const string Letter = "march";

    /// <summary>Who asks no more looks no more.</summary>
    static readonly TimeSpan search = TimeSpan.FromSeconds(4);

    /// <summary>
    /// Someone who still sits in a party watches it again from this line. Someone with a March but
    /// no party, such as a member exiled while away, has it settled now and hears of it as if he
    /// had left.
    /// </summary>
    public static object ConquestLogin(Call call)
    {
        if (Campfire.Of(call, call.Account.Id) is { } party)
        {
            Campfire.Watch(call, call.Line!, party.Id);
            Campfire.Tell(call, party);
        }
        else if (call.Account.March != null) call.Lines.Tell(Circle.Party, nameof(ConquestExit), PaidMarch.Settle(call, call.Account), call.Account.Id);
        // Settling has set March to null, so in that case the answer is an empty object.
        return call.Account.March?.State ?? new { };
    }

    /// <summary>
    /// Asking again while already in a party only shows the seat: nothing is paid twice, and the
    /// sent rank and secrecy change nothing.
    /// </summary>
    public static object ConquestCreate(Call call)
    {
        int rank = call.Int("rank");
        bool secret = call.Flag("secret");
        return Campfire.Of(call, call.Account.Id) is { } mine
            ? Seat(call, mine)
            : Enter(call, new() { Rank = CheckClass(call, rank), IsSecret = secret, Leader = call.Account.Id, NextStep = call.Now.AddSeconds(FirstGuest) });
    }

    /// <summary>
    /// The game repeats this until a party is found. Until then it gets only the usual waiting time
    /// and pays nothing; afterwards an open party goes before an invented one.
    /// </summary>
    public static object ConquestJoin(Call call)
    {
        int rank = call.Int("rank");
        if (Campfire.Of(call, call.Account.Id) is { } mine) return Seat(call, mine);
        CheckClass(call, rank);
        return IsFound(call, rank) ? Enter(call, Open(call, rank) ?? Invented(call, rank)) : call.WithTotals(new { average_time = Usually });
    }

    public static object ConquestInviteJoin(Call call)
    {
        if (Campfire.Of(call, call.Account.Id) is { } mine) return Seat(call, mine);
        // The nickname may be that of any member, not just the leader. An unknown name, a host
        // without a party and a missing invitation give the same refusal.
        if (call.Find(call.Text("nickname")) is not { } host || Campfire.Of(call, host.Id) is not { } party || !party.Invited.Contains(call.Account.Id))
            throw new Refusal(ErrorCode.NobodyFound);
        CheckRoom(party);
        CheckClass(call, party.Rank);
        return Enter(call, party);
    }

    /// <summary>Who cannot come hears nothing of it: whoever calls is told why.</summary>
    public static object? ConquestInvite(Call call)
    {
        var party = Mine(call);
        var guest = call.Find(call.Text("nickname")) ?? throw new Refusal(ErrorCode.NobodyFound);
        CheckRoom(party);
        if (!call.Line!.MaySpeak(call.Now)) throw new Refusal(ErrorCode.TooFast);
        // A guest who already sits in this party needs no invitation, so nothing happens; one in
        // another party is refused.
        if (Campfire.Of(call, guest.Id) is { } other) return other.Id == party.Id ? null : throw new Refusal(ErrorCode.AtAnotherFire);
        // Ids above 0 belong to players, who must be listening to get the message; invented guests
        // pass without that.
        if (guest.Id > 0 && !call.Lines.Listeners(Circle.Party).Contains(guest.Id)) throw new Refusal(ErrorCode.OutOfEarshot);
        if (!party.Invited.Contains(guest.Id)) party.Invited.Add(guest.Id);
        // A new invitation lifts an earlier exile, so that Open may offer him this party again.
        party.SentHome.Remove(guest.Id);
        call.Lines.Tell(Circle.Party, nameof(ConquestInvite), new { rank = party.Rank, sender = call.Account.Nickname, receiver = guest.Nickname }, guest.Id);
        return null;
    }

    public static object? ConquestReady(Call call)
    {
        var party = Mine(call);
        bool ready = call.Flag("ready");
        if (party.Begun != null) return null; // They are on their way.
        party.Find(call.Account.Id)!.IsReady = ready;
        Everybody(call, party, nameof(ConquestReady), new { nickname = call.Account.Nickname, ready });
        Campfire.Of(call, call.Account.Id); // It counts from now on.
        return null;
    }

    /// <summary>Calls the others to a place on their maps.</summary>
    public static object? ConquestSignal(Call call)
    {
        var party = Mine(call);
        int place = call.Int("place"), signal = call.Int("signal");
        // Signals make sense only once the march has begun, for a place that the map has.
        if (party.Begun == null || !call.World.MarchPlaces.ContainsKey(place) || signal is not (ComeHere or Help)) throw new Refusal(ErrorCode.Unclear);
        if (!call.Line!.MaySpeak(call.Now)) throw new Refusal(ErrorCode.TooFast);
        Campfire.Signal(call, party, call.Account.Id, place, signal);
        return null;
    }

    public static object? ConquestSecret(Call call)
    {
        var party = Led(call);
        // Open offers a secret party only to those in the same company as its leader. Invitations
        // still work.
        party.IsSecret = call.Flag("secret");
        Everybody(call, party, nameof(ConquestSecret), new { secret = party.IsSecret });
        return null;
    }

    public static object? ConquestMandate(Call call)
    {
        var party = Led(call);
        party.Leader = Other(call, party).Id;
        Everybody(call, party, nameof(ConquestMandate), new { nickname = Companies.Person(call, party.Leader)!.Nickname });
        return null;
    }

    public static object? ConquestExile(Call call)
    {
        var party = Led(call);
        var other = Other(call, party);
        party.Leave(other);
        // Without his old invitation he cannot return through ConquestInviteJoin, and SentHome
        // keeps Open from offering him this party.
        party.Invited.Remove(other.Id);
        party.SentHome.Add(other.Id);
        // Without an End, Settle returns the price. Someone who paid 300 and has sent no log gets
        // 300 back; with one log and an End still ahead he gets 0.
        if (other.Id > 0 && call.Accounts.Get(other.Id).March is { Logs.Count: 0 } march) march.End = null; // Who has not fought has not marched.
        if (call.Lines.Listeners(Circle.Party).Contains(other.Id)) // Else he hears it when he comes back.
        {
            // Settle clears the March and can only be done once, so it waits until he is there to
            // hear the result.
            var end = PaidMarch.Settle(call, call.Accounts.Get(other.Id));
            end["exile"] = true;
            call.Lines.Tell(Circle.Party, nameof(ConquestExile), end, other.Id);
        }
        Campfire.Tell(call, party);
        return null;
    }

    public static object ConquestExit(Call call)
    {
        if (Campfire.Of(call, call.Account.Id) is { } party)
        {
            party.Leave(party.Find(call.Account.Id)!);
            // A party in which only invented guests remain is removed, as nobody is left to be
            // told.
            if (party.Members.Exists(one => one.Id > 0)) Campfire.Tell(call, party);
            else call.Accounts.Parties.Remove(party);
        }
        return PaidMarch.Settle(call, call.Account);
    }

    public static object? ConquestMacroChat(Call call)
    {
        int phrase = call.Int("msg");
        // The party itself is not needed: this refuses whoever is in none.
        Mine(call);
        if (call.World.Phrases.GetValueOrDefault(phrase) is not (ForEverybody or Campfire.ForParties)) throw new Refusal(ErrorCode.Unclear);
        if (!call.Line!.MaySpeak(call.Now)) throw new Refusal(ErrorCode.TooFast);
        Campfire.Say(call, call.Account.Id, phrase);
        return null;
    }

    /// <summary>
    /// A lost line does not end membership: the others are told, but the seat and the March stay
    /// until he leaves, is exiled or is settled.
    /// </summary>
    static void Gone(Call call)
    {
        if (Campfire.Of(call, call.Account.Id) is { } party) Campfire.Tell(call, party);
    }

    /// <summary>Who was away when his march ended finds a letter when he comes back: with his share, and what it is for.</summary>
    [AddsTo("Login")]
    static object Share(Call call)
    {
        if (call.Account.March is { } march && Campfire.Of(call, call.Account.Id) == null)
        {
            // Settle takes the March off the account, but the local variable still holds it, so
            // its End and Wins can be read below.
            int r_gold = (int)PaidMarch.Settle(call, call.Account)["r_gold"]!;
            // A march that never began gives its price back without a letter. Otherwise the letter
            // holds the sum of the wins and the gold: wins of 2 and 3 with 400 gold give "5,400".
            if (march.End != null)
                call.Account.Write(new(Origin.Place.MessageAdmin, Letter, string.Create(CultureInfo.InvariantCulture, $"{march.Wins.Sum()},{r_gold}")),
                    call.Now);
        }
        return new { gold = call.Account.Gold, record_info = call.Account.Records };
    }

    internal static Party Mine(Call call) => Campfire.Of(call, call.Account.Id) ?? throw new Refusal(ErrorCode.NotThere);

    /// <summary>
    /// Mine refuses first if there is no party at all; only then is the leader compared.
    /// </summary>
    static Party Led(Call call) => Mine(call) is var party && party.Leader == call.Account.Id ? party : throw new Refusal(ErrorCode.NotYourOffice);

    /// <summary>Whom the leader means, but not himself.</summary>
    static Party.Marcher Other(Call call, Party party) =>
        call.Find(call.Text("nickname")) is { } other && other.Id != call.Account.Id && party.Find(other.Id) is { } one
            ? one
            : throw new Refusal(ErrorCode.NobodyFound);

    /// <summary>
    /// The sender is among the members, so he gets the message too.
    /// </summary>
    static void Everybody(Call call, Party party, string message, object payload) =>
        call.Lines.Tell(Circle.Party, message, payload, party.Members.Select(one => one.Id));

    /// <summary>The class is open, and all five are up to it.</summary>
    static int CheckClass(Call call, int rank)
    {
        var me = call.Account;
        // This has to come before the lookup in Least, which a rank outside the range would break.
        if (rank < 0 || rank > MarchClasses.Highest) throw new Refusal(ErrorCode.Unclear);
        int least = MarchClasses.Least[rank];
        // A rank up to TotalConquestRank is open. Each id in the lineup must match a hero of the
        // account whose r and t both reach the least; an id without such a hero refuses the class.
        if (rank > me.Records.TotalConquestRank
            || !Array.TrueForAll(me.Five(LineupKind.Conquest), id => me.Heroes.Exists(hero => hero.id == id && hero.r >= least && hero.t >= least)))
            throw new Refusal(ErrorCode.Missing);
        return rank;
    }

    /// <summary>
    /// A search is a moment drawn once, 5 to 19 seconds ahead, and kept while the game goes on
    /// asking. If the first request draws 9 seconds, those after 3 and 6 seconds fail and one after
    /// 9 succeeds.
    /// </summary>
    static bool IsFound(Call call, int rank)
    {
        var (wanted, found, asked) = call.Line!.Search;
        // Another class, a pause of more than four seconds or a clock that was set back starts a
        // new search. So does a line that has not searched yet, as its last request lies at the
        // earliest date.
        if (wanted != rank || call.Now - asked > search || asked > call.Now)
            found = call.Now.AddSeconds(new Random(call.Now.GetHashCode()).Next(Soonest, Latest));
        call.Line.Search = (rank, found, call.Now);
        return found <= call.Now;
    }

    static void CheckRoom(Party party)
    {
        if (!party.HasRoom) throw new Refusal(party.Begun == null ? ErrorCode.MarchIsFull : ErrorCode.MarchHasLeft);
    }

    /// <summary>One's own company goes before other players, and those before invented ones.</summary>
    static Party? Open(Call call, int rank)
    {
        var listeners = call.Lines.Listeners(Circle.Party).ToHashSet();
        var company = Companies.Of(call, call.Account.Id);
        // Of the parties that fit and have a listening member, the one with the most listening
        // comrades wins; with no match this is null, and ConquestJoin invents one.
        return call.Accounts.Parties.All.Where(one =>
            one.HasRoom
                && one.Rank == rank
                && (!one.IsSecret || IsComrade(one.Leader))
                && !one.SentHome.Contains(call.Account.Id)
                && one.Members.Exists(member => listeners.Contains(member.Id)))
            .MaxBy(one => one.Members.Count(member => listeners.Contains(member.Id) && IsComrade(member.Id)));

        bool IsComrade(long id) => company?.Find(id) != null;
    }

    static Party Invented(Call call, int rank)
    {
        var party = new Party { Rank = rank, NextStep = call.Now.AddSeconds(Soonest) };
        // Each guest is added before the next is drawn, so NextGuest sees who is already there.
        // Adding i gives each draw its own seed.
        for (int i = 0; i < 2; i++) party.Members.Add(new(Campfire.NextGuest(call, party, new Random(call.Now.GetHashCode() + i))));
        party.Leader = party.Members[0].Id;
        return party;
    }

    /// <summary>Only who gets a stool pays.</summary>
    static JsonObject Enter(Call call, Party party)
    {
        var me = call.Account;
        // The difference in gold is what was really paid, which may be less than the price. It
        // becomes the sum that Settle can return.
        int before = me.Gold;
        // Payment comes first: if it throws, neither the March nor the party has been touched.
        me.PayBattle(BattlePrices.Conquest(party.Rank), call.Now);
        me.March = new(party.Rank, before - me.Gold);
        // An id of 0 marks a party that is not in the store yet, whether created or invented.
        // Watch below needs the id.
        if (party.Id == 0) call.Accounts.Parties.Add(party);
        party.Members.Add(new(me.Id));
        call.Line!.Search = default;
        Campfire.Tell(call, party, except: me.Id);
        Campfire.Watch(call, call.Line, party.Id);
        return Seat(call, party, before - me.Gold);
    }

    /// <summary>
    /// c_gold is what this request has cost, so it stays 0 for someone who already had his seat.
    /// </summary>
    static JsonObject Seat(Call call, Party party, int c_gold = 0) => call.WithTotals(new { info = Campfire.Info(call, party), c_gold });
}
