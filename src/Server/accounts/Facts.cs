/*
 * Answers what conditions ask about a player from his account and, where an id must be turned into
 * a rank, a hero or a stage, from the world's tables. It changes nothing and keeps no results, so
 * each question is worked out anew. Plain numbers are passed on from the account or its two
 * counter objects. One instance serves all three interfaces and can stand for several parameters
 * at once.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>What the rules ask of an account: <c>lesson.Needs.AreMet(call.Facts, call.Facts)</c></summary>
sealed class Facts(Account account, World world) : IBelongings, IDeeds, IToday
{
    /// <summary>
    /// Both counter objects are fetched once, at construction. Their numbers stay live, but if the
    /// account got another object later, this instance would go on reading the former one.
    /// </summary>
    readonly RecordInfo records = account.Records;
    readonly SchoolInfo counts = account.School;

    public int Gold => account.Gold;
    public int Chip => account.Chip;
    public int BallSuper => account.BallSuper;
    public int Exp => account.Exp;

    public int TotalWorld => records.t_w;
    public int TotalWorldChallenge => records.t_w_c;
    public int TotalLeague => records.t_l;
    public int TotalLeagueKill => records.t_l_k;
    public int TotalLeagueOne => counts.l_o;
    public int TotalLeagueRank => records.t_l_r;
    public int TotalDefence => records.t_d;
    public int TotalDefenceRound => records.t_d_r;
    public int TotalSummon => records.t_s;
    public int TotalConquest => records.t_q;
    public int TotalConquestRank => records.t_q_r;
    public int TotalConquestMission => records.t_q_m;
    public int TotalConquestHidden => records.t_q_h;

    public int TotalAttendance => counts.t_a;
    public int OverclockFail => counts.o_f;
    public int SupplyBreak => counts.s_b;
    public int BallOpen => counts.b_o;
    public int BallSuperOpen => counts.s_b_o;
    public int LeagueBoxOpen => counts.l_b_o;
    public int NormalItemSplitCount => counts.n_i_t_c;
    public int RareItemSplitCount => counts.r_i_t_c;
    public int NormalModSplitCount => counts.n_m_t_c;
    public int RareModSplitCount => counts.r_m_t_c;
    public int LegendaryModSplitCount => counts.l_m_t_c;
    public int NormalSpraySplitCount => counts.n_s_t_c;
    public int RareSpraySplitCount => counts.r_s_t_c;
    public int ItemCombineCount => counts.i_m;
    public int ModCombineCount => counts.m_m;
    public int HeroCombineCount => counts.h_m;
    public int ModResearchCount => counts.m_r;
    public int ItemResearchCount => counts.i_r;
    public int TotalExplorationCount => counts.e;
    public int HistoryExplorationCount => counts.e_h;
    public int MythologyExplorationCount => counts.e_m;
    public int LiteratureExplorationCount => counts.e_f;

    public int DailyWorld => records.d_w;
    public int DailyWorldWin => records.d_w_w;
    public int DailyLeague => records.d_l;
    public int DailyLeagueWin => records.d_l_w;
    public int DailyDefence => records.d_d;
    public int DailySummon => records.d_s;
    public int DailySummonWin => records.d_s_w;

    public bool HasHero(int id) => account.Heroes.Exists(hero => hero.id == id);

    /// <summary>
    /// Asks for the hero to whom the skin belongs, not for the skin itself.
    /// </summary>
    public bool HasWearer(int skin) => HasHero(world.Skins[skin].Hero);

    /// <summary>
    /// A tale without an entry in the account's stages is untold; the world's stage is looked up
    /// only after one is found.
    /// </summary>
    public bool HasTold(int tale) => account.Stages.Find(stage => stage.id == tale) is { } stage && world.Stages[tale].IsTold(stage.stage_now);

    /// <summary>
    /// Levels count from 1: level 2 reads index 1 of s_f. Where that list is too short the value is
    /// 0, and the tale doesn't count.
    /// </summary>
    public bool HasToldAgain(int level) => account.Stages.Count(stage => stage.s_f.ElementAtOrDefault(level - 1) == 1) >= IBelongings.TalesForLevel;

    public int CountMod(int id) => account.Mods.GetValueOrDefault(id);

    public int CountItem(int id) => account.Items.GetValueOrDefault(id);

    public int CountSpray(int id) => account.Sprays.GetValueOrDefault(id);

    /// <summary>
    /// Counts different ids, not pieces: three of one mod and one of another, both of this rank,
    /// make 2.
    /// </summary>
    public int GetModRankCount(int rank) => account.Mods.Keys.Count(id => world.ModRanks[id] == rank);

    public int GetSprayRankCount(int rank) => account.Sprays.Keys.Count(id => world.SprayRanks[id] == rank);

    public int GetSkinRankCount(int rank) => account.Skins.Count(id => world.Skins[id].Rank == rank);

    /// <summary>
    /// The grade matters only from Legendary upwards, where 0 stands for any. Below that, grade 3
    /// counts the same items as grade 0.
    /// </summary>
    public int GetItemRankGradeCount(int rank, int grade) =>
        account.Items.Keys.Count(id => world.Items[id] is var item && item.Rank == rank && (rank < Legendary || grade == 0 || item.Grade == grade));

    public int GetSummonRank(int id) => records.RankOf(id);

    /// <summary>
    /// Also true when no lesson has this sort, since All holds for an empty sequence.
    /// </summary>
    public bool IsAllClickSchoolSortClear(int sort) =>
        world.Lessons.Where(lesson => lesson.Value.Sort == sort).All(lesson => account.Lessons.Contains(lesson.Key));
}
