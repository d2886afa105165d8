using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Page with a guide's weekly mission, its progress and its reward.</summary>
public sealed class WorldMissionInfo : Screen
{
    const float GlowTime = 0.8f; // Seconds for which an effect is shown after the reward was taken.

    /// <summary>Highest number of steps that are shown one by one. For more, a bar is shown.</summary>
    const int MostSteps = 20;

    int index;

    /// <summary>Picture of the stage beside which the guide stands on the map.</summary>
    public required Image StageImage { get; set; }

    public required Portrait Npc { get; set; }
    public required Label Speaker { get; set; }
    public required Label Words { get; set; }
    public required Label MissionTitle { get; set; }

    /// <summary>Time until the guides have new missions.</summary>
    public required Label TimeLeft { get; set; }

    /// <summary>One picture for each step of the mission. Completed ones have a stamp.</summary>
    public required Layout Steps { get; set; }

    public required SceneObject Track { get; set; }
    public required Image Fill { get; set; }

    /// <summary>The reward. Hidden once the player has taken it.</summary>
    public required SceneObject Table { get; set; }

    public required Label RewardGold { get; set; }
    public required Label RewardChip { get; set; }

    /// <summary>
    /// The player's challenge level, and the factor by which it increases the reward. Hidden if the factor is 1.
    /// </summary>
    public required SceneObject Level { get; set; }

    public required Image Badge { get; set; }
    public required Label ChallengeLevel { get; set; }
    public required Label AddReward { get; set; }
    public required Button ReceiveButton { get; set; }
    public required Button ReceiveCompleteButton { get; set; }
    public required SceneObject ReceiveEffect { get; set; }
    public required SceneObject Question { get; set; }

    WorldMission? Mission => UserRecord.Instance.GetWorldMission(index);

    WorldMissionScript? Script => WorldMissionScript.GET(Mission?.i ?? 0);

    /// <summary>Whether the mission is complete and its reward not yet taken.</summary>
    internal static bool IsDue(WorldMission? mission) =>
        mission is { r: false } && WorldMissionScript.GET(mission.i) is { } script && mission.c >= script.count;

    /// <summary>Shows the mission of a guide.</summary>
    /// <param name="index">Position of the guide, from 0.</param>
    public void Init(int index)
    {
        this.index = index;
        if (Script is not { } script) return;
        StageImage.Sprite = Resources.Load<Sprite>($"tale/tale_{EventStage.ClearStage[index]}");
        ReceiveEffect.Active = false;
        Refresh(script, Mission!);
    }

    public void OnClickReward()
    {
        if (!IsDue(Mission) || !TopPanel.IsToday()) return; // After the weekly change, this would be another mission.
        StageWeeklyMissionReward.Request(index + 1, WhileAlive((StageWeeklyMissionReward reply) =>
        {
            if (!reply.IsSucceed()) return;
            SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
            Refresh(Script!, Mission!);
            ReceiveEffect.Active = true;
            After(GlowTime, () => ReceiveEffect.Active = false);
        }));
    }

    public void OnClickQuestion()
    {
        if (Script is { } script && WorldMissionHelp.Of(script) is var (tutorial, words))
            TutorialManager.Instance.goGuideTutorialSort(tutorial, words);
    }

    protected override void OnShow() => Every(1, ShowTimeLeft, first: 0);

    protected override void OnCreate() => Object.GetOrAdd<UIView>().InitAction = whose =>
    {
        if (int.TryParse(whose, CultureInfo.InvariantCulture, out int number)) Init(number);
    };

    /// <summary>Missions change when a Monday begins on the server.</summary>
    void ShowTimeLeft()
    {
        var user = UserData.Instance;
        TimeLeft.Object.Active = user.ValidStandardTime();
        var end = user.StandardTime; // The end of the server's day.
        while (end.DayOfWeek != DayOfWeek.Monday) end = end.AddDays(1);
        TimeLeft.Text = UIDefine.COUNTDOWN_STRING((end - ServerTime.Now).TotalSeconds, addText: true, onlyDay: false);
    }

    void Refresh(WorldMissionScript script, WorldMission mission)
    {
        int level = UserData.Instance.GetChallengeLevel(), factor = ChallengeLevels.MissionFactor(level);
        bool isDone = mission.c >= script.count;
        Npc.Figure = GuideFigures.Of(script.npc);
        Speaker.Text = Lang.MSG($"{script.npc}_NAME");
        Words.Text = Lang.MSG(isDone ? $"FAVOUR_DONE_{script.npc}" : $"FAVOUR_ASKED_{script.npc}");
        string count = isDone ? $"<color=greenD>{mission.c}</color>" : $"{mission.c}";
        MissionTitle.Text = $"{script.desc} ({count}/{script.count})";
        (Steps.Object.Active, Track.Active) = (script.count <= MostSteps, script.count > MostSteps);
        if (Steps.Object.Active)
            Steps.Show([.. Enumerable.Range(0, script.count)], (step, number) =>
                step.Get<Image>()!.Sprite = Resources.Load<Sprite>(number < mission.c ? "tale/step" : "tale/nostep"));
        Fill.Amount = Math.Min(1, (float)mission.c / script.count);
        RewardGold.Text = (factor * ChallengeLevels.MissionGold).ToString("#,##0", Lang.Notation);
        RewardChip.Text = (factor * ChallengeLevels.MissionChip).ToString("#,##0", Lang.Notation);
        Level.Active = factor > 1;
        Badge.Sprite = Resources.Load<Sprite>($"banner/b_i_{level}");
        ChallengeLevel.Text = $"{100 + level}{Lang.PERCENT}";
        AddReward.Text = Lang.Format("MAGNIFICATION", factor);
        Table.Active = !mission.r;
        ReceiveButton.Object.Active = IsDue(mission);
        ReceiveCompleteButton.Object.Active = mission.r;
        ReceiveCompleteButton.Usable = false;
        Question.Active = WorldMissionHelp.Of(script) != null;
    }
}
