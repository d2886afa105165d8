/*
 * Fills the card for the stage that the player has selected. The method init stores the stage's ID
 * in ConquestGameManager, shows the card, sets up the lineup and lets initInfo write the texts,
 * the health bar, the enemies and the weather. These are a snapshot and change only when init runs
 * again. OnFrame, in contrast, checks in each frame whether a battle can be started, using the
 * stored ID.
 */
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Card with the details of a stage: the enemies, the mission, the progress, and the button that starts a battle.
/// </summary>
public sealed class ConquestStageDetail : Screen
{
    const float BarLength = 292; // Length of the full health bar.
    const float BarHeight = 18; // Height of the health bar.

    public required SceneObject Who { get; set; }
    public required SceneObject Weather { get; set; }
    public required SceneObject StageInfoPanel { get; set; }
    public required Label StageKind { get; set; }
    public required SceneObject StageName { get; set; }
    public required Label StageMissionName { get; set; }
    public required Label StageMissionDesc { get; set; }
    public required Label StageBuff { get; set; }
    public required SceneObject StageState { get; set; }
    public required SceneObject ControlStageInfoPanel { get; set; }
    public required Label ControlKind { get; set; }
    public required SceneObject ControlName { get; set; }
    public required Label ControlBuff { get; set; }
    public required SceneObject ControlState { get; set; }
    public required SceneObject BossInfoPanel { get; set; }
    public required Label BossKind { get; set; }
    public required SceneObject BossName { get; set; }
    public required Rect Fill { get; set; }
    public required Label BossHp { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    /// <summary>
    /// The selection outlasts Shut, which only hides the card.
    /// </summary>
    public void init(int id)
    {
        Conquest.SelectStageId = id;
        Object.Active = true;
        HeroLineupController.SetData(LineupManager.KIND.CONQUEST);
        initInfo(id);
    }

    public void Shut() => Object.Active = false;

    protected override void OnCreate() => Object.Add<Popup>().CloseAction = Shut;

    /// <summary>
    /// Hides the controls for repeated battles, which conquests don't have. Also disables the start of a battle if the
    /// stage is complete or the server doesn't answer.
    /// </summary>
    protected override void OnFrame()
    {
        // Set in each frame, so that these controls stay hidden even if something shows them in
        // between.
        HeroLineupController.BattleMinusButton.Active = false;
        HeroLineupController.BattlePlusButton.Active = false;
        HeroLineupController.BattleCountText.Object.Active = false;
        // Battles of a conquest drop nothing. The reward is paid at its end.
        HeroLineupController.DropItemButton.Object.Active = false;
        // Only a stage that is known to be complete blocks the button here. If there is no data
        // for the selected stage, the pattern doesn't match and the other two conditions decide.
        HeroLineupController.BattleButton.Usable = !Conquest.IsOver && Nets.IsOpenConquest
            && Conquest.GetSelectStageData() is not { IsComplete: true };
    }

    /// <summary>
    /// Searches hidden objects too, because initInfo writes to all three info panels although some
    /// of them are hidden. The plate must have a label below it.
    /// </summary>
    static void Write(SceneObject plate, string text) => plate.GetBelow<Label>(hiddenToo: true)!.Text = text;

    void initInfo(int id)
    {
        // Without the script or the state of the stage, nothing is written and the card keeps its
        // earlier content.
        if (ConquestScript.GET(id) is not { } place || Conquest.GetStageData(id) is not { } state) return;
        // The text key contains the name of the enum value, so renaming a StageKind also requires
        // a new key. The last round is passed for all kinds.
        string kind = Lang.Format($"CONQUEST_STAGE_KIND_{place.stage_kind}", ConquestDefencePlayController.LastRound),
            how = state.IsComplete
                ? Lang.MSG("CONQUEST_STAGE_COMPLETE")
                : Lang.Format("LOADING_FIGHT", state.NextFight, state.Wins),
            blessing = BuffScript.GET(state.buff) is { } buff ? buff.BuffToString() : "";
        bool isBridge = place.stage_kind == ConquestScript.StageKind.CONTROL;
        // The general panel is for stages that are neither CONTROL stages nor have a single foe.
        StageInfoPanel.Active = !isBridge && !state.IsOneFoe;
        ControlStageInfoPanel.Active = isBridge;
        BossInfoPanel.Active = state.IsOneFoe;
        StageKind.Text = kind;
        ControlKind.Text = kind;
        BossKind.Text = kind;
        (StageBuff.Text, ControlBuff.Text) = (blessing, blessing);
        // At a NAMED stage the enemy comes from the current state, at other stages from the
        // script. OfType drops IDs for which no unit was found.
        StageUnitScript[] foes = [.. (place.stage_kind == ConquestScript.StageKind.NAMED
            ? [state.named_id]
            : place.map_face).Select(StageUnitScript.GET)
            .OfType<StageUnitScript>()];
        Write(StageName, place.name);
        Write(ControlName, place.name);
        // Prefers the name of the boss, then that of the first enemy. The stage's name is used if
        // no enemy is known.
        Write(BossName,
            (Array.Find(foes, foe => foe.kind == Unit.KIND.BOSS) ?? foes.FirstOrDefault())?.name ?? place.name);
        Write(StageState, how);
        Write(ControlState, how);
        StageMissionName.Text = Lang.MSG($"CONQUEST_MISSION_NAME{state.mission}");
        StageMissionDesc.Text = Lang.MSG($"CONQUEST_MISSION_CONDITION{state.mission}");
        BossHp.Text = state.IsComplete ? how : string.Create(Lang.Notation, $"{state.Health}{Lang.PERCENT}");
        // Health is a percentage: 50 gives 292 * 50 / 100 = 146. The length is a float, so the
        // division keeps fractions.
        Fill.Size = new(BarLength * state.Health / 100, BarHeight);
        ShowFoes(foes);
        ShowWeather(state);
    }

    /// <summary>
    /// The weather depends on the conquest's rank as well as on the stage. An empty description
    /// means that there is nothing to show, and hides the whole plate.
    /// </summary>
    void ShowWeather(ConquestGameManager.Stage state)
    {
        var (kind, value) = state.GetWeather(Conquest.rank);
        string words = StageDataScript.DescribeWeather(kind, value, "redL");
        Write(Weather, words);
        Weather.Part<Image>("Icon").Sprite = Resources.Load<Sprite>($"stage/stage_env_{(int)kind}");
        Weather.Active = words != "";
    }

    /// <summary>Shows up to three enemies, with the boss in the middle.</summary>
    void ShowFoes(StageUnitScript[] foes)
    {
        // Sorting puts bosses first and keeps the order of the rest. For example, A, boss, B
        // becomes boss, A, B: the boss goes to Who1 in the middle, A to Who0 and B to Who2. A
        // single enemy stands in the middle, even if it isn't a boss. Enemies after the third
        // aren't shown.
        StageUnitScript?[] order = [.. foes.OrderByDescending(foe => foe.kind == Unit.KIND.BOSS)];
        foreach (var (name, i) in (ReadOnlySpan<(string, int)>)[("Who1", 0), ("Who0", 1), ("Who2", 2)])
        {
            var place = Who.Find(name)!;
            place.Active = order.ElementAtOrDefault(i) != null;
            if (order.ElementAtOrDefault(i) is { } foe) place.Get<Portrait>()!.Figure = foe.template;
        }
    }
}
