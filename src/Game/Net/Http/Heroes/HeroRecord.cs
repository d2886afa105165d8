namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for the battles and victories of all players with each hero. The letters in the members' names are the
/// modes: w world, l league, d defence, s summon, q conquest, p competition.
/// </summary>
public sealed class HeroRecord : BackgroundRequest
{
    public int[] id { get; set; } = [];

    public long[] w { get; set; } = [];

    public long[] w_w { get; set; } = [];

    public long[] l { get; set; } = [];

    public long[] l_w { get; set; } = [];

    public long[] d { get; set; } = [];

    public long[] d_w { get; set; } = [];

    public long[] s { get; set; } = [];

    public long[] s_w { get; set; } = [];

    public long[] q { get; set; } = [];

    public long[] q_w { get; set; } = [];

    public long[] p { get; set; } = [];

    public long[] p_w { get; set; } = [];

    /// <param name="known">
    /// Called when the figures are known. If the last ones are recent enough, it is called at once. It isn't called
    /// after a failure.
    /// </param>
    public static void Request([Owned] Action? known) => Ask<HeroRecord>(new { }, reply =>
    {
        if (reply.IsSucceed() || reply.E == ErrorCode.TooSoon) known?.Invoke();
    }, interval: 600);

    public override void Succeed() => setRecord();

    void setRecord()
    {
        Mode[] modes =
        [
            new(w, w_w, (hero, count, wins) => hero.SetWorldFromServer(count, wins), hero => hero.WorldWinFromServer,
                (hero, rank) => hero.SetWorldRankFromServer(rank)),
            new(l, l_w, (hero, count, wins) => hero.SetLeagueFromServer(count, wins), hero => hero.LeagueWinFromServer,
                (hero, rank) => hero.SetLeagueRankFromServer(rank)),
            new(d, d_w, (hero, count, wins) => hero.SetDefenceFromServer(count, wins),
                hero => hero.DefenceWinFromServer, (hero, rank) => hero.SetDefenceRankFromServer(rank)),
            new(s, s_w, (hero, count, wins) => hero.SetSummonFromServer(count, wins), hero => hero.SummonWinFromServer,
                (hero, rank) => hero.SetSummonRankFromServer(rank)),
            new(q, q_w, (hero, count, wins) => hero.SetConquestFromServer(count, wins),
                hero => hero.ConquestWinFromServer, (hero, rank) => hero.SetConquestRankFromServer(rank)),
            new(p, p_w, (hero, count, wins) => hero.SetCompetitionFromServer(count, wins),
                hero => hero.CompetitionWinFromServer, (hero, rank) => hero.SetCompetitionRankFromServer(rank)),
        ];
        int heroes = HeroData.COUNT();
        if (id.Length != heroes || modes.Any(mode => mode.Counts.Length != heroes || mode.Wins.Length != heroes))
            return;
        for (int i = 0; i < heroes; i++)
        {
            if (HeroData.GET(id[i]) is not { } hero) return;
            foreach (var mode in modes) mode.Set(hero, mode.Counts[i], mode.Wins[i]);
        }
        foreach (var mode in modes)
            foreach (var (place, hero) in HeroData.HEROES_LIST.OrderByDescending(mode.Won).Index())
                mode.Rank(hero, place + 1);
    }

    sealed record Mode(long[] Counts, long[] Wins, Action<HeroData, long, long> Set, Func<HeroData, long> Won,
        Action<HeroData, int> Rank);
}
