using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Whatever is opened in the game is opened here: one book or three, rare ones after a held breath. It only shows; what is in
/// them has long been put into the bag. There is one at a time, and the next opening uses it again.
/// </summary>
public sealed partial class PopupReward : Screen
{
    /// <summary>In real seconds: between two books that land, until they lie, between two that fall open.</summary>
    const float Between = 0.09f, Landing = 0.42f, Falling = 0.14f;

    /// <summary>What nobody touches stays so long before it makes room for the next.</summary>
    const float Look = 0.5f;

    const float Away = 0.6f;

    /// <summary>So many plain balls of a series take their time. Those that follow lie open at once, unless something rare is in them.</summary>
    const int Leisurely = 3;

    /// <summary>The same for these.</summary>
    const float Glance = 0.3f, Gone = 0.03f;

    /// <summary>After so long without an answer there is something to press again.</summary>
    const float Patience = 2;

    /// <summary>Whoever taps to hurry still does so when buttons come up: they take no touch until he has let so long pass, in real seconds.</summary>
    const float Calm = 0.5f;

    /// <summary>Above every screen, beside the boxes.</summary>
    const int Order = 100;

    static PopupReward? popupPanel;

    OpenKind openKind;
    OpenType openType;
    Action? resultFunc, reOpenFunc;
    bool backButtonEnabled, isDone, isStageEmpty, isBrisk;
    int turns;
    Coroutine calming;
    PopupRewardItem[] rewardItem = [];
    IReadOnlyList<PopupRewardItem.Reward> rewards = [];
    Coroutine? going;

    /// <summary>How it goes on, as the player has decided since.</summary>
    public OpenType Way => openType;

    public required SceneObject Hush { get; set; }

    /// <summary>The place of a single book.</summary>
    public required SceneObject RewardItem { get; set; }

    /// <summary>The places of three.</summary>
    public required SceneObject RewardItem3 { get; set; }

    public required PopupRewardSpeed RewardSpeed { get; set; }

    /// <summary>As long as it goes on by itself.</summary>
    public required SceneObject Series { get; set; }

    public required SceneObject Again { get; set; }

    public required SceneObject More { get; set; }

    public required SceneObject Ok { get; set; }

    public required Image openTypeImage { get; set; }

    public required Label remainCountText { get; set; }

    /// <summary>Reveals one reward or three; with any other number nothing opens.</summary>
    /// <param name="parent">None for the place where boxes hang.</param>
    /// <param name="ballText">How many more can be opened.</param>
    /// <param name="resultAction">Runs once, when the player leaves.</param>
    /// <param name="reOpenAction">Opens the next; without one there is only a way out.</param>
    public static PopupReward? OPEN(SceneObject? parent, OpenKind openKind, OpenType openType, string ballText,
        IReadOnlyList<PopupRewardItem.Reward>? itemList, Action? resultAction, Action? reOpenAction)
    {
        if (itemList is not { Count: 1 or 3 }) return null;
        var panel = Panel();
        if (panel.openType == OpenType.None) panel.openType = openType;
        panel.LayOut(itemList);
        return panel.Open(parent, openKind, ballText, resultAction, reOpenAction);
    }

    /// <inheritdoc cref="OPEN(SceneObject?, OpenKind, OpenType, string, IReadOnlyList{PopupRewardItem.Reward}?, Action?, Action?)"/>
    public static PopupReward? OPEN(SceneObject? parent, OpenKind openKind, OpenType openType, string ballText, ResourceType type, int value, int count,
        Action? resultAction, Action? reOpenAction) =>
        OPEN(parent, openKind, openType, ballText, [PopupRewardItem.GET_REWARD(type, value, count)], resultAction, reOpenAction);

    /// <summary>A thousand at once.</summary>
    public static PopupReward OPEN_SPEED(SceneObject? parent, OpenKind openKind, string ballText, Action? resultAction, Action? reOpenAction)
    {
        var panel = Panel();
        panel.openType = OpenType.SpeedOpen;
        panel.LayOut([]);
        return panel.Open(parent, openKind, ballText, resultAction, reOpenAction);
    }

    /// <summary>Gone at once, and nobody is told.</summary>
    public static void ClosePopup()
    {
        if (popupPanel == null) return;
        popupPanel.Object.Active = false;
        popupPanel.Object.Destroy();
        popupPanel = null;
    }

    public static bool IsOn() => popupPanel != null;

    /// <summary>How many more the player can open; 0 for what is opened once.</summary>
    [FixedName] public int getReOpenCount() => openKind switch
    {
        OpenKind.ball => UserData.Instance.Ball,
        OpenKind.ball_super => UserData.Instance.BallSuper,
        OpenKind.leagueBox => UserRecord.Instance.LeagueBox,
        OpenKind.JoeTreasureShip => UserData.Instance.Ball / 100,
        _ => 0,
    };

    /// <summary>The series has come to its end: from now on the player decides.</summary>
    public void AutoStop()
    {
        openType = OpenType.NormalOpen;
        Series.Active = false;
    }

    /// <summary>It stops what goes on by itself. Where buttons stand, only they decide: a hand that slips sends no friend away.</summary>
    public void OnClickBeside()
    {
        if (!Again.Active) OnClick();
        else if (!Again.Get<Group>()!.Touchable) AwaitCalm();
    }

    /// <summary>The back key: it leaves, or stops what goes on by itself.</summary>
    public void OnClick()
    {
        if (isDone) return;
        if (isStageEmpty || (backButtonEnabled && openType != OpenType.CantClose)) Leave();
        else if (openType == OpenType.AutoOpen) AutoStop();
    }

    public void OnClickReOpen()
    {
        if (isDone || !backButtonEnabled) return;
        if (reOpenFunc == null)
        {
            Leave();
            return;
        }
        backButtonEnabled = Again.Active = Resting.Active = false;
        if (openType is OpenType.NormalOpen or OpenType.SpeedOpen) Play(UISound.ball_screen_out);
        Go(OpenNext(reOpenFunc));
    }

    protected override void OnShow() => Go(Reveal());

    static PopupReward Panel()
    {
        if (popupPanel == null) popupPanel = Resources.Load<SceneObject>("PopupReward")!.Copy().Get<PopupReward>()!;
        return popupPanel;
    }

    static void Play(UISound sound) => SoundManager.instance.PlayUISound(sound);

    static string Picture(OpenKind kind) => "etc/" + kind switch
    {
        OpenKind.ball => "ball_normal",
        OpenKind.ball_super => "ball_super",
        OpenKind.leagueBox => "box_gold",
        OpenKind.clan_attendance or OpenKind.clan_mission => "icon_clan",
        OpenKind.exploration => "icon_exploration",
        OpenKind.fellowship => "icon_fellowship",
        OpenKind.world_event_ball => "ball_eventsuper",
        OpenKind.AprilFool => "icon_event_fool",
        OpenKind.JoeTreasureShip => "icon_joe_treasure",
        OpenKind.package_box => "icon_event_normal",
        OpenKind.package_superpass_box => "icon_event_superpass",
        _ => "box_dazo_event",
    };

    /// <summary>A series may change between one book and three.</summary>
    void LayOut(IReadOnlyList<PopupRewardItem.Reward> found)
    {
        rewards = found;
        RewardItem.Active = rewards.Count == 1;
        RewardItem3.Active = rewards.Count == 3;
        RewardSpeed.Object.Active = rewards.Count == 0;
        var places = (rewards.Count == 1 ? RewardItem : RewardItem3).Children;
        rewardItem = new PopupRewardItem[rewards.Count];
        for (int i = 0; i < rewards.Count; i++) (rewardItem[i] = places[i].Get<PopupRewardItem>()!).SetSecret(rewards[i], isAlone: rewards.Count == 1);
    }

    PopupReward Open(SceneObject? parent, OpenKind kind, string ballText, Action? resultAction, Action? reOpenAction)
    {
        (openKind, resultFunc, reOpenFunc) = (kind, resultAction, reOpenAction);
        backButtonEnabled = isStageEmpty = Again.Active = Hush.Active = false;
        openTypeImage.Sprite = Resources.Load<Sprite>(Picture(kind));
        Series.Active = openType == OpenType.AutoOpen;
        Series.Part<Label>("Count").Text = remainCountText.Text = ballText;
        remainCountText.Object.Active = kind is < OpenKind.clan_attendance or > OpenKind.AprilFool;

        Object.SetParent(parent.OrNull() ?? MessageBox.GetParent(), keepPlace: false);
        if (Object.GetAbove<Canvas>() == null) Object.Add<Canvas>().Order = Order;
        if (Object.Get<Popup>() == null) Object.Add<Popup>().CloseAction = OnClick;
        if (Running) Go(Reveal());
        else Object.Active = true;
        return this;
    }

    void Go(IEnumerator<Wait> steps)
    {
        going?.Stop();
        going = Start(steps);
    }

    IEnumerator<Wait> Reveal()
    {
        if (RewardSpeed.Object.Active) yield return Wait.For(RewardSpeed.Count());
        isBrisk = openType == OpenType.AutoOpen
            && openKind == OpenKind.ball
            && ++turns > Leisurely
            && !Array.Exists(rewardItem, card => card.isSpecialDirection);
        if (!isBrisk) yield return Wait.For(Land());
        foreach (var card in rewardItem)
        {
            if (card.isSpecialDirection) continue;
            card.SetData();
            if (!isBrisk) yield return Wait.RealSeconds(Falling);
        }
        foreach (var card in rewardItem)
        {
            if (!card.isSpecialDirection) continue;
            Hush.Active = true;
            yield return Wait.For(card.Hold());
        }
        Hush.Active = false;
        if (Newcomer == null) RevealQueue.MarkShown(rewards); // A friend waits for an answer.
        if (openType is OpenType.AutoOpen or OpenType.CantClose) yield return Wait.RealSeconds(isBrisk ? Glance : Newcomer != null ? Meeting : Look);
        backButtonEnabled = true;
        if (openType is OpenType.AutoOpen or OpenType.CantClose) OnClickReOpen();
        else Offer(reOpenFunc != null);
    }

    IEnumerator<Wait> Land()
    {
        foreach (var card in rewardItem)
        {
            card.Land();
            yield return Wait.RealSeconds(Between);
        }
        yield return Wait.RealSeconds(Landing);
    }

    void Offer(bool isMore)
    {
        (More.Active, Ok.Active, Again.Active) = (isMore, !isMore, true);
        OfferAlong(isMore);
        AwaitCalm();
    }

    void AwaitCalm()
    {
        calming.Stop();
        calming = Start(Settle());
    }

    IEnumerator<Wait> Settle()
    {
        var buttons = Again.Get<Group>()!;
        buttons.Touchable = false;
        yield return Wait.RealSeconds(Calm);
        buttons.Touchable = true;
    }

    IEnumerator<Wait> OpenNext(Action next)
    {
        Seen();
        foreach (var card in rewardItem) card.Clear();
        yield return Wait.RealSeconds(isBrisk ? Gone : Away);
        isStageEmpty = true;
        next();
        yield return Wait.RealSeconds(Patience);
        (reOpenFunc, backButtonEnabled) = (null, true); // Refused or lost: nobody is shut in here.
        Offer(isMore: false);
    }

    void Seen()
    {
        RevealQueue.MarkShown(rewards);
        foreach (var card in rewardItem)
            if (card.Weapon is { } weapon) PopupAlarmManager.Instance.PushWeapon(weapon);
    }

    void Leave()
    {
        isDone = true;
        Seen();
        popupPanel = null;
        Play(UISound.reward_out);
        Close();
        resultFunc?.Invoke();
        RevealQueue.ShowNext(); // Whoever has come meanwhile.
    }

    internal static void ResetStatics() => popupPanel = null;
}
