using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Updates a party as time passes: bots join, chat and get ready, and the conquest begins and ends.</summary>
static class PartyAutomation
{
    /// <summary>Number of the kind of predefined chat phrases that can only be used in parties.</summary>
    public const int ForParties = 3;

    /// <summary>
    /// Number of greetings among the party phrases; they come first. The others are for use during the conquest.
    /// </summary>
    const int Greetings = 3;

    /// <summary>Average seconds between two fights of a bot, so that a bot earns the full reward.</summary>
    const int FightEvery = ConquestRanks.Length / ConquestRanks.WinsForFullReward;

    /// <summary>Longest time between two actions of a party's bots, in seconds.</summary>
    public const int LongestPause = FightEvery * 3 / 2;

    /// <summary>
    /// placeKeptFor: time for which a disconnected member keeps the place before the conquest has begun.
    /// placeKeptAfterEnd: time after the end of the conquest until a disconnected member loses the place.
    /// </summary>
    static readonly TimeSpan placeKeptFor = TimeSpan.FromSeconds(30), placeKeptAfterEnd = TimeSpan.FromMinutes(2);

    static readonly TimeSpan checkInterval = TimeSpan.FromSeconds(1); // Time between two checks before the conquest.

    /// <summary>
    /// Longest time between two checks during a conquest. The time of the bots' next action may change meanwhile,
    /// because the clock was corrected.
    /// </summary>
    static readonly TimeSpan longestCheckInterval = TimeSpan.FromMinutes(1);

    /// <summary>Shortest time that a bot needs for a fight, with the way to the next place.</summary>
    static readonly TimeSpan shortestFight = TimeSpan.FromSeconds(45);

    /// <summary>
    /// Returns the party of an account after updating it; null if the account is in none. The members are told of
    /// changes.
    /// </summary>
    public static ConquestParty? FindParty(RequestContext context, long account)
    {
        if (Find(context, account) is not { } party) return null;
        if (AdvanceToNow(context, party)) PartyChannel.SendState(context, party);
        return Find(context, account);
    }

    /// <summary>
    /// Updates a party for as long as a member is connected, until the conquest ends: every second before it begins,
    /// then whenever a bot acts. Does nothing if the party is already being updated.
    /// </summary>
    public static void KeepUpdated(RequestContext context, ConquestParty party)
    {
        if (party.Timer == null) ScheduleUpdate(context, party);
    }

    static void ScheduleUpdate(RequestContext context, ConquestParty party)
    {
        var wait = party.Begun == null ? checkInterval : party.NextStep - context.Now;
        if (wait < checkInterval) wait = checkInterval;
        if (wait > longestCheckInterval) wait = longestCheckInterval;
        party.Timer = context.Schedule(wait, later => Update(later, party.Id));
    }

    static void Update(RequestContext context, long id)
    {
        if (context.Accounts.Parties.Find(party => party.Id == id) is not { } party) return;
        party.Timer = null;
        if (party.End <= context.Now || !party.Members.Exists(IsConnected)) return;
        if (party.Begun != null)
        {
            if (!party.Members.Exists(member => member.Id < 0)) return;
            SimulateBotAction(context, party);
        }
        else
        {
            bool isPartyChanged = AdvanceToNow(context, party);
            bool areGuestsChanged = PartyInvitations.UpdateGuests(context, party);
            if (isPartyChanged || areGuestsChanged) PartyChannel.SendState(context, party);
        }
        ScheduleUpdate(context, party);

        bool IsConnected(ConquestParty.PartyMember member) => PartyChannel.IsConnected(context, member);
    }

    /// <summary>
    /// Picks the next bot for a party: an invited one, else any free one that is strong enough, else the strongest.
    /// Returns its account ID, or 0 if none is free.
    /// </summary>
    public static long PickBot(RequestContext context, ConquestParty party)
    {
        if (party.Invited.Find(id => id < 0 && !IsTaken(id)) is not 0 and var invited) return invited;
        var bots = context.Content.Bots.All.Where(bot => !IsTaken(-bot.id));
        if (party.IsSecret)
            bots = Clans.FindByMember(context, party.Leader) is { } clan
                ? bots.Where(bot => clan.Find(-bot.id) != null)
                : [];
        // A developer can play as a bot, who then doesn't join as well.
        var free = bots.Where(bot => context.Accounts.FindSummary(bot.nickname) == null);
        Bots.Bot[] all = [.. free.OrderByDescending(Strength)];
        int able = all.Count(bot => Strength(bot) >= ConquestRanks.RequiredLevels[party.Rank]);
        return all.Length == 0 ? 0 : -all[able == 0 ? 0 : context.Dice.Next(able)].id;

        bool IsTaken(long id) =>
            context.Accounts.Parties.HasAny(id) || party.Find(id) != null || party.SentHome.Contains(id);

        static int Strength(Bots.Bot bot) => Math.Min(bot.rank, bot.tech);
    }

    /// <summary>Returns the party of an account as it was last updated; null if the account is in none.</summary>
    public static ConquestParty? Find(RequestContext context, long account) =>
        context.Accounts.Parties.FindAll(account).FirstOrDefault();

    /// <summary>Makes up for the time since the party was last updated.</summary>
    /// <returns>Whether anything has changed that the members don't know yet.</returns>
    public static bool AdvanceToNow(RequestContext context, ConquestParty party)
    {
        party.CorrectFutureTimes(context.Now);
        bool isChanged = RemoveMissing(context, party);
        PartyInvitations.End(context, party, IsOver);
        bool isWaiting = party.Begun == null && context.Now < party.FriendsUntil
            && PartyInvitations.HasFriends(context, party);
        isChanged |= isWaiting != party.IsWaitingForFriends;
        party.IsWaitingForFriends = isWaiting;
        if (party.Begun == null) isChanged |= PrepareBots(context, party);
        if (!party.Members.Exists(member => member.Id > 0))
        {
            Remove(context, party);
            return false;
        }
        party.Ready = party.IsReady ? party.Ready ?? context.Now : null;
        bool isCountdownOver = party.Ready?.AddSeconds(ConquestRanks.Countdown) <= context.Now;
        if (party.Begun != null || !isCountdownOver) return isChanged;
        Begin(context, party);
        return false; // The members know it.

        bool IsOver(ConquestParty.OpenInvitation invitation)
        {
            // An invitation that lasts longer than possible was sent while the clock was ahead.
            var latestEnd = context.Now + ConquestRanks.InvitationTime;
            return invitation.End <= context.Now || invitation.End > latestEnd
                || Find(context, invitation.Guest) != null;
        }
    }

    static void Begin(RequestContext context, ConquestParty party)
    {
        party.Begun = context.Now;
        party.Members.ForEach(member => member.LastFight = context.Now);
        PartyInvitations.End(context, party, static _ => true);
        foreach (var member in party.Members)
            if (member.Id > 0 && context.Accounts.Get(member.Id).Conquest is { } conquest)
                (conquest.End, conquest.Stamp) = (party.End, context.Time.GetTimestamp());
        PartyChannel.SendState(context, party); // The games wait for this, whatever has updated the party.
    }

    public static void Remove(RequestContext context, ConquestParty party)
    {
        PartyInvitations.End(context, party, static _ => true);
        context.Accounts.Parties.Remove(party);
    }

    /// <summary>
    /// Removes members who were disconnected for too long. During a conquest, nobody is removed.
    /// </summary>
    static bool RemoveMissing(RequestContext context, ConquestParty party)
    {
        bool isChanged = false;
        foreach (var member in party.Members.ToArray())
        {
            if (member.Id < 0) continue;
            member.Gone = PartyChannel.IsConnected(context, member) ? null : member.Gone ?? context.Now;
            var keptUntil = party.Begun == null ? member.Gone + placeKeptFor : party.End + placeKeptAfterEnd;
            if (context.Accounts.Exists(member.Id) && (member.Gone == null || keptUntil > context.Now)) continue;
            party.Leave(member);
            isChanged = true;
        }
        return isChanged;
    }

    /// <summary>
    /// Simulates what a bot does before the conquest: it joins, or gets ready in a full party. While friends may still
    /// come, no bot is ready.
    /// </summary>
    /// <returns>Whether anything has changed.</returns>
    static bool PrepareBots(RequestContext context, ConquestParty party)
    {
        if (party.IsWaitingForFriends || party.OpenInvitations.Count > 0)
        {
            var ready = party.Members.FindAll(member => member.Id < 0 && member.IsReady);
            ready.ForEach(member => member.IsReady = false);
            if (ready.Count > 0) return true;
        }
        else if (!party.HasRoom)
        {
            var next = party.Members.Find(member => member.Id < 0 && !member.IsReady && member.Id != party.Leader);
            next?.IsReady = true;
            return next != null;
        }
        return AddBot(context, party);
    }

    /// <summary>Lets a bot join and greet, if it is time for the next one.</summary>
    /// <returns>Whether a bot has joined.</returns>
    static bool AddBot(RequestContext context, ConquestParty party)
    {
        bool isPlaceForFriend = party.IsWaitingForFriends && party.IsLastPlace;
        if (!party.HasFreePlace || isPlaceForFriend || context.Now < party.NextStep) return false;
        long bot = PickBot(context, party);
        if (bot == 0) return false;
        party.Members.Add(new(bot));
        // Bots fill the party within half a minute. Players who are searching for one now can join before them.
        party.NextStep = context.Now.AddSeconds(context.Dice.Next(5, 7));
        var phrases = context.Content.Phrases.Where(pair => pair.Value == ForParties).Select(pair => pair.Key);
        int[] greetings = [.. phrases.Order().Take(Greetings)];
        context.Schedule(checkInterval * 1.5,
            later => PartyChannel.Say(later, bot, greetings[later.Dice.Next(greetings.Length)]));
        return true;
    }

    /// <summary>
    /// Simulates one action of a bot during the conquest: it fights, or calls the other members to a place.
    /// </summary>
    static void SimulateBotAction(RequestContext context, ConquestParty party)
    {
        var bots = party.Members.FindAll(member => member.Id < 0);
        if (context.Now < party.NextStep || bots.Count == 0) return;
        var dice = context.Dice;
        party.NextStep = context.Now.AddSeconds(dice.Next(FightEvery / 2, LongestPause) / bots.Count);
        bool isCall = dice.Next(4) == 0;
        if (!isCall) bots.RemoveAll(bot => bot.LastFight + shortestFight > context.Now);
        if (bots.Count == 0) return; // All are still fighting.
        var member = bots[dice.Next(bots.Count)];
        int place = PlaceOf(context.Content, member);
        if (isCall)
        {
            int signal = dice.Next(ConquestPartyMessages.ComeHere, ConquestPartyMessages.Help + 1);
            PartyChannel.Signal(context, party, member.Id, place, signal);
            return;
        }
        member.LastFight = context.Now;
        bool isWon = dice.Next(4) > 0;
        if (isWon) member.Won++;
        PartyChannel.Report(context, party, member.Id, place, isWon);
    }

    /// <summary>
    /// The place where a bot fights next. Each bot starts at a different place and moves on when the place is
    /// completed.
    /// </summary>
    static int PlaceOf(GameContent content, ConquestParty.PartyMember bot)
    {
        int places = content.ConquestRows.Count;
        int place = 1 + (int)(-bot.Id % places);
        int wins = bot.Won;
        while (wins >= content.ConquestRows[place].Wins)
        {
            wins -= content.ConquestRows[place].Wins;
            place = place % places + 1;
        }
        return place;
    }
}
