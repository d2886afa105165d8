/*
 * Decides whether the result of the last league season is due, and fills a popup with it.
 * ShowOncePerSeason compares the start of the current season with the time of the last showing,
 * which RecordManager keeps, and goes on to SetData unless that showing is later than the start.
 * SetData then stores the present time, so that the next call in the same season stops at the
 * comparison. A player without a last season gets a short text instead of grade, place, points and
 * reward.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Shows the player's result of the previous league season, once after each season.</summary>
public sealed class LeagueBeforeRankPanel : Screen
{
    /// <summary>Minimum number of points for a reward at the end of a season.</summary>
    const int PointsForReward = 300;

    const float GlowSeconds = 4; // Seconds for which the player's grade glows.

    public required Label Title { get; set; }
    public required SceneObject NothingRankPanel { get; set; }
    public required SceneObject RankPanel { get; set; }
    public required Image LeagueGrade { get; set; }
    public required SceneObject GradeEffect { get; set; }
    public required Label Place { get; set; }
    public required Label Points { get; set; }
    public required Label RewardCount { get; set; }
    public required Label Desc { get; set; }

    /// <summary>Shows the result of the last season, unless the player has seen it.</summary>
    internal static void ShowOncePerSeason(LeagueMain league)
    {
        // Comparing DateTime values ignores their time zones, so the start is brought to UTC
        // before it meets a time made from a Unix timestamp.
        var begun = TimeUtil.ConverterServerTimeToDateTimeUTC(league.start_date).ToUniversalTime();
        var shown = TimeUtil.ConvertFromUnixTimestamp(
            RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK));
        if (shown > begun || UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.LEAGUE_BEFORE_RANK) is not { } panel)
            return;
        panel.Active = true;
        panel.Get<LeagueBeforeRankPanel>()!.SetData(league, begun);
    }

    public void Leave() => Object.Get<Popup>()!.Leave();

    /// <summary>
    /// Leave looks up this Popup, so it depends on the panel having been created.
    /// </summary>
    protected override void OnCreate() => Object.Add<Popup>().CloseAction = Leave;

    void SetData(LeagueMain league, DateTime begun)
    {
        var now = ServerTime.Now;
        var season = league.last_season;
        var isFirst = league.first_season;
        // Stored before the early return below, so that the showing also counts for players
        // without a last season.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK,
            (int)TimeUtil.GetUnixTimestamp());
        Title.Text =
            Lang.MSG(!isFirst && now - begun >= TimeSpan.FromDays(1) ? "LEAGUE_NEW_TITLE2" : "LEAGUE_NEW_TITLE1");
        (RankPanel.Active, NothingRankPanel.Active) = (season != null, season == null);
        SoundManager.instance.PlayUISound(SoundManager.UISound.league_rank_up);
        NothingRankPanel.Part<Label>("Words").Text = Lang.MSG(isFirst ? "LEAGUE_FIRST_SEASON" : "LEAGUE_NO_SEASON");
        if (season == null) return;
        LeagueGrade.Sprite =
            Resources.Load<Sprite>($"league/league_main_{UserRecord.LEAGUE_GRADE(season.last_wp).ToLowerInvariant()}");
        // Rank 2 gives TOP.2 without a colour, 57 goes on to LeagueView.Place, and 101 gets a
        // fixed text. A rank of 0 or less would also end in the last arm.
        Place.Text = season.last_rank switch
        {
            > 100 => Lang.MSG("LEAGUE_BEFORE_RANK_101"),
            >= 1 and <= 3 => $"TOP.{Digits.Text(season.last_rank)}", // The colours of these ranks can't be read on paper.
            _ => LeagueView.Place(season.last_rank),
        };
        Points.Text = Lang.Format("BATTLE_RESULT_POINT", season.last_wp);
        RewardCount.Object.Parent!.Active = season.last_reward > 0;
        RewardCount.Show(season.last_reward, Notation.Times);
        // 299 points give TIP2, 300 give TIP1.
        Desc.Text = Lang.MSG(season.last_wp < PointsForReward ? "LEAGUE_BEFORE_RANK_TIP2" : "LEAGUE_BEFORE_RANK_TIP1");
        GradeEffect.Active = true;
        After(GlowSeconds, () => GradeEffect.Active = false);
    }
}
