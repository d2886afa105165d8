/*
 * Lets the player select unowned entries of today's hero and sends them as one purchase. Open
 * loads the entries and preselects some, a tap on a cell changes heroFaceSelected and redraws the
 * list, and Buy sends the request. OnClickPurchaseForTodayHero reaches Buy without the panel and
 * therefore loads the entries itself. Both paths compare the price with the player's super balls
 * before Buy, while isBuying blocks a second request until the reply arrives or the panel is
 * hidden.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Panel where the player buys today's hero, his skins, or several of them together.</summary>
public sealed class TodayHeroDetailPanel : Screen
{
    readonly HashSet<TodayHeroOffer> heroFaceSelected = [];
    List<TodayHeroOffer> entries = [];
    bool isBuying;

    public required Portrait Hero { get; set; }
    public required Image Stand { get; set; }
    public required Label Name { get; set; }
    public required Label TodayHeroTopRank { get; set; }
    public required Layout TodayHeroSkinListConetnt { get; set; }
    public required Label TodayHeroAllPrice { get; set; }
    public required Button TodayHeroBuyButton { get; set; }

    /// <summary>Called when the player has bought something.</summary>
    [NotCopied]
    public Action Bought { get; set; } = () => { };

    int Total => heroFaceSelected.Sum(entry => entry.Price);

    /// <summary>Opens the panel with all entries of today's hero.</summary>
    /// <param name="looked">Position of the entry that the player was looking at. It is selected, together with the
    /// hero.</param>
    public void Open(int looked)
    {
        entries = TodayHeroOffer.Today();
        if (entries.Count == 0) return;
        heroFaceSelected.Clear();
        // Position 0 is the hero. With looked = 2, an unowned hero and an unowned skin at 2 are
        // both selected; if the hero is owned, only the skin is.
        foreach (var (place, entry) in entries.Index())
            if (!entry.IsOwned && (place == 0 || place == looked)) heroFaceSelected.Add(entry);
        var hero = entries[0].Hero;
        Stand.Sprite = Resources.Load<Sprite>($"icons/race/floor_{(int)hero.UNIT_SCRIPT.race}");
        Name.Text = hero.GetName(isUnitName: true);
        // Emptied first, so the rank of an earlier hero doesn't stay visible until the reply below
        // arrives.
        TodayHeroTopRank.Text = "";
        Hero.Figure = entries[looked].Figure;
        Object.Active = true;
        ShowEntries();
        Game.Net.Http.HeroRecord.Request(WhileAlive(() =>
            TodayHeroTopRank.Text = hero.GetTopRankRecordText()
                .Replace(UIColor.GetColorHex(UIColor.Color.YELLOW), "redD", StringComparison.Ordinal).TrimEnd()));
    }

    public void OnClickHeroTopRank() =>
        UIViewManager.Instance.PushView(View.book,
            BookView.BuildInitData(entries[0].Hero.ID, showCommentView: true, 0));

    public void OnClickBuyTodayHero()
    {
        // A skin needs its hero, either owned already or selected too. A total equal to the
        // player's super balls is still accepted. With an owned hero and nothing selected, the
        // total is 0 and nothing is sent.
        if (!entries[0].IsOwned && !heroFaceSelected.Contains(entries[0]))
            PopupMessage.MSG_WARNING(null, Lang.MSG("TODAY_HERO_BUY_ERROR"), true, null);
        else if (Total > UserData.Instance.BallSuper)
            PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.TooFewBallSuper), true, null);
        else if (Total > 0) Buy(entries.Where(entry => entry.Skin != null && heroFaceSelected.Contains(entry)));
    }

    /// <summary>Buys only the hero, without opening the panel.</summary>
    public void OnClickPurchaseForTodayHero()
    {
        if (!TopPanel.Instance.CheckStandardTime(notice: true)) return;
        entries = TodayHeroOffer.Today();
        // Matches only a list whose first entry, the hero, is unowned; an empty list or an owned
        // hero gets the message instead.
        if (entries is not [{ IsOwned: false } guest, ..])
            PopupMessage.MSG(null, "", Lang.MSG("RELAYSTATION_TODAY_INVALID"), modal: true, null);
        else if (guest.Price > UserData.Instance.BallSuper)
            PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.TooFewBallSuper), true, null);
        else PopupMessage.QUESTION(null, "", Lang.Format("TODAY_HERO_BUY_QUESTION", guest.Name),
            UIDefine.TEXT_WITH_COUNT(Lang.MSG("BALL_SUPER"), guest.Price), modal: true, () => Buy([]), null);
    }

    public void Leave() => Object.Active = false;

    protected override void OnCreate() => Object.Add<Popup>();

    protected override void OnHide() => isBuying = false;

    static string DescribePurchase(TodayHeroPurchase reply)
    {
        // An ID without a SkinScript gives null here and is left out of the text.
        var names = reply.Skins.Select(id => SkinScript.GET(id)?.GetNameWithColor());
        return $"{Lang.MSG("RELAYSTATION_TODAY_SUCCEED")}\n{string.Join(Lang.GET_COMMA_WITH_SPACE(), names.Where(name => name != null))}";
    }

    /// <summary>Sends the purchase. Does nothing while an earlier purchase is waiting for its reply.</summary>
    void Buy(IEnumerable<TodayHeroOffer> skins)
    {
        if (isBuying || !TopPanel.Instance.CheckStandardTime(notice: true)) return;
        isBuying = true;
        ShowTotal();
        // The hero's ID is sent in any case, and the skins follow as IDs joined by commas. When
        // only the hero is bought, that list has no IDs.
        TodayHeroPurchase.Request(entries[0].Hero.ID, string.Join(',', skins.Select(entry => entry.Skin!.ID)),
            WhileAlive((TodayHeroPurchase reply) =>
            {
                // Released before the check for success, so the player can try again after a
                // refused purchase.
                isBuying = false;
                ShowTotal();
                if (!reply.IsSucceed()) return;
                // The new hero is shown first. That animation doesn't mention his skins.
                if (reply.Skins.Length > 0)
                    RevealQueue.WhenDone(() => PopupMessage.MSG(null, "", DescribePurchase(reply), modal: true, null));
                Object.Active = false;
                Bought();
            }));
    }

    void ShowEntries()
    {
        TodayHeroSkinListConetnt.Show(entries, (cell, entry) =>
        {
            bool isOwned = entry.IsOwned;
            cell.Part<Image>("Cell").Sprite =
                Resources.Load<Sprite>($"cell/portrait_{(int)entry.Hero.UNIT_SCRIPT.race}");
            cell.Part<Image>("Cell/Face").Sprite = HeroFace.GET_FACE_SPRITE(entry.Figure);
            cell.Part("Border").Active = heroFaceSelected.Contains(entry);
            cell.GetOrAdd<Group>().Alpha = isOwned ? 0.6f : 1;
            (cell.Part("Price").Active, cell.Part("Own").Active) = (!isOwned, isOwned);
            cell.Part<Label>("Price/Text").Text = Digits.Text(entry.Price);
            // The button is unusable for owned entries, which together with the check in Open
            // keeps them out of the total.
            var button = cell.Get<Button>()!;
            (button.Usable, button.Tapped) = (!isOwned, () => OnClickTodayHeroFace(entry));
        });
        ShowTotal();
    }

    void OnClickTodayHeroFace(TodayHeroOffer entry)
    {
        // Deselecting moves the preview to the last entry still selected in list order, or to the
        // hero if none is. With 0, 1 and 3 selected, a tap on 3 shows 1.
        if (heroFaceSelected.Remove(entry)) entry = entries.FindLast(heroFaceSelected.Contains) ?? entries[0];
        else heroFaceSelected.Add(entry);
        Hero.Figure = entry.Figure;
        ShowEntries();
    }

    void ShowTotal()
    {
        TodayHeroAllPrice.Text = Digits.Text(Total);
        // Depends on isBuying, so Buy calls this method after each change of the flag.
        TodayHeroBuyButton.Usable = Total > 0 && !isBuying;
    }
}
