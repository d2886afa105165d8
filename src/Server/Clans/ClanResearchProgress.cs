using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Research of a clan: what is completed, what is active, and what members have donated.</summary>
sealed class ClanResearchProgress
{
    /// <summary>Number of battles after which a bot donates an item of the lowest worth.</summary>
    const int BattlesForPiece = 10;

    /// <summary>Worth of a donated item, by its rank.</summary>
    static readonly int[] worths = [1, 3, 10, 30];

    /// <summary>
    /// IDs of all research that was ever started, which requires that all its items were donated. Includes research
    /// that has expired.
    /// </summary>
    public List<int> Done { get; set; } = [];

    /// <summary>Research with a limited duration that is still active.</summary>
    public List<TimedResearch> Working { get; set; } = [];

    /// <summary>Donated items by research ID: three counts of mods by rank, then two counts of items.</summary>
    public Dictionary<int, int[]> Baskets { get; set; } = [];

    /// <summary>ID of the research to which a player has donated most recently. Bots donate to the same one.</summary>
    public int Wanted { get; set; }

    /// <summary>Time up to which the donations of bots were simulated.</summary>
    public DateTime Until { get; set; }

    /// <summary>Returns the finished researches whose effect never ends.</summary>
    public IEnumerable<int> GetPermanent(GameContent content) =>
        Done.Where(id => content.ClanResearches[id].Grade == 0);

    /// <summary>
    /// Active research in the format that the game reads, sorted by the time at which it ends, earliest first.
    /// </summary>
    public ClanActiveBuff[] Active => [.. Working.OrderBy(research => research.Ends)
        .Select(research =>
            new ClanActiveBuff { id = research.Id,
                e_t = $"{new DateTimeOffset(research.Ends, TimeSpan.Zero).ToUnixTimeSeconds()}" })];

    public ClanResearchEffects Effects(GameContent content, DateTime now) =>
        new([.. GetPermanent(content).Select(id => content.ClanResearches[id].Effect(DateTime.MaxValue)),
            .. Working.Select(research => content.ClanResearches[research.Id].Effect(research.Ends))],
            now);

    public int[] GetDonations(int research) =>
        Baskets.GetValueOrDefault(research) ?? new int[ClanResearch.ModPlaces + ClanResearch.ItemPlaces];

    /// <summary>
    /// Whether members can donate to a research. Permanent research accepts no donations once it is completed.
    /// </summary>
    public bool Collects(ClanResearch research) =>
        research.IsOpen(Done) && !(research.Grade == 0 && Done.Contains(research.Id));

    /// <summary>
    /// Adds donated items of one kind to a research, but no more than are missing. <c>place</c> is the index of this
    /// kind among the items that the research needs. Returns the number that was accepted.
    /// </summary>
    /// <returns>How many were accepted.</returns>
    public int Give(RequestContext context, Clan clan, Member giver, ClanResearch research, int place, int pieces,
        DateTime time)
    {
        int[] basket = Baskets[research.Id] = GetDonations(research.Id);
        int taken = Math.Min(pieces, research.CountMissing(place, basket));
        basket[place] += taken;
        giver.Gifts += taken * GetWorth(context.Content, research, place);
        if (taken > 0 && research.IsPaid(basket))
            clan.AddNews(context, time, ClanNewsKind.ResearchReady, $"{research.Id}");
        return taken;
    }

    /// <summary>Starts a research.</summary>
    /// <exception cref="RequestRefusedException">The research isn't open, something is missing, or other research has
    /// started too recently.</exception>
    public void Begin(RequestContext context, Clan clan, ClanResearch research, DateTime time)
    {
        if (!Collects(research))
            throw new RequestRefusedException(Done.Contains(research.Id) ? ErrorCode.Taken : ErrorCode.Locked);
        if (!research.IsPaid(GetDonations(research.Id))) throw new RequestRefusedException(ErrorCode.Missing);
        var desk = CheckSlots(context.Content, research, time);
        if (!desk.IsAllowed) throw new RequestRefusedException(ErrorCode.TooFast);
        Working.RemoveAll(one => one.Id == desk.About?.Id);
        Baskets.Remove(research.Id);
        if (research.Grade > 0) Working.Add(new(research.Id, time, time + research.Lasts));
        if (!Done.Contains(research.Id)) Done.Add(research.Id);
        clan.AddNews(context, time, ClanNewsKind.ResearchStarted, $"{research.Id}");
    }

    /// <summary>
    /// Simulates the research up to now: bots donate and start completed research, and temporary research expires.
    /// </summary>
    public void AdvanceToNow(RequestContext context, Clan clan)
    {
        while (Until < context.Now && context.Content.ClanResearches.TryGetValue(Wanted, out var research)
            && Collects(research))
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < context.Now ? midnight : context.Now;
            foreach (var member in clan.Members)
                if (member.Id < 0)
                    AddBattles(context, clan, member, research, member.CountBattles(context.Content, Until, next),
                        next);
            Until = next;
            End(context, clan, next);
            if (IsLed(clan) && research.IsPaid(GetDonations(research.Id))
                && CheckSlots(context.Content, research, next).Result == ClanResearchSlots.StartResult.Free)
            {
                Begin(context, clan, research, next);
            }
        }
        End(context, clan, context.Now);
    }

    /// <summary>Whether the captain or a mate is a bot. Only then research is started without a player.</summary>
    static bool IsLed(Clan clan) => clan.Members.Exists(member => member.Id < 0 && member.Grade >= Grade.Mate);

    void AddBattles(RequestContext context, Clan clan, Member member, ClanResearch research, double battles,
        DateTime time)
    {
        member.Battles += battles;
        for (int place = 0; place < research.Needs.Length; place++)
        {
            int price = BattlesForPiece * GetWorth(context.Content, research, place);
            while (research.CountMissing(place, GetDonations(research.Id)) > 0 && member.Battles >= price)
            {
                member.Battles -= price;
                Give(context, clan, member, research, place, 1, time);
            }
        }
        if (research.IsPaid(GetDonations(research.Id))) member.Battles = 0;
    }

    void End(RequestContext context, Clan clan, DateTime now)
    {
        foreach (var over in Working.Where(research => research.Ends <= now).ToArray())
        {
            Working.Remove(over);
            clan.AddNews(context, over.Ends, ClanNewsKind.ResearchOver, $"{over.Id}");
        }
    }

    ClanResearchSlots.StartCheck CheckSlots(GameContent content, ClanResearch research, DateTime now) =>
        ClanResearchSlots.CheckStart(
            [.. Working.Select(one =>
                new ClanResearchSlots.RunningResearch(one.Id, content.ClanResearches[one.Id].Grade, one.Begun))],
                research.Id, research.Grade, now);

    static int GetWorth(GameContent content, ClanResearch research, int place) => research.Needs[place].Id is 0
        ? 0
        : worths[place < ClanResearch.ModPlaces
            ? content.ModRanks[research.Needs[place].Id]
            : content.Items[research.Needs[place].Id].Rank];

    public sealed record TimedResearch(int Id, DateTime Begun, DateTime Ends);
}
