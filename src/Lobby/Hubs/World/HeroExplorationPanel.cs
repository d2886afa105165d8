using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Panel of one hero: starts his exploration, shows the time left, and takes the reward.</summary>
public sealed class HeroExplorationPanel : Screen
{
    /// <summary>Pages of the panel, in the order of <see cref="DownPanels"/>.</summary>
    public enum EXPLORATION_PANEL_KIND { DEFAULT, EXPLORATION_QUESTION, ON, CANCEL_QUESTION, REWARD }

    /// <summary>Hours of a short exploration and of a long one.</summary>
    static readonly IReadOnlyList<int> lengths = [1, 8];

    HeroData? hero;
    int selectedDistance;
    int shownSecond;
    EXPLORATION_PANEL_KIND kind;

    /// <summary>Plays the animations that move the whole panel, for example when it is removed.</summary>
    public TweenPlayer Tag => Object.Get<TweenPlayer>()!;
    public required Image Window { get; set; }
    public required Portrait HeroImage { get; set; }
    public required Label HeroName { get; set; }
    public required SceneObject DownPanels { get; set; }

    /// <summary>Question whether to send the hero off, with the price.</summary>
    public required Label Offer { get; set; }

    public required SceneObject Short { get; set; }
    public required SceneObject Long { get; set; }
    public required Label TimeText { get; set; }

    /// <summary>Called when a hero has started an exploration or come back.</summary>
    public Action UpdateEvent { get; set; } = () => { };

    /// <summary>Called with the hero's ID when the panel is no longer needed.</summary>
    public Action<int> RemoveEvent { get; set; } = _ => { };

    int Slot =>
        Enumerable.Range(0, HeroData.EXPLORATION_MAX)
            .FirstOrDefault(slot => HeroData.GET_EXPLORATION_HERO(slot) == hero?.ID, -1);

    public void SetData(HeroData hero)
    {
        this.hero = hero;
        Window.Sprite = Resources.Load<Sprite>($"cell/portrait_{(int)hero.UNIT_SCRIPT.race}");
        HeroImage.Figure = hero.GetFace();
        HeroName.Text = UIColor.OnDark(hero.GetName());
        Follow();
    }

    public void OnClickShort() => Choose(lengths[0]);

    public void OnClickLong() => Choose(lengths[1]);

    /// <summary>
    /// Starts the exploration. On a new day its price may be another one, because events begin and end at midnight.
    /// </summary>
    public void OnClickStartOKButton()
    {
        if (TopPanel.IsToday()) Ask(selectedDistance);
    }

    public void OnClickStartCancelButton() => Show(EXPLORATION_PANEL_KIND.DEFAULT);

    public void OnClickStopButton() => Show(EXPLORATION_PANEL_KIND.CANCEL_QUESTION);

    public void OnClickStopOKButton() => Ask(0);

    public void OnClickStopCancelButton() => Follow();

    public void OnClickRewardButton()
    {
        int slot = Slot;
        if (slot < 0) return;
        int explorer = hero!.ID;
        HeroExplorationEnd.Request(slot + 1, WhileAlive((HeroExplorationEnd reply) =>
        {
            if (!reply.IsSucceed()) return;
            ExplorationRewardReveal.Reveal(reply);
            UpdateEvent();
            RemoveEvent(explorer);
        }));
    }

    protected override void OnFrame()
    {
        int slot = Slot;
        if (slot < 0 || !DownPanels.Children[(int)EXPLORATION_PANEL_KIND.ON].Active) return;
        double left = HeroData.GET_EXPLORATION_REMAIN_TIME(slot);
        if (left <= 0) Follow();
        else if (shownSecond != (int)left)
            TimeText.Text = Lang.Format("HERO_WORK_EXPLORATION_NOTICE",
                UIDefine.COUNTDOWN_STRING(shownSecond = (int)left, addText: false, onlyDay: false));
    }

    /// <summary>
    /// Shows the page of the panel that fits the hero's current state: at home, exploring, or back with a reward.
    /// </summary>
    void Follow()
    {
        if (!hero!.IsWork()) Show(EXPLORATION_PANEL_KIND.DEFAULT);
        else if (HeroData.GET_EXPLORATION_REMAIN_TIME(Slot) > 0) Show(EXPLORATION_PANEL_KIND.ON);
        else Show(EXPLORATION_PANEL_KIND.REWARD);
    }

    void Show(EXPLORATION_PANEL_KIND kind)
    {
        (this.kind, shownSecond) = (kind, -1);
        bool isQuestion = kind is EXPLORATION_PANEL_KIND.EXPLORATION_QUESTION or EXPLORATION_PANEL_KIND.CANCEL_QUESTION;
        // A question lies over the hero's picture, so the page that has led to it stays visible.
        for (int i = 0; i < DownPanels.Children.Count; i++)
            DownPanels.Children[i].Active = i == (int)kind || (isQuestion && i == (int)kind - 1);
        Tag.Play(kind == EXPLORATION_PANEL_KIND.REWARD ? "swing" : "rest");
        ShowWay(Short, "RAMBLE_SHORT", lengths[0]);
        ShowWay(Long, "RAMBLE_LONG", lengths[1]);
    }

    static void ShowWay(SceneObject way, string name, int hours)
    {
        way.Part<Label>("Label").Text = Lang.Format(name, Lang.Format("TIME", hours));
        int price = PriceOf(hours);
        bool isEnough = UserData.Instance.Gold >= price;
        way.Part<Label>("Price").Show(price, "#,##0");
        way.Part<Label>("Price").Color = Interface.Get(Loop.Current).Palette[isEnough ? "ink" : "redD"];
        way.Get<Button>()!.Usable = isEnough;
    }

    /// <summary>Price of an exploration in gold.</summary>
    internal static int PriceOf(int hours) =>
        hours
        * (EventRecord.Instance.CheckEventTime(EVENT_KIND.TRESURE_HUNT)
            ? HeroExplorationStart.C_EVENT_GOLD
            : HeroExplorationStart.C_GOLD);

    void Choose(int hours)
    {
        selectedDistance = hours;
        Offer.Text = Lang.Format("RAMBLE_QUESTION", Lang.Format("TIME", hours), PriceOf(hours));
        if (LineupManager.Instance.IsLineup(hero!.ID, useSlot: false))
            PopupMessage.MSG(null, "", Lang.MSG("HERO_WORK_EXPLORATION_LINEUP"), modal: true, null);
        else Show(EXPLORATION_PANEL_KIND.EXPLORATION_QUESTION);
    }

    /// <summary>Asks the server to start an exploration or to end it early.</summary>
    /// <param name="hours">Duration in hours. 0 calls the hero back; the gold for the exploration is lost.</param>
    void Ask(int hours)
    {
        int id = hero!.ID;
        HeroExplorationStart.Request(id, hours, PriceOf(hours), WhileAlive((HeroExplorationStart reply) =>
        {
            if (!reply.IsSucceed())
            {
                Follow();
                return;
            }
            UpdateEvent();
            if (hours == 0) RemoveEvent(id);
            else Follow();
        }));
    }
}
