using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that collects the reward of a completed lesson of the ClickSchool, a list of goals with rewards.
/// </summary>
public sealed class ClickSchoolReward : BackgroundRequest
{
    public int click_school_id { get; set; }

    /// <summary>Time at which the player's super pass ends, in Unix seconds. Some lessons extend the pass.</summary>
    public double sec_sp { get; set; }

    protected override string[] Needed => ["click_school_id"];

    public static void Request(int click_school_id, Action<ClickSchoolReward>? callback) =>
        Ask(new { click_school_id }, callback);

    /// <summary>Whether the reward of a lesson was requested, and the reply hasn't come yet.</summary>
    public static bool IsRequested(int click_school_id) => HttpTransport.Instance.IsUnanswered(
        nameof(click_school_id), click_school_id.ToString(CultureInfo.InvariantCulture));

    public override void Succeed()
    {
        var lesson = ClickSchoolScript.CLICK_SCHOOL_ID[click_school_id];
        var bundle = new AddResourceData().AddGold(lesson.rewardGold).AddChip(lesson.rewardChip)
            .AddBall(lesson.rewardBall)
            .AddBallSuper(lesson.rewardBallSuper);
        UserData.Instance.IncResouce(RewardPlace.ClickSchool, bundle,
            click_school_id.ToString(CultureInfo.InvariantCulture), true);
        UserRecord.Instance.AddRewardSchoolID(click_school_id);
        if (HasMembers("sec_sp")) UserData.Instance.UpdateSuperPassTime(sec_sp);
    }
}
