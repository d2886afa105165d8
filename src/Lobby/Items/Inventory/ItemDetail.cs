namespace Fablemarch.Lobby;

/// <summary>Details of an item.</summary>
public sealed class ItemDetail : EquipmentDetail
{
    ItemScript? selected;

    public required ItemPanel TargetItemPanel { get; set; }

    /// <summary>
    /// Heroes who can use the item. In the lobby, a touch on one of the player's own heroes opens the hero screen, and
    /// a touch on another one his page in the book.
    /// </summary>
    public required Layout HeroListGroup { get; set; }

    /// <summary>Called before the hero screen opens, to close the panel that shows the details.</summary>
    public Action Leaving { get; set; } = static () => { };

    protected override bool IsOwned =>
        UserData.Instance.GetItemCount(selected!.ID, out _)
        || HeroData.HEROES_LIST.Any(hero => hero.IsOwn && hero.Item == selected);

    protected override string Effect => selected!.GetExplainedAbility();

    protected override string ObtainPath => UIColor.OnPaper(selected!.Drop!.GetObtainPath(horizontal: false));

    /// <summary>Describes an item.</summary>
    /// <param name="id">ID of the item; 0 for none.</param>
    public void SetData(int id)
    {
        selected = ItemScript.GET(id);
        TargetItemPanel.Object.Active = selected != null;
        if (selected != null) TargetItemPanel.SetData(ItemPanel.TYPE.NAME, id, isForEquip: false);
        Show(selected?.ID ?? 0, () => selected!.GetDesc());
    }

    public override void OnClickHero()
    {
        ShowTab(HeroButton, "");
        HeroListGroup.Object.Active = true;
        ShowHeroes(HeroListGroup, selected!, UIViewManager.IsOpen ? OpenHero : null);
    }

    /// <summary>Shows the faces of the heroes who can use an item, the player's own heroes first.</summary>
    /// <param name="open">Called with the ID of a hero when he is touched. Null if a touch does nothing.</param>
    internal static void ShowHeroes(Layout list, ItemScript item, Action<int>? open)
    {
        int[] heroes = [.. ItemKindScript.GET(item.KindID)!.LinkedHeroes.OrderByDescending(hero =>
            HeroData.GET(hero)?.IsOwn)];
        list.Show(heroes, (cell, id) =>
        {
            var (face, hero) = (cell.Get<HeroFace>()!, HeroData.GET(id) ?? new HeroData(id, 0, 0));
            face.SetData(hero);
            face.SetGrayscale(!hero.IsOwn);
            face.Deselected();
            cell.Get<Button>()!.Usable = open != null;
            face.SetClickAction(() => open?.Invoke(id));
        });
    }

    public override void OnClickChattingInfo() =>
        ChattingPopupManager.AskToShare(selected!.GetNameWithColor(),
            () => ChattingPopupManager.Instance.AddItemInfo(selected.ID));

    void OpenHero(int id)
    {
        Leaving();
        if (HeroData.GET(id) is { IsOwn: true })
            UIViewManager.Instance.PushView(View.hero,
                HeroBookView.BuildInitData(id, LineupManager.KIND.MAX, main_to_hero: false));
        else UIViewManager.Instance.PushView(View.book, BookView.BuildInitData(id, showCommentView: false, 0));
    }

    protected override void ShowTab(Button tab, string text)
    {
        HeroListGroup.Object.Active = false;
        base.ShowTab(tab, text);
    }
}
