using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// A guide's mark on the map: golden yarn until his tale is told and the present taken, then the guide himself with what he asks
/// for this week. The marks stand in the order of their slots.
/// </summary>
public sealed class EventStage : Screen
{
    /// <summary>The tale beside which each guide stands.</summary>
    public static readonly IReadOnlyList<int> ClearStage = [1, 3, 5, 9, 10, 15];

    /// <summary>A guide who asks for something was touched: his number, from 0.</summary>
    public static event Action<int> OnClickEventStage = delegate { };

    /// <summary>A present was taken, and its guide asks for something now.</summary>
    public static event Action OnChangeMission = delegate { };

    public required SceneObject SuperBall { get; set; }

    public required SceneObject SuperballEffect { get; set; }

    public required SceneObject MissionBoxEffect { get; set; }

    public required Portrait Person { get; set; }

    /// <summary>His bubble, with how far his errand is.</summary>
    public required SceneObject Icon { get; set; }

    public required SceneObject IconPlaying { get; set; }

    public required SceneObject IconBox { get; set; }

    public required SceneObject IconFinish { get; set; }

    int Index => Object.SiblingIndex;

    /// <summary>Marks call for attention only while the road is free.</summary>
    bool isEffectOn => Object.GetAbove<WorldView>() is not { } map || map.IsEffectOn;

    int Stage => ClearStage[Index];

    bool IsTaken => UserData.Instance.IsRewardStageSuperball(Stage);

    WorldMission? Mission => UserRecord.Instance.GetWorldMission(Index);

    public void OnClick()
    {
        if (IsTaken && Mission is { i: > 0 }) OnClickEventStage(Index);
        else if (IsTaken) TellOfNothing();
        else if (UserData.Instance.IsCompletedStage(Stage)) StageReward.Request(Stage, WhileAlive<StageReward>(Reveal));
        else PopupMessage.MSG_WARNING(null, Lang.FORMAT("STAGE_NOT_CLEAR", StageDataScript.GET(Stage)?.Name), true, null);
    }

    protected override void OnShow() => UpdateData();

    protected override void OnFrame() => UpdateData();

    /// <summary>Whoever has no errand this week says so; the sixth keeps silent.</summary>
    void TellOfNothing()
    {
        if (Index < ClearStage.Count - 1) TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_WORLD_WEEK_MISSION_NONE1 + Index, []);
    }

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
        bool isTold = UserData.Instance.IsCompletedStage(Stage);
        SuperBall.Active = !isTaken;
        SuperBall.Get<Image>()!.Grey = !isTold; // As the presents at the flags.
        SuperballEffect.Active = !isTaken && isEffectOn && isTold;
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
