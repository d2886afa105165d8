using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>Arrow that shows new players which of the main battle modes to play next.</summary>
public sealed class NextStepArrow : Component
{
    /// <summary>Experience from which the arrow is no longer shown.</summary>
    const int ExperienceWithoutArrow = 100;

    const int BeginnerStages = 5; // Until the player has completed this stage, the arrow points to the world map.
    const int BeginnerLeaguePoints = 300; // With more points, no arrow points to the league any more.

    public required SceneObject GoImageWorld { get; set; }
    public required SceneObject GoImageWarIsLand { get; set; }
    public required SceneObject GoImageLeague { get; set; }

    public void Show()
    {
        var next = FindButton();
        foreach (var arrow in (ReadOnlySpan<SceneObject>)[GoImageWorld, GoImageWarIsLand, GoImageLeague])
            arrow.Active = arrow == next;
    }

    SceneObject? FindButton()
    {
        var (master, record) = (GameMaster.Instance, UserRecord.Instance);
        if (!TutorialManager.IsComplete(SORT.FIRST_LOGIN) || UserData.Instance.Exp >= ExperienceWithoutArrow)
            return null;
        if (!UserData.Instance.IsCompletedStage(BeginnerStages)) return GoImageWorld;
        if (TutorialManager.IsComplete(SORT.FIRST_JOE3)
            && (record.GetRemainDefenceChallengeCount() > 0 || record.GetRemainSummonChallengeCount() > 0))
        {
            return GoImageWarIsLand;
        }
        return record.LeagueWP <= BeginnerLeaguePoints ? GoImageLeague : null;
    }
}
