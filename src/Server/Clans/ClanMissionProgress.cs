namespace Fablemarch.Server;

/// <summary>
/// Mission of a clan: a number of battles of one kind. When it is completed, every member gets a reward, and the next
/// mission starts at midnight.
/// </summary>
sealed class ClanMissionProgress
{
    const int FirstLong = 5; // Missions with this number or a higher one are long, and pay more.

    /// <summary>Share of the bots' battles by kind: stages, League, Defence, Summon.</summary>
    static readonly double[] shares = [0.6, 0.2, 0.08, 0.08];

    public int Number { get; set; } = 1;

    /// <summary>Battles that count for the mission. Simulated battles of bots add fractions.</summary>
    public double Done { get; set; }

    /// <summary>Time up to which the battles of bots were simulated.</summary>
    public DateTime Until { get; set; }

    /// <summary>Account IDs of the players who have received the reward.</summary>
    public List<long> Paid { get; set; } = [];

    public int GetPayment(GameContent content) =>
        Number < FirstLong ? content.Economy.company.errand : content.Economy.company.long_errand;

    public bool IsDone(GameContent content) => Done >= Goal(content).Count;

    public static void Count(RequestContext context, FinishedBattle battle)
    {
        if (battle.End != End.Left && Clans.FindByMember(context, context.Account.Id) is { Mission: var mission } clan
            && (int)battle.Kind == mission.Goal(context.Content).Kind)
        {
            mission.Add(context, clan, 1, context.Now);
        }
    }

    public void AdvanceToNow(RequestContext context, Clan clan)
    {
        if (Until < clan.Founded) Until = clan.Founded;
        while (Until < context.Now)
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < context.Now ? midnight : context.Now;
            double battles = clan.Members.Sum(member => member.CountBattles(context.Content, Until, next));
            Add(context, clan, battles * shares[Goal(context.Content).Kind], next);
            Until = next;
            if (next == midnight && IsDone(context.Content)) BeginNext(context, clan);
        }
    }

    /// <summary>
    /// Kind of battle (0 to 3, see <see cref="shares"/>) and number of battles that complete the mission.
    /// </summary>
    (int Kind, int Count) Goal(GameContent content)
    {
        var row = content.Goals.clan_missions[Number - 1];
        int[] counts = [row.total_world, row.total_league, row.total_defence, row.total_summon];
        int kind = Array.FindIndex(counts, count => count > 0);
        return (kind, counts[kind]);
    }

    void Add(RequestContext context, Clan clan, double battles, DateTime time)
    {
        if (IsDone(context.Content)) return;
        Done += battles;
        if (IsDone(context.Content)) clan.AddNews(context, time, ClanNewsKind.MissionDone, $"{Number}");
    }

    void BeginNext(RequestContext context, Clan clan)
    {
        foreach (var member in clan.Members)
            if (member.Id > 0 && !Paid.Contains(member.Id) && Until > clan.RewardedUntil)
                context.Accounts.Get(member.Id)
                    .AddLetter(new(RewardPlace.ClanMission, $"{Number}"), context.Now).ball_super =
                    GetPayment(context.Content);
        Number = Number % context.Content.Goals.clan_missions.Length + 1;
        Done = 0;
        Paid.Clear();
        clan.AddNews(context, Until, ClanNewsKind.NewMission, $"{Number}");
    }
}
