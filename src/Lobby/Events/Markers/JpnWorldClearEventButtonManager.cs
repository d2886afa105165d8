using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Present button beside a stage on the world map, while the event for completed stages is running. Grey until the
/// stage is complete, and hidden once the present is taken.
/// </summary>
public sealed class JpnWorldClearEventButtonManager : Screen
{
    const float GlowSeconds = 1; // Seconds until the button disappears after the present was taken.

    public required SceneObject Badge { get; set; }
    public required Image Icon { get; set; }
    public required Label Amount { get; set; }

    /// <summary>Mark on a present that can be taken.</summary>
    public required SceneObject New { get; set; }

    public required SceneObject RewardEffect { get; set; }

    /// <summary>Whether the player can take the present.</summary>
    public bool HasPresent => Badge.Active && New.Active && !isGlowing;

    bool isGlowing;

    /// <summary>
    /// ID of the stage to which the present belongs. It follows from the position among the sibling objects.
    /// </summary>
    int Stage => Object.Parent!.SiblingIndex + 1;

    public void OnClickReward()
    {
        if (isGlowing) return;
        if (!UserData.Instance.IsCompletedStage(Stage))
        {
            PopupMessage.MSG(null, "", Lang.Format("STAGE_NOT_CLEAR", StageDataScript.GET(Stage)?.Name), true, null);
            return;
        }
        EventWorldClearPresent.Request(Stage, WhileAlive((EventWorldClearPresent reply) =>
        {
            if (!reply.IsSucceed()) return;
            isGlowing = RewardEffect.Active = true;
            Badge.Get<TweenPlayer>()!.Play("taken");
            After(GlowSeconds, Hide);
        }));
    }

    void Hide()
    {
        isGlowing = false;
        Refresh(); // Not only in the next frame, because until then a second tap would request the present again.
    }

    protected override void OnShow() => Refresh();

    protected override void OnFrame() => Refresh();

    void Refresh()
    {
        var events = EventRecord.Instance;
        int stage = Stage;
        Badge.Active = stage >= 1
            && stage <= WorldClearPresent.All.Count
            && events.CheckEventTime(EVENT_KIND.JPN_WORLD_CLEAR)
            && (isGlowing || !events.event_world_clear.Contains(stage));
        bool isComplete = UserData.Instance.IsCompletedStage(stage);
        if (!Badge.Active || Icon.Sprite != null && Icon.Grey != isComplete) return;
        var (what, count) = WorldClearPresent.All[stage - 1];
        EventRewardDisplay.Show(Badge, new EventReward(EVENT_KIND.JPN_WORLD_CLEAR, 0, what, 0, 0, count),
            isGrey: !isComplete);
        New.Active = isComplete;
    }
}
