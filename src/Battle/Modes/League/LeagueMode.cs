/*
 * Describes a ranked battle and requests it from the server. Unlike in a friendly battle, the
 * opponent comes with the reply: Request stores its seed, sync rate and grade in the shared
 * SelectedBattle, from which Scene later chooses the arena. Request also counts the try in
 * UserRecord, on which Price depends.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Mode for a ranked battle against the lineup of another player.</summary>
public sealed class LeagueMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.LEAGUE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.LEAGUE;

    /// <summary>
    /// Depends on the grade that Request stores, so read it for a new opponent only after the
    /// reply. Grades up to 2 share one scene, and those above 4 use the same as 5.
    /// </summary>
    public override string Scene =>
        GameMaster.Instance.SelectedBattle.Opponent.Grade switch
        {
            <= 2 => "League",
            3 => "League_B",
            4 => "League_A",
            _ => "League_S",
        };

    public override bool NeedsFullLineup => true;

    public override string Question => "LEAGUE_START_QUESTION_DESC";

    public override int MaxSeriesLength => SeriesBySync();

    public override string WhatLeavingCosts => "CONQUEST_LEAVES_MATCH";

    public override string Music => "BGM_League";

    public override bool IsDuel => true;

    public override bool IsRanked => true;

    public override bool HasRanking => true;

    protected override string ResultTitle => Lang.MSG("LEAGUE");

    public override int Price(int count, float discount) =>
        BattlePrices.League(UserRecord.Instance.LeagueTry, count, discount);

    public override void SaveChoices() =>
        SettingManager.Instance.SetLastRetryCount(Lineup, GameMaster.Instance.GetRetryCount(Lineup));

    public override void Request(int run, Action<BattlePreview?> answered) => LeagueStart.Request(run, reply =>
    {
        if (!reply.IsSucceed())
        {
            answered(null);
            return;
        }
        var (next, record) = (GameMaster.Instance.SelectedBattle, UserRecord.Instance);
        // Counts this try locally and passes the other values on unchanged. A failed request
        // returns earlier and costs no try.
        record.UpdateLeague(record.LeagueRank, record.LeagueWP, record.LeagueTry + 1, record.LeagueBox);
        next.Seed = reply.seed;
        // Replaces the whole opponent, so nothing of the previous one remains. The grade is
        // derived from the enemy's points in the reply.
        next.Opponent = new(Sync: UserData.Instance.GetSyncRate(reply.enemy_exp),
            Grade: UserRecord.LEAGUE_GRADE_TO_INT(reply.enemy_wp));
        answered(BattlePreview.OfDuel(this, reply.user_banner, reply.enemy_banner, reply.enemy_hero_info));
    });

    public override Collider Wall(StageResourceManager field) => field.leagueWall;

    /// <summary>
    /// Returns the factors for a unit's strength. Resting heroes have half their health; opponents in the tutorial's
    /// first battle are easier to defeat.
    /// </summary>
    public override Handicap HandicapOf(HeroData unit, bool isBlue)
    {
        // Outside the tutorial, only health can change: a resting hero with 1000 health starts
        // with 500.
        if (!ITutorial.Current.IsPlaying)
            return Handicap.None with { Hp = LineupManager.Instance.IsLeagueRest(unit.ID) ? 0.5f : 1 };
        // In the tutorial, rest is ignored. Opponents have 2.5 times the health but a fifth of the
        // defence, and deal a twentieth of their damage: 200 becomes 10.
        return isBlue ? Handicap.None : new(2.5f, 1, 0.2f, 0.05f);
    }

    internal override ResultHeader CreateHeader(ResultUIData result) =>
        base.CreateHeader(result) with { Start = Lang.MSG("FindOpponent") };

    public override LineupRankingPage Page(ResultUIData result) =>
        new(2, UserRecord.Instance.GetLeagueRankToInt(result.league_grade ?? ""), 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.LeagueLoader();

    public override void Leave() => GameMaster.Instance.ToLeagueSelection();
}
