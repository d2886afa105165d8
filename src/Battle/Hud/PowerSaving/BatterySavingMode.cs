namespace Fablemarch.Battle;

/// <summary>
/// Dark screen of the power-saving mode: the time, the results of the battles, and a slider with a lamp that ends the
/// mode.
/// </summary>
public sealed class BatterySavingMode : Component
{
    // Value of the slider at its right end. The mode ends when the player drags the lamp to the left or right end.
    const float MAX_VALUE = 360;
    const float HALF_VALUE = 180; // Value of the slider in the middle, where the lamp starts.
    const float FadeTime = 0.5f; // Real seconds in which the dark screen fades in or out.
    const float OutcomeOpacity = 0.6f; // Opacity of the words for victory and defeat in the list of battles.

    /// <summary>Speed at which the released slider returns to its start, in slider units per second.</summary>
    const float ReturnSpeed = 1200;

    const string RewardRowName = "Reward";

    readonly List<string> rewards = [];
    Slider lamp = null!;
    SceneObject open = null!, fighting = null!, paused = null!;
    int minute = -1, charge = -1, round;
    Network? network;
    bool isEmpty;
    Coroutine? moving;

    /// <summary>Whether the screen is fading in, so that the battle is still visible behind it.</summary>
    public bool IsComing { get; private set; }

    /// <summary>Shows the screen at once, or fades it out.</summary>
    public void SetActive(bool isActive)
    {
        if (isActive == Object.Active && moving is not { Ended: false }) return;
        moving?.Stop();
        IsComing = false;
        if (isActive) Open(1);
        else if (Object.ActiveInScene) moving = Start(Leave());
    }

    /// <summary>Fades the screen in.</summary>
    /// <param name="covered">Called when nothing behind the screen is visible any more.</param>
    public void FadeIn(Action covered)
    {
        moving?.Stop();
        IsComing = true;
        Open(Object.Active ? Object.GetOrAdd<Group>().Alpha : 0);
        moving = Start(Come());

        IEnumerator<Wait> Come()
        {
            yield return Wait.For(FadeTo(1));
            IsComing = false;
            covered();
        }
    }

    public void init(List<ResultUIData> results)
    {
        var master = GameMaster.Instance;
        if (master.LoadedScene == GameMaster.SceneType.UIFLOW) return;
        int last = master.GetLastRetryCount();
        isEmpty = last == 0 && results.Count == 0;
        Object.Part("Diary/Line").Active = !isEmpty;
        Label title = Object.Part<Label>("Diary/TitleText"), progress = Object.Part<Label>("Diary/RepeatCount");
        title.Text = isEmpty ? "" : Title(results);
        round = DefenceManager.Instance.round;
        progress.Text = last == 0
            ? ""
            : Lang.Format("REPEAT_BATTLE_COUNT",
                string.Create(Lang.Notation, $"{last - master.GetRetryCount() + 1}/{last + 1}"));
        Object.Part<Layout>("Diary/RepeatUiScroll/Content").Show(results, Fill);
        After(0.1f, ShowNewest);
    }

    public void MoveIcon()
    {
        Trail("LineLeft", HALF_VALUE - lamp.Value);
        Trail("LineRight", lamp.Value - HALF_VALUE);
    }

    public void IconMoveStop()
    {
        if (lamp.Value <= 0 || lamp.Value >= MAX_VALUE)
        {
            open.Active = true;
            BatterySavingManager.Instance.SetMode(false);
        }
        else moving = Start(SpringBack());
    }

    protected override void OnCreate()
    {
        (lamp, open) = (Object.Part<Slider>("Wake/Icon"), Object.Part("Wake/IconOpen"));
        (fighting, paused) = (Object.Part("Diary/NoRepeatBattle"), Object.Part("Left/Paused"));
        (lamp.Changed, lamp.Released) = (_ => MoveIcon(), _ => IconMoveStop());
    }

    protected override void OnShow()
    {
        minute = charge = -1;
        network = null;
        ShowPause();
        MoveIcon();
    }

    protected override void OnFrame()
    {
        // The next round has begun.
        if (BattleMode.Current.IsDefence && round != DefenceManager.Instance.round)
            BatterySavingManager.Instance.ShowResults();
        ShowPause();
        var now = Clock.Utc.ToLocalTime();
        if (now.Minute != minute)
        {
            minute = now.Minute;
            Object.Part<Label>("Left/TimeText").Text = now.ToString("t", Lang.Notation);
            Object.Part<Label>("Left/DateText").Text = now.ToString("d", Lang.Notation);
        }
        if (Loop.Device.Network != network) ShowNetwork(Loop.Device.Network);
        int level = (int)MathF.Round(Loop.Device.Battery * 100);
        if (level != charge) ShowCharge(level);
    }

    /// <summary>Shows whether the battle is paused or the heroes are fighting.</summary>
    void ShowPause()
    {
        paused.Active = BattleContext.IsOpen && BattleContext.Clock.isPause;
        fighting.Active = isEmpty && !paused.Active;
    }

    void ShowNetwork(Network now)
    {
        network = now;
        Object.Part<Label>("Left/WifiText").Text = now switch
        {
            Network.Wireless => "WIFI",
            Network.Cable => "LAN",
            Network.Mobile => "LTE",
            _ => "",
        };
    }

    /// <summary>Shows the charge of the battery.</summary>
    /// <param name="level">Charge in percent. Below 0 if there is no battery, as in most desktop computers.</param>
    void ShowCharge(int level)
    {
        charge = level;
        bool isKnown = level >= 0;
        Object.Part("Left/Battery").Active = Object.Part("Left/BatteryText").Active = isKnown;
        if (isKnown) Object.Part<Label>("Left/BatteryText").Show(level, Lang.Notation.PercentFormat);
        for (int i = 0; i < 5; i++) Object.Part($"Left/Battery/BatteryLevelImage/Bar{i}").Active = i < level / 20;
    }

    static string Title(List<ResultUIData> results)
    {
        var master = GameMaster.Instance;
        string place = master.LoadedScene switch
        {
            GameMaster.SceneType.STAGE =>
                $"[{Lang.MSG("WORLD")}] {master.GetSelectedStageData()?.Name} {master.GetNowPlayWorldProgress()}",
            GameMaster.SceneType.LEAGUE =>
                $"[{Lang.MSG("LEAGUE")}] {Lang.Format("BATTLE_RESULT_POINT", UserRecord.Instance.LeagueWP)}",
            GameMaster.SceneType.WARISLAND_SUMMON =>
                $"[{Lang.MSG("SUMMON")}] {StageUnitScript.GET(UserRecord.Instance.SummonID)?.name} {Digits.Text(master.GetSummonHPRate())}{Lang.PERCENT}",
            GameMaster.SceneType.FRIENDLY =>
                $"[{Lang.MSG("FRIENDLY")}] {Wins(true)}{Lang.MSG("Win")} {Wins(false)}{Lang.MSG("Lose")}",
            _ => BattleMode.Current.Name,
        };
        return place.TrimEnd();

        string Wins(bool isWin) => results.Count(result => result.isWin == isWin).ToString(Lang.Notation);
    }

    void Fill(SceneObject row, ResultUIData result)
    {
        var palette = Interface.Get(Loop).Palette;
        row.Part<Label>("Title").Text = result.title ?? "";
        var outcome = row.Part<Label>("Result");
        bool isRound = result.kind == GameMaster.SceneType.WARISLAND_DEFENCE;
        outcome.Text = Lang.MSG((result.isWin, isRound) switch
        {
            (true, false) => "WIN",
            (true, true) => "",
            (false, false) => "DEFEAT",
            (false, true) => "END",
        });
        outcome.Color = (result.isWin ? palette["amberL"] : palette["redL"]).Fade(OutcomeOpacity);
        rewards.Clear();
        if (BattleMode.Get(result.kind).RewardsImmediately) ListRewards(result);
        for (int i = 0; row.Find($"{RewardRowName}{i}") is { } line; i++)
        {
            line.Active = i < rewards.Count;
            if (line.Active) line.Get<Label>()!.Text = rewards[i];
        }
    }

    void ListRewards(ResultUIData result)
    {
        Add("GOLD", result.gold);
        Add("CHIP", result.chip);
        Add("BALL", result.ball);
        Name(SprayScript.GET(result.spray_id)?.GetColorNameWithRankColor());
        Name(ModScript.GET(result.mod_id)?.GetNameWithColor());
        Name(ItemScript.GET(result.item_id)?.GetNameWithColor());
        Name(ModScript.GET(result.decryption_mod_id)?.GetNameWithColor());

        void Add(string key, int amount)
        {
            if (amount > 0) rewards.Add(UIDefine.TEXT_WITH_COUNT(Lang.MSG(key), amount));
        }

        void Name(string? name)
        {
            if (name != null) rewards.Add(name);
        }
    }

    void ShowNewest() => Object.Part<ScrollArea>("Diary/RepeatUiScroll").RelativeOffset = Vector2.One;

    /// <summary>Shows the trail behind the lamp that the player drags.</summary>
    void Trail(string name, float way)
    {
        // Length of the line on each side while the lamp is in the middle, in interface units.
        const float TrailLength = 196;
        var trail = Object.Part<Rect>($"Wake/{name}");
        trail.Object.Active = way >= 0; // Only the side to which the lamp moves still has a way left.
        trail.Size = trail.Size with { X = TrailLength * (1 - MathF.Max(0, way) / HALF_VALUE) };
    }

    /// <summary>Moves the lamp back to the middle.</summary>
    IEnumerator<Wait> SpringBack()
    {
        while (lamp.Value != HALF_VALUE)
        {
            float left = HALF_VALUE - lamp.Value;
            lamp.Value += Math.Clamp(left, -ReturnSpeed * Clock.RealDelta, ReturnSpeed * Clock.RealDelta);
            yield return Wait.Frame;
        }
    }

    void Open(float opacity)
    {
        Object.Active = true;
        Object.GetOrAdd<Group>().Alpha = opacity;
        open.Active = false;
        lamp.Value = HALF_VALUE;
    }

    IEnumerator<Wait> Leave()
    {
        yield return Wait.For(FadeTo(0));
        Object.Active = false;
    }

    IEnumerator<Wait> FadeTo(float opacity)
    {
        var group = Object.GetOrAdd<Group>();
        group.Whole = true; // Otherwise, the battle would shine through the paper more than through what lies on it.
        float from = group.Alpha;
        yield return Wait.Over(FadeTime, share => group.Alpha = float.Lerp(from, opacity, share), isReal: true);
    }
}
