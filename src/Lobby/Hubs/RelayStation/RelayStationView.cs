using System.Text.Json;
using static Fablemarch.Lobby.BallChoice;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen of the relay station (players: Yarn House). The player opens balls (reward containers), buys today's hero,
/// and finds the free time box and the super pass.
/// </summary>
public sealed class RelayStationView : Screen
{
    /// <summary>Seconds until the old ball has hopped away and the next one falls onto the table.</summary>
    const float HopSeconds = 0.4f;

    readonly BallChoice choice = new();
    Coroutine changing;

    /// <summary>Parameter with which the relay station is opened.</summary>
    /// <param name="isSuperpassBuy">Whether to open the page of the super pass. <c>isFirstBuy</c> has the same
    /// effect.</param>
    public sealed record InitData(bool isSuperpassBuy, bool isFirstBuy);

    public required SceneObject SelectUIGroup { get; set; }
    public required SceneObject ShopGroup { get; set; }
    public required SceneObject Till { get; set; }
    public required TweenPlayer BallContainer { get; set; }
    public required SceneObject BallEmpty { get; set; }
    public required SceneObject BallNormal { get; set; }
    public required SceneObject BallSuper { get; set; }
    public required SceneObject BallOpenEffect { get; set; }
    public required Label NormalCount { get; set; }
    public required Label SuperCount { get; set; }
    public required Label AutoText { get; set; }
    public required Button PlusButton { get; set; }
    public required Button MinusButton { get; set; }
    public required Button AutoButton { get; set; }
    public required Button OpenButton { get; set; }
    public required Image SuperballPiece { get; set; }
    public required RelayStationTodayHero TodayHero { get; set; }
    public required TodayHeroDetailPanel TodayHeroDetail { get; set; }
    public required SceneObject PassCard { get; set; }
    public required RewardHistory RewardHistory { get; set; }
    public required BallDirecting BallDirectingGroup { get; set; }

    TweenPlayer Moves => Object.Get<TweenPlayer>()!;

    BallSeries Series => Object.Get<BallSeries>()!;

    /// <summary>Creates the parameter that opens this screen, with or without the page of the super pass.</summary>
    public static string BuildInitData(bool isSuperpassBuy, bool isFirstBuy) =>
        JsonSerializer.Serialize(new InitData(isSuperpassBuy, isFirstBuy));

    /// <summary>Opens the page of the super pass from any screen.</summary>
    public static void ShowPass()
    {
        var lobby = UIViewManager.Instance;
        if (lobby.NowView() == View.relayStation)
            lobby.GetUIView(View.relayStation).Object.Get<RelayStationView>()!.OnClickPass();
        else lobby.PushView(View.relayStation, BuildInitData(true, false));
    }

    public void InitAction(string? data)
    {
        RewardHistory.Object.Active = TodayHeroDetail.Object.Active = PassCard.Active = false;
        choice.Choose(BallChoice.First);
        ShowBall();
        ShowGlow();
        if (string.IsNullOrEmpty(data) || JsonSerializer.Deserialize<InitData>(data) is not { } init) return;
        if (init.isSuperpassBuy || init.isFirstBuy) OnClickPass();
    }

    public void OnClickNormalBall() => Choose(BallKind.Normal);

    public void OnClickSuperBall() => Choose(BallKind.Super);

    public void OnClickIncBallOpenCount() => Count(choice.Increase());

    public void OnClickDecBallOpenCount() => Count(choice.Decrease());

    public void OnClickAutoOpen() => Count(choice.Turn());

    public void OnClickOpen()
    {
        if (!changing.Ended)
        {
            BallContainer.Reset();
            ShowBall();
            ShowGlow();
        }
        Series.Begin(choice);
    }

    public void OnClickDropInfo() => DropItemPopupManager.GET()?.SetBallSuperDropPopup();

    public void OnClickTimeBox() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.PACKAGE)?.Active = true;

    public void OnClickPass() => PassCard.Active = true;

    /// <summary>Buys the hero if he is selected. For a skin, opens the details.</summary>
    public void OnClickTodayHeroPrice()
    {
        if (TodayHero.TodayHeroIndex == 0) TodayHeroDetail.OnClickPurchaseForTodayHero();
        else OnclickTodayHero();
    }

    public void OnclickTodayHero() => TodayHeroDetail.Open(TodayHero.TodayHeroIndex);

    /// <summary>Lets everything around the ball fade before <see cref="Clear"/> hides it.</summary>
    public void FadeOut() => Moves.Play("clear");

    /// <summary>Hides all controls around the ball while it is being opened, or shows them again.</summary>
    public void Clear(bool isCleared)
    {
        SelectUIGroup.Active = ShopGroup.Active = TodayHero.Object.Active = Till.Active = !isCleared;
        if (!isCleared && Moves.State == "clear") Moves.Reset();
    }

    /// <summary>
    /// Prepares the screen for the next ball after a series has ended in any way. If it had more than one ball, shows a
    /// summary.
    /// </summary>
    public void resetView()
    {
        TidyUp();
        choice.Reset();
        ShowBall();
        if (RewardHistory.addCount > 1)
        {
            RewardHistory.Show(choice.Kind, () =>
            {
                ShowGlow();
                RevealQueue.ShowNext(); // Shows each new hero. The summary only counts them.
            });
        }
        else ShowGlow();
    }

    /// <summary>Removes the thread of an opened ball, and shows the controls again.</summary>
    internal void TidyUp()
    {
        BallDirectingGroup.Hide();
        Clear(false);
        TopPanel.SetHidden(false);
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, static () => { });
        PlusButton.Object.GetOrAdd<PressSettingCountButton>().Held = OnClickIncBallOpenCount;
        MinusButton.Object.GetOrAdd<PressSettingCountButton>().Held = OnClickDecBallOpenCount;
        TodayHero.OnClickTodayHeroAction = OnclickTodayHero;
        TodayHeroDetail.Bought = TodayHero.UpdateData;
    }

    protected override void OnShow()
    {
        RewardHistory.reset();
        resetView();
        ShowStock();
    }

    protected override void OnHide() => TopPanel.SetHidden(false);

    protected override void OnFrame() => ShowStock();

    /// <summary>Shows how many balls the player has, and how far he is from a guaranteed hero.</summary>
    void ShowStock()
    {
        var user = UserData.Instance;
        NormalCount.Show(user.Ball, "#,##0");
        SuperCount.Show(user.BallSuper, "#,##0");
        int there = GuaranteedHeroDraw.Steps.Count(from => from <= UIDataManager.Instance.SuperBallOpenCount);
        SuperballPiece.Object.Active = there > 0;
        if (there > 0)
            SuperballPiece.Sprite = Resources.Load<Sprite>(Loop.StringCache.Get($"prop/scraps_{Math.Min(there, 3)}"));
    }

    void Choose(BallKind kind)
    {
        choice.Choose(kind);
        ShowChoice();
        changing.Stop();
        changing = Start(ChangeBall());
    }

    void Count(bool isChanged)
    {
        if (!isChanged) return;
        ShowChoice();
        SoundManager.instance.PlayUISound(SoundManager.UISound.button_normal);
    }

    /// <summary>Shows the chosen ball on the table, and the choice.</summary>
    void ShowBall()
    {
        changing.Stop();
        BallEmpty.Active = choice.Kind == BallKind.None;
        BallNormal.Active = choice.Kind == BallKind.Normal;
        BallSuper.Active = choice.Kind == BallKind.Super;
        ShowChoice();
    }

    void ShowChoice()
    {
        MinusButton.Usable = PlusButton.Usable = AutoButton.Usable = OpenButton.Usable = choice.Kind != BallKind.None;
        AutoText.Text = choice.Way switch
        {
            OpenType.AutoOpen => Lang.MSG("AUTO"),
            OpenType.SpeedOpen => Lang.MSG("SKIP"),
            _ => Digits.Text(choice.Count),
        };
    }

    void ShowGlow() => BallOpenEffect.Active = choice.Held > 0;

    IEnumerator<Wait> ChangeBall()
    {
        BallContainer.Play("Selected");
        yield return Wait.Seconds(HopSeconds);
        ShowBall();
        ShowGlow();
        BallContainer.Play("Enter");
    }
}
