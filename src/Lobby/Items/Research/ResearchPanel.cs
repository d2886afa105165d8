using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.ResearchScript;

namespace Fablemarch.Lobby;

/// <summary>Card for one research: its reward, its requirements, and where the player finds missing things.</summary>
public sealed class ResearchPanel : Screen
{
    /// <summary>
    /// Vertical position of a card whose research is ready (ReadyCardY), and of all other cards (OtherCardY).
    /// </summary>
    const float ReadyCardY = -4, OtherCardY = -34;

    /// <summary>
    /// Vertical position of the price on a card whose research is ready (ReadyPriceY), and on all other cards
    /// (OtherPriceY). The ring with which a lesson highlights the button doesn't reach the higher one.
    /// </summary>
    const float ReadyPriceY = -352, OtherPriceY = -372;

    /// <summary>Seconds for which a card celebrates its reward. Until then, it has no button.</summary>
    const float CelebrationSeconds = 0.8f;

    /// <summary>
    /// Height of the list of requirements: with few of them, which leaves room for a line about where the first missing
    /// thing is found (ShortListHeight), and with many (LongListHeight).
    /// </summary>
    const float ShortListHeight = 131, LongListHeight = 171;

    const int MostConditionsInShortList = 4; // Highest number of requirements that fit into the short list.

    /// <summary>
    /// Number of researched heroes for which a tutorial praises the player (HeroesForPraise), unless his sync rate
    /// (overall progress) is above SyncForPraise.
    /// </summary>
    const int HeroesForPraise = 10, SyncForPraise = 98;

    ResearchScript? researchScript;
    ResearchRequirement? traced;

    /// <summary>
    /// Raised when a research was rewarded or a banner was selected. All cards must be filled again, because the price
    /// was paid.
    /// </summary>
    public static event Action Succeeded = delegate { };

    public required SceneObject Stamp { get; set; }
    public required Label Title { get; set; }
    public required Layout Needs { get; set; }
    public required SceneObject NeedsView { get; set; }
    public required Rect Desc { get; set; }

    /// <summary>Price in gold, chips or super balls, above the button.</summary>
    public required Layout Price { get; set; }

    /// <summary>Gold and chips that the research brings in addition to its main reward.</summary>
    public required Layout Extras { get; set; }

    public required Label DescText { get; set; }
    public required Label Where { get; set; }
    public required SceneObject ResearchButton { get; set; }
    public required SceneObject TraceButton { get; set; }
    public required SceneObject EquipButton { get; set; }
    public required SceneObject CompleteButton { get; set; }
    public required SceneObject ResearchEffect { get; set; }
    public required SceneObject markImage { get; set; }

    /// <summary>Shows a research with its price.</summary>
    /// <param name="isFirst">Whether the card is the first one of the list that can be started. Its button is
    /// highlighted.</param>
    public void SetData(ResearchScript research, bool isFirst)
    {
        researchScript = research;
        Cancel(EndShow);
        ResearchEffect.Active = false;
        foreach (var part in Stamp.Children) part.Active = false;
        // A click shows the description of the reward. Research of this kind has none.
        Stamp.Get<Button>()!.Enabled = research.Kind != KIND.ETC;
        int reward = research.Reward;
        Title.Text = research.Name;
        switch (research.Kind)
        {
            case KIND.MOD: ShowReward("RewardMod", ModScript.GET(reward)!.GetImage()); break;
            case KIND.ITEM: ShowReward("RewardItem", ItemScript.GET(reward)!.GetImage()); break;
            case KIND.HERO: ShowReward("RewardHero", HeroFace.GET_FACE_SPRITE(StageUnitScript.GET(reward)!.template));
                break;
            case KIND.SKIN: ShowReward("RewardSkin", HeroFace.GET_FACE_SPRITE(SkinScript.GET(reward)!.GetFace()));
                break;
            case KIND.BANNER:
                ShowReward("RewardBanner",
                    BannerScript.GET(reward) is { b_i_p_id: > 0 and var back }
                        ? UserBanner.GET_ICON_BACKGROUND_IMAGE(back)
                        : null);
                Stamp.Part<Image>("RewardBanner/Icon").Sprite = UserBanner.GetSymbol(BannerScript.GET(reward));
                break;
            default:
                Stamp.Find(reward > 0 ? "RewardBallSuper" : "RewardNone")!.Active = true;
                Stamp.Part<Label>("RewardBallSuper/Text").Show(reward, Notation.Times);
                break;
        }
        (string Icon, int Amount)[] extras = [("etc/gold_big", research.RewardGold),
            ("etc/chip_big", research.RewardChip)];
        Extras.Show(Array.FindAll(extras, one => one.Amount > 0),
            static (cell, one) =>
                ShowAmount(cell, one.Icon, $"+{one.Amount.ToString("#,##0", Lang.Notation)}", "greenD"));
        UpdateData();
        FirstButtonHighlight.Show(ResearchButton, isFirst);
    }

    public void OnClickResearchStart()
    {
        var research = researchScript!;
        string? refusal = GetRefusal(research);
        if (refusal != null) PopupMessage.MSG_WARNING(null, refusal, modal: true, null);
        else ResearchReward.Request(research.ID, WhileAlive<ResearchReward>(Answered));
    }

    /// <summary>Returns the reason why the player can't get the reward of a research; null if he can.</summary>
    static string? GetRefusal(ResearchScript research)
    {
        int count = 0;
        switch (research.Kind)
        {
            case KIND.MOD: UserData.Instance.GetModCount(research.Reward, out count); break;
            case KIND.ITEM: UserData.Instance.GetItemCount(research.Reward, out count); break;
            case KIND.HERO when research.IsComplete(): return Lang.ERROR_MSG(ErrorCode.HeroOwned);
            case KIND.SKIN:
                var wearer = HeroData.GET(SkinScript.GET(research.Reward)!.HeroID);
                return wearer is { IsOwn: true } ? null : Lang.MSG("RESEARCH_SKIN_ERROR");
        }
        return count >= UIDefine.ITEM_HAVE_MAX ? Lang.MSG("RESEARCH_COUNT_OVER") : null;
    }

    /// <summary>Shows a message about where the player finds the first missing thing.</summary>
    public void OnClickResearchTrace()
    {
        if (traced is { } need)
            PopupMessage.MSG(null, need.Drop == null ? "" : need.Name,
                need.Drop?.GetObtainPath(horizontal: false) ?? Lang.MSG($"RESEARCH_CONDITION_{need.Trace}"),
                modal: true, null);
    }

    /// <summary>
    /// Switches between the requirements and a description of the reward. If the reward is a hero or a skin, its page
    /// in the hero book opens instead.
    /// </summary>
    public void OnClickReward()
    {
        var research = researchScript!;
        if (research.Kind is KIND.HERO or KIND.SKIN)
        {
            var skin = research.Kind == KIND.SKIN ? SkinScript.GET(research.Reward) : null;
            UIViewManager.Instance.PushView(View.book,
                BookView.BuildInitData(skin?.HeroID ?? research.Reward, showCommentView: true, skin?.ID ?? 0));
            return;
        }
        string about = research.Kind switch
        {
            KIND.MOD => ModScript.GET(research.Reward)!.GetBuffStrings(),
            KIND.ITEM => ItemScript.GET(research.Reward)!.GetAbilityText(separation: false),
            KIND.BANNER => BannerScript.GET(research.Reward)!.info_desc,
            _ => "",
        };
        if (about == "") return;
        ShowDescription(DescText.Object.Active ? "" : about);
        if (research.Kind == KIND.BANNER && DescText.Object.Active)
            BannerIdInfo.Request(research.Reward, WhileAlive((BannerIdInfo reply) => Boast(research, reply)));
    }

    public void OnClickEquip() => BannerChange.Request(researchScript!.Reward, WhileAlive((BannerChange reply) =>
    {
        if (reply.IsSucceed()) Succeeded();
    }));

    /// <summary>
    /// Adds the information about the player that the banner would show, such as a date or a number of battles, to the
    /// description. Does nothing if the card shows another research by now.
    /// </summary>
    void Boast(ResearchScript research, BannerIdInfo reply)
    {
        if (researchScript != research || !DescText.Object.Active || !reply.IsSucceed()
            || reply.banner.Split(';') is not [_, _, _, var value, ..])
        {
            return;
        }
        var banner = BannerScript.GET(research.Reward)!;
        DescText.Text = $"{banner.info_desc}\n<color=violetD>{banner.ConvertInfo(value)}</color>";
    }

    void ShowReward(string part, Sprite? picture)
    {
        Stamp.Find(part)!.Active = true;
        Stamp.Get<Image>(part)!.Sprite = picture;
    }

    void ShowDescription(string about)
    {
        (DescText.Object.Active, NeedsView.Active) = (about != "", about == "");
        DescText.Text = about;
    }

    void UpdateData()
    {
        var research = researchScript!;
        bool isDone = research.IsComplete();
        // Missing things come first.
        var needs = research.Requirements.All.Select(requirement => ResearchRequirement.Of(research, requirement))
            .OrderBy(need => need.IsMet)
            .ToList();
        var conditions = needs.FindAll(need => need.Coin == "");
        ShowNeeds(conditions, price: needs.FindAll(need => need.Coin != ""), isDone);
        ShowDescription("");

        var missing = needs.Find(need => !need.IsMet);
        bool isReady = !isDone && missing == null, isBanner = isDone && research.Kind == KIND.BANNER;
        bool isFlying = isBanner && UserData.Instance.Banner == research.Reward;
        Where.Text = "";
        if (!isDone && missing != null && conditions.Count <= MostConditionsInShortList)
            Where.Text = Lang.MSG($"RESEARCH_CONDITION_{missing.Trace}");
        // A finished banner can be used, whether or not its price could be paid again.
        else if (research.Kind == KIND.BANNER && (isDone || missing == null) && !isFlying)
            Where.Text = Lang.MSG("BANNER_USE");
        // The button tells where a missing thing is found. Without one, it tells about the first missing requirement,
        // unless the card already does.
        traced = needs.Find(need => !need.IsMet && need.Drop != null) ?? (Where.Text == "" ? missing : null);
        TraceButton.Active = !isDone && traced != null;
        EquipButton.Active = isBanner && !isFlying;
        CompleteButton.Active = isDone && (!isBanner || isFlying);
        CompleteButton.Part<Label>("Text").Text = Lang.MSG(isFlying ? "EQUIP_ON" : "RESEARCH_COMPLETE");
        ShowReady(isReady);
    }

    /// <summary>Shows the requirements and the price. Those of a finished research count as met.</summary>
    void ShowNeeds(List<ResearchRequirement> conditions, List<ResearchRequirement> price, bool isDone)
    {
        Desc.Size =
            Desc.Size with { Y = conditions.Count > MostConditionsInShortList ? LongListHeight : ShortListHeight };
        // A finished research shows what it has used up as done, and not as missing again.
        if (isDone)
            conditions = conditions.ConvertAll(static need => need with { IsMet = true, Count = "", Drop = null });
        Needs.Show(conditions, ShowNeed);
        Price.Show(isDone ? [] : price,
            static (cell, coin) => ShowAmount(cell, coin.Coin, coin.Count, coin.IsMet ? "ink" : "red"));
    }

    /// <summary>Highlights the card if the player can get the reward now.</summary>
    void ShowReady(bool isReady)
    {
        (ResearchButton.Active, markImage.Active) = (isReady, isReady);
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isReady ? "panel/card_on" : "panel/card");
        Object.Get<Rect>()!.Offset = Object.Get<Rect>()!.Offset with { Y = isReady ? ReadyCardY : OtherCardY };
        Price.Rect.Offset = Price.Rect.Offset with { Y = isReady ? ReadyPriceY : OtherPriceY };
    }

    static void ShowAmount(SceneObject cell, string icon, string amount, string color)
    {
        cell.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(icon);
        cell.Part<Label>("Amount").Text = amount;
        cell.Part<Label>("Amount").Color = Engine.Interface.Get(Loop.Current).Palette[color];
    }

    static void ShowNeed(SceneObject row, ResearchRequirement need)
    {
        (row.Part("Met").Active, row.Part("Open").Active) = (need.IsMet, !need.IsMet);
        row.Part<Label>("Name").Text = need.IsUsedUp ? Lang.Format("RESEARCH_USES_UP", need.Name) : need.Name;
        var count = row.Part<Label>("Count");
        count.Text = need.Count;
        string color = need.IsUsedUp ? "ink" : "greenD";
        count.Color = Engine.Interface.Get(Loop.Current).Palette[need.IsMet ? color : "redD"];
    }

    /// <summary>Handles the server's answer. The card may show another research by now.</summary>
    void Answered(ResearchReward reply)
    {
        if (!reply.IsSucceed()) return;
        Succeeded();
        SoundManager.instance.PlayUISound(SoundManager.UISound.research_item);
        if (researchScript!.ID == reply.research_id) Celebrate();
        var research = ResearchScript.GET(reply.research_id)!;
        if (research.TutorialID > 0)
            RevealQueue.WhenDone(() => TutorialManager.Instance.goTutorialIndex(research.TutorialID));
        bool isTenth = research.Kind == KIND.HERO
            && GET_LIST(KIND.HERO).Count(other => UserRecord.Instance.IsCompleteResearch(other.ID)) == HeroesForPraise;
        if (isTenth && UserData.Instance.GetSyncRate(UserData.Instance.Exp) <= SyncForPraise)
            RevealQueue.WhenDone(static () =>
                TutorialManager.Instance.Want(TutorialScript.SORT.GUIDE_RESEARCH_HERO_COMPELTE));
    }

    /// <summary>
    /// Shows that the reward is the player's. All other cards can be pressed meanwhile, but this one has no button: an
    /// impatient second click would pay again for research that can be repeated, or press the button that takes its
    /// place.
    /// </summary>
    void Celebrate()
    {
        ResearchEffect.Active = true;
        ResearchButton.Active = TraceButton.Active = EquipButton.Active = false;
        After(CelebrationSeconds, EndShow);
    }

    void EndShow()
    {
        ResearchEffect.Active = false;
        string about = DescText.Object.Active ? DescText.Text : "";
        UpdateData();
        ShowDescription(about); // UpdateData has closed the description, which the player may be reading.
    }

    internal static void ResetStatics() => Succeeded = delegate { };
}
