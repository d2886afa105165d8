/*
 * Keeps one UpgradePlan for the hero on show and turns it into an order. SetData creates the plan,
 * and until then the buttons do nothing. The level and overclock buttons change it in place
 * through ChangePlan, which then redraws the panel with Refresh. OnClickApply hands an ordinary
 * upgrade to HeroUpgradeQueue and an overclock to HeroBook.Overclock. After either, planning
 * starts again from the hero's actual levels, unless an upgrade has brought him to the point where
 * only overclocks remain; then the panel closes.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel for upgrading a hero. The player plans the new levels, sees the price and the effect, and pays once.
/// </summary>
public sealed class HeroUpgradePanel : Screen, IRepeatPress
{
    public required SceneObject UpgradeUI { get; set; }
    public required SceneObject OverclockUI { get; set; }
    public required Button Apply { get; set; }

    [NotCopied]
    public UpgradePlan? Plan { get; private set; }

    HeroBookView HeroBook => Object.GetAbove<HeroBookView>()!;

    /// <summary>
    /// Whether an overclock can begin now: none is running, and the last one, perhaps of another hero, was long enough
    /// ago.
    /// </summary>
    bool CanOverclock => HeroBook.Overclock.Hero == null && HeroOverclock.IsReady;

    /// <summary>Returns whether the player can pay for a plan. If not, a message says what is missing.</summary>
    internal static bool CanPay(UpgradePlan plan)
    {
        var queue = HeroUpgradeQueue.Instance;
        // Gold and chips of orders still in the queue count as spent. With 1000 gold, 300 of it in
        // the queue, a plan for 800 fails because only 700 is left; the message then gets the full
        // 800, not the missing 100.
        int gold = plan.Gold > UserData.Instance.Gold - queue.Gold ? plan.Gold : 0,
            chip = plan.Chip > UserData.Instance.Chip - queue.Chip ? plan.Chip : 0;
        if (gold + chip > 0) PopupMessage.NOT_ENOUGH_GOLD_CHIP(gold, chip);
        return gold + chip == 0;
    }

    /// <summary>
    /// Discards the previous plan, even one for the same hero, so levels that were planned but not
    /// ordered are lost unless the caller restores them as KeepPlanning does.
    /// </summary>
    public void SetData(HeroData hero)
    {
        Plan = new(hero);
        Refresh(Plan);
    }

    public void OnClickRankUp() => ChangePlan(plan => plan.RaiseRank(1), ofRank: true);

    public void OnClickRankDown() => ChangePlan(plan => plan.RaiseRank(-1), ofRank: true);

    public void OnClickTechUp() => ChangePlan(plan => plan.RaiseTech(1), ofRank: false);

    public void OnClickTechDown() => ChangePlan(plan => plan.RaiseTech(-1), ofRank: false);

    public void OnClickRankOverclock() => ChangePlan(plan => plan.Overclock(ofRank: true), ofRank: true);

    public void OnClickTechOverclock() => ChangePlan(plan => plan.Overclock(ofRank: false), ofRank: false);

    public void OnClickApply()
    {
        // CanPay comes last because it can open a message. An unchanged plan or a hero with a
        // pending order ends here silently.
        if (Plan is not { IsChange: true } plan || IsOrdered(plan.Hero) || !CanPay(plan)) return;
        if (!plan.IsOverclock) Upgrade(plan);
        else if (CanOverclock) HeroBook.Overclock.Begin(plan, HeroBook.HeroViewer, () => SetData(plan.Hero));
    }

    public void OnClickCancel() => HeroBook.CloseSubPanel();

    void IRepeatPress.OnHold(Pointer pointer)
    {
        // This runs for single presses as well as repeated ones; int.MaxValue lifts the price
        // limit for a single press.
        if (Plan is not { } plan) return;
        // While a button is held, it stops at the last level that the player can pay. A single press goes further, to
        // show the price.
        var (gold, chip) = pointer.IsRepeating
            ? (UserData.Instance.Gold, UserData.Instance.Chip)
            : (int.MaxValue, int.MaxValue);
        // The button is found by where the press began, and its object name selects the action.
        // Renaming a button in the scene therefore disables it here without an error.
        switch (Interface.At(pointer.From)?.GetAbove<Button>()?.Object.Name)
        {
            case "RankUp" when plan.NextGold <= gold: OnClickRankUp(); break;
            case "RankDown": OnClickRankDown(); break;
            case "TechUp" when plan.NextChip <= chip: OnClickTechUp(); break;
            case "TechDown": OnClickTechDown(); break;
        }
    }

    protected override void OnFrame()
    {
        if (Plan is not { } plan) return;
        // Checked in each frame, because the queue and the overclock can change without a call to
        // this panel.
        Apply.Usable = plan.IsChange && !IsOrdered(plan.Hero) && (!plan.IsOverclock || CanOverclock);
    }

    static bool IsOrdered(HeroData hero) => HeroUpgradeQueue.Instance.Has(hero);

    void Upgrade(UpgradePlan plan)
    {
        var hero = plan.Hero;
        // The levels before the order are kept for the callback, which compares them with the
        // hero's new ones to find what he has gained.
        var (rank, tech) = (hero.Rank, hero.Tech);
        HeroUpgradeQueue.Instance.Add(hero, plan.Rank, plan.Tech, isDone =>
        {
            // The answer may arrive after the panel was closed or another hero was chosen. The
            // heroes are compared, not the plans, because the player may have planned further in
            // the meantime.
            if (!isDone || Destroyed || !Object.ActiveInScene || Plan?.Hero != hero) return;
            if (hero.Rank > rank) UpgradeUI.Part<TweenPlayer>("RankLevel").Play("on");
            if (hero.Tech > tech) UpgradeUI.Part<TweenPlayer>("TechLevel").Play("on");
            bool isLast = new UpgradePlan(hero).IsOverclock; // From here on, levels rise only by overclocks.
            if (!isLast) KeepPlanning(hero, Plan);
            ShowGains(hero, rank, tech);
            Start(HeroBook.HeroViewer.ShowUpgradeSucceed(isLast ? HeroBook.CloseSubPanel : null));
        });
    }

    /// <summary>Begins a new plan with the levels that the player has added while the server was asked.</summary>
    void KeepPlanning(HeroData hero, UpgradePlan before)
    {
        // SetData replaces Plan, so the old plan has to come in as a parameter. If rank 10 was
        // ordered and the player has since gone on to 12, the new plan starts at 10 and is raised
        // by 2. The second Refresh is needed because SetData has drawn the panel without these
        // levels.
        SetData(hero);
        Plan!.RaiseRank(before.Rank - hero.Rank);
        Plan.RaiseTech(before.Tech - hero.Tech);
        Refresh(Plan);
    }

    /// <summary>Shows what an upgrade has unlocked: a skill, a mod slot or a medal.</summary>
    void ShowGains(HeroData hero, int rank, int tech)
    {
        int learned = HeroSkillPanel.LearnedBetween(rank, hero.Rank);
        if (learned > 0) HeroBook.HeroInfoPanels.ShowNewSkill(learned);
        int medal = Hero3DViewer.GradeOf(hero.Rank, hero.Tech);
        if (medal > Hero3DViewer.GradeOf(rank, tech))
            HeroBook.HeroViewer.Say(Lang.Format("HERO_MEDAL", Hero3DViewer.Medals[medal]));
        // Finds the highest mod slot that was closed at the old tech and is open at the new one.
        // If slots 1 and 2 open together, 2 is offered. The result 0 means none, so slot 0 is
        // never offered.
        int place = Enumerable.Range(0, EquipmentRules.ModSlots).LastOrDefault(one =>
            !EquipmentRules.IsOpen(one, tech) && EquipmentRules.IsOpen(one, hero.Tech));
        if (place > 0) HeroBook.OfferPlace(place);
    }

    void ChangePlan(Action<UpgradePlan> change, bool ofRank)
    {
        // The plan stays fixed while an overclock is running, whichever hero it belongs to.
        if (Plan is not { } plan || HeroBook.Overclock.Hero != null) return;
        SoundManager.instance.PlayUISound(SoundManager.UISound.button_touch);
        change(plan);
        Refresh(plan);
        // Turns the information pages to the one that the change affects: the main page for rank,
        // the abilities for tech.
        if (ofRank) HeroBook.HeroInfoPanels.OnClickMainPanel();
        else HeroBook.HeroInfoPanels.OnClickAbilityPanel();
    }

    void Refresh(UpgradePlan plan)
    {
        (UpgradeUI.Active, OverclockUI.Active) = (!plan.IsOverclock, plan.IsOverclock);
        Apply.Object.Part<Label>("Line/Label").Text = Lang.MSG(plan.IsOverclock ? "OVERCLOCK" : "UPGRADE");
        Apply.Object.Part<Image>("Line/Icon").Sprite =
            Resources.Load<Sprite>(plan.IsOverclock ? "nav/overclock" : "nav/upgrade");
        // Both pages need parts named RankLevel and TechLevel, since the same code fills them.
        var page = plan.IsOverclock ? OverclockUI : UpgradeUI;
        ShowLevel(page, "RankLevel", plan.Rank, plan.ChangesRank);
        ShowLevel(page, "TechLevel", plan.Tech, plan.ChangesTech);
        if (plan.IsOverclock) ShowOverclock(plan);
        else ShowUpgrade(plan);
    }

    void ShowUpgrade(UpgradePlan plan)
    {
        // The first slot still closed at the planned tech. The result is 0 when all are open, and
        // the title then names no next level.
        int next = Enumerable.Range(0, EquipmentRules.ModSlots)
            .FirstOrDefault(place => !EquipmentRules.IsOpen(place, plan.Tech));
        UpgradeUI.Part<Label>("TechName").Text = next == 0
            ? Lang.MSG("HERO_TECH")
            : Lang.Format("HERO_TECH_NEXT", next * EquipmentRules.TechForPlace);
        ShowPrice(UpgradeUI, "RankPrice/GoldText", plan.Gold, UserData.Instance.Gold);
        ShowPrice(UpgradeUI, "TechPrice/ChipText", plan.Chip, UserData.Instance.Chip);
    }

    void ShowOverclock(UpgradePlan plan)
    {
        // An overclock has a single price line. The label called GoldText also shows chips, and
        // the icon below tells which is meant.
        if (plan.ChangesTech) ShowPrice(OverclockUI, "Price/GoldText", plan.Chip, UserData.Instance.Chip);
        else ShowPrice(OverclockUI, "Price/GoldText", plan.Gold, UserData.Instance.Gold);
        OverclockUI.Part<Image>("Price/Icon").Sprite =
            Resources.Load<Sprite>(plan.ChangesTech ? "etc/chip_big" : "etc/gold_big");
        // The chances start from the hero's actual levels, not the planned ones.
        ShowChance("Rank", plan.Hero.Rank, plan.ChangesRank, plan.Repeats);
        ShowChance("Tech", plan.Hero.Tech, plan.ChangesTech, plan.Repeats);
        HeroBook.Object.Part<Label>("Luck").Text =
            plan.Repeats > 0 ? Lang.Format("HERO_OVERCLOCK_SERIES", plan.Repeats) : Lang.MSG("HERO_OVERCLOCK_DESC");
    }

    void ShowLevel(SceneObject page, string part, int level, bool isNew)
    {
        var label = page.Get<Label>(part)!;
        label.Show(level);
        label.Color = Interface.Palette[isNew ? "greenL" : "cream"];
    }

    void ShowPrice(SceneObject page, string part, int price, int owned)
    {
        var label = page.Get<Label>(part)!;
        // Hides the whole price line, with all that shares the label's parent, while the price is
        // 0.
        label.Object.Parent!.Active = price > 0;
        label.Show(price, "#,##0");
        label.Color = Interface.Palette[price > owned ? "redL" : "cream"];
    }

    /// <summary>Shows the chance of an overclock, and how often it is repeated by itself.</summary>
    /// <param name="side">"Rank" or "Tech".</param>
    void ShowChance(string side, int level, bool isChosen, int repeats)
    {
        var odds = OverclockUI.Part<Label>($"{side}PercentText");
        // The chance belongs to the level to be reached: at level 10 it is that of 11.
        odds.Text = UpgradePlan.ChanceOf(level + 1);
        odds.Color = Interface.Palette[isChosen ? "amberL" : "tan"];
        OverclockUI.Part<Button>($"{side}Overclock").Usable = level < UpgradeCosts.HighestLevel;
        var auto = OverclockUI.Part($"Auto{side}OverclockPanel");
        auto.Active = isChosen;
        var words = auto.Part<Label>("Label");
        words.Text = repeats > 0 ? $"+{repeats} {Lang.MSG("AUTO")}" : Lang.MSG("AUTO");
        words.Color = Interface.Palette[repeats > 0 ? "legendary" : "tan"];
    }
}
