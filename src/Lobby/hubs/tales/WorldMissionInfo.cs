/*
 * Shows one guide's weekly favour and lets the player collect its pay. Init picks the guide and
 * draws the panel; Mission and Script then look the favour up afresh through the index on each
 * use. OnClickReward asks the server, tells the owner through OnChangeMission and draws again, and
 * Leave closes the panel and calls OnClose.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The favour that a guide asks for this week, how far it is done, and what he pays.</summary>
public sealed class WorldMissionInfo : Screen
{
    const float GlowTime = 0.8f;

    int index;

    public Action OnClose { get; set; } = () => { };

    /// <summary>A favour was paid.</summary>
    public Action OnChangeMission { get; set; } = () => { };

    public required Portrait Npc { get; set; }
    public required Label MissionTitle { get; set; }
    public required Label RewardGold { get; set; }
    public required Label RewardChip { get; set; }
    /// <summary>How often the tales are told again, and what that multiplies: nothing to somebody who tells them for the first time.</summary>
    public required SceneObject Level { get; set; }

    public required Label ChallengeLevel { get; set; }
    public required Label AddReward { get; set; }
    public required Button ReceiveButton { get; set; }
    public required Button ReceiveCompleteButton { get; set; }
    public required SceneObject ReceiveEffect { get; set; }
    public required SceneObject Question { get; set; }

    WorldMission? Mission => UserRecord.Instance.GetWorldMission(index);

    /// <summary>
    /// A missing mission is looked up as 0, so the callers that write Mission! rely on 0 having no
    /// script.
    /// </summary>
    WorldMissionScript? Script => WorldMissionScript.GET(Mission?.i ?? 0);

    /// <summary>Whether there is something to be had for it.</summary>
    static bool IsDue(WorldMission? mission) => mission is { r: false } && WorldMissionScript.GET(mission.i) is { } script && mission.c >= script.count;

    /// <param name="index">Whose favour, from 0.</param>
    public void Init(int index)
    {
        this.index = index;
        // Without a favour the panel is not opened, though the index has already changed.
        if (Script is not { } script) return;
        Object.Active = true;
        ReceiveEffect.Active = false;
        Draw(script, Mission!);
    }

    public void OnClickReward()
    {
        if (!IsDue(Mission) || !ReceiveButton.Usable || !TopPanel.IsToday()) return; // On Monday it asks for something else.
        // Locked until the reply comes, so a second touch sends no second request. It is unlocked
        // before success is checked, so a failed request can be tried again.
        ReceiveButton.Usable = false;
        // The request counts guides from 1, the index from 0.
        StageWeeklyMissionReward.Request(index + 1, reply =>
        {
            ReceiveButton.Usable = true;
            if (!reply.IsSucceed()) return;
            SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
            OnChangeMission();
            // Looked up again rather than kept from before the request, so the panel shows the
            // state after it.
            Draw(Script!, Mission!);
            ReceiveEffect.Active = true;
            After(GlowTime, () => ReceiveEffect.Active = false);
        });
    }

    public void OnClickQuestion()
    {
        // The pattern also fails when there is no guide for this favour.
        if (Script is { } script && FavourGuide.Of(script) is var (lesson, words)) Guides.Asked?.Invoke(lesson, words);
    }

    public void Leave()
    {
        // Keeps OnClose to one call for each opening.
        if (!Object.Active) return;
        Object.Active = false;
        OnClose();
    }

    protected override void OnCreate() => Object.GetOrAdd<Popup>().CloseAction = Leave;

    void Draw(WorldMissionScript script, WorldMission mission)
    {
        int level = UserData.Instance.GetChallengeLevel(), factor = Retelling.FavourFactor(level);
        Npc.Figure = GuideFigures.Of(script.npc);
        // The count turns green once it reaches the goal; 3 of 5 stays plain.
        string count = mission.c >= script.count ? $"<color=greenD>{mission.c}</color>" : $"{mission.c}";
        MissionTitle.Text = $"{script.desc} ({count}/{script.count})";
        RewardGold.Text = (factor * Retelling.FavourGold).ToString("#,##0", Lang.Notation);
        RewardChip.Text = (factor * Retelling.FavourChip).ToString("#,##0", Lang.Notation);
        Level.Active = level > 0;
        // Level 50 reads "150%".
        ChallengeLevel.Text = $"{100 + level}%";
        AddReward.Text = Lang.FILLED("MAGNIFICATION", factor);
        ReceiveButton.Object.Active = IsDue(mission);
        // IsDue demands that r is false, so the two buttons never show together; an unfinished
        // favour shows neither.
        ReceiveCompleteButton.Object.Active = mission.r;
        // Only a sign that the pay was taken; it is never to be pressed.
        ReceiveCompleteButton.Usable = false;
        Question.Active = Guides.Asked != null && FavourGuide.Of(script) != null;
    }
}
