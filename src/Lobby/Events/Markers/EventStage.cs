using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Marker of a guide character on the world map. It first shows a present for completing the guide's stage, and later
/// the guide with his weekly mission.
/// </summary>
public sealed class EventStage : Screen
{
    /// <summary>IDs of the stages beside which the guides stand.</summary>
    public static readonly IReadOnlyList<int> ClearStage = [1, 3, 5, 9, 10, 15];

    /// <summary>Raised when the player taps a guide who has a mission, with the guide's position from 0.</summary>
    public static event Action<int> OnClickEventStage = delegate { };

    /// <summary>Raised when the player has taken a guide's present, so that his mission is available.</summary>
    public static event Action OnChangeMission = delegate { };

    public required SceneObject SuperBall { get; set; }

    public required SceneObject SuperballEffect { get; set; }

    public required SceneObject MissionBoxEffect { get; set; }

    public required Portrait Person { get; set; }

    /// <summary>Speech bubble that shows the state of the guide's mission.</summary>
    public required SceneObject Icon { get; set; }

    public required SceneObject IconPlaying { get; set; }

    public required SceneObject IconBox { get; set; }

    public required SceneObject IconFinish { get; set; }

    int Index => Object.SiblingIndex;

    /// <summary>Whether the marker is animated. False while the details page of a stage covers the map.</summary>
    bool isEffectOn => Object.GetAbove<WorldView>() is not { } map || map.IsEffectOn;

    int Stage => ClearStage[Index];

    bool IsTaken => UserData.Instance.IsRewardStageSuperball(Stage);

    WorldMission? Mission => UserRecord.Instance.GetWorldMission(Index);

    /// <summary>
    /// Whether the player can take something here: the present for the stage, or the reward for the guide's mission.
    /// </summary>
    public bool HasPresent => IsTaken ? WorldMissionInfo.IsDue(Mission) : UserData.Instance.IsCompletedStage(Stage);

    public void OnClick()
    {
        if (IsTaken && Mission is { i: > 0 }) OnClickEventStage(Index);
        else if (IsTaken) TellOfNothing();
        else if (UserData.Instance.IsCompletedStage(Stage)) StageReward.Request(Stage, WhileAlive<StageReward>(Reveal));
        else
            PopupMessage.MSG_WARNING(null, Lang.Format("STAGE_NOT_CLEAR", StageDataScript.GET(Stage)?.Name), true,
                null);
    }

    protected override void OnShow() => UpdateData();

    protected override void OnFrame() => UpdateData();

    /// <summary>
    /// Starts a dialogue in which this guide says that he has no mission. Does nothing for the last of the guides, who
    /// has no such dialogue.
    /// </summary>
    void TellOfNothing()
    {
        if (Index < ClearStage.Count - 1)
            TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_WORLD_WEEK_MISSION_NONE1 + Index,
                []);
    }

    /// <summary>Returns the type of a reward by its name in the message.</summary>
    static ResourceType? TypeOf(string kind) => kind switch
    {
        "r_hero_id" => ResourceType.hero,
        "r_gold" => ResourceType.gold,
        "r_chip" => ResourceType.chip,
        "r_spray_id" => ResourceType.spray,
        "r_mod_id" => ResourceType.mod,
        "r_item_id" => ResourceType.item,
        _ => null,
    };

    void UpdateData()
    {
        (bool isTaken, var mission) = (IsTaken, Mission);
        var script = WorldMissionScript.GET(mission?.i ?? 0);
        bool isDone = script != null && mission!.c >= script.count, isPaid = mission?.r == true;
        bool isComplete = UserData.Instance.IsCompletedStage(Stage);
        SuperBall.Active = !isTaken;
        SuperBall.Get<Image>()!.Grey = !isComplete; // Grey until the player can take it.
        SuperballEffect.Active = !isTaken && isEffectOn && isComplete;
        Person.Figure = GuideFigures.Of(script?.npc ?? (WorldMissionScript.Npc)(Index + 1));
        Person.Object.Active = isTaken;
        Icon.Active = isTaken && script != null;
        IconPlaying.Active = !isDone && !isPaid;
        IconBox.Active = isDone && !isPaid;
        IconFinish.Active = isPaid;
        MissionBoxEffect.Active = Icon.Active && IconBox.Active && isEffectOn;
    }

    void Reveal(StageReward reply)
    {
        if (!reply.IsSucceed()) return;
        var cards = (from one in reply.kind.Zip(reply.value)
            let type = TypeOf(one.First)
            where type != null
            select PopupRewardItem.GET_REWARD(type.Value, one.Second, 1)).ToList();
        Mathfx.Shuffle(cards);
        OPEN(null, OpenKind.world_event_ball, OpenType.NormalOpen, "", cards, OnChangeMission, null);
    }

    internal static void ResetStatics()
    {
        OnClickEventStage = delegate { };
        OnChangeMission = delegate { };
    }
}
