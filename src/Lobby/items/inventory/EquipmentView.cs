using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// The shelves of weapons or bookmarks. A first touch tells of a thing, a second one locks it. Opened from a hero they show what
/// fits him, and the second touch gives it to him.
/// </summary>
public abstract class EquipmentView(RecordManager.Kind kind) : Screen
{
    const int MostNews = 100;

    bool isAsking;

    public required InventoryPanel Shelf { get; set; }

    /// <summary>The same with a hero who waits beside it.</summary>
    public required InventoryPanel Giving { get; set; }

    public required Hero3DViewer HeroViewer { get; set; }
    public required Button ToChips { get; set; }

    /// <summary>For whom it was opened; none for the shelves alone.</summary>
    protected HeroData? Hero { get; private set; }

    /// <summary>What was touched last; 0 for nothing.</summary>
    protected int Chosen { get; private set; }

    public InventoryPanel Shown => Hero == null ? Shelf : Giving;

    /// <summary>What nobody has looked at yet. It stays there until the next visit.</summary>
    protected InventoryTab News =>
        new("NEW", () => RecordManager.Instance.GetNewItemCount(kind), () => Sort(RecordManager.Instance.GetNewItemList(kind) ?? []).Take(MostNews));

    protected abstract IReadOnlyList<InventoryTab> Tabs { get; }

    ToChipYield.Kind Division => kind == RecordManager.Kind.Item ? ToChipYield.Kind.Item : ToChipYield.Kind.Mod;

    /// <summary>Of what the player has anything to take apart, this shelf first.</summary>
    IEnumerable<ToChipYield.Kind> Owned => Enum.GetValues<ToChipYield.Kind>().OrderByDescending(one => one == Division).Where(ToChipManager.Has);

    /// <summary>Whom the hand-off names.</summary>
    protected abstract HeroData? Read(string data);

    /// <summary>What is rarer first, then by name.</summary>
    protected abstract List<int> Sort(List<int> things);

    protected abstract void Fill(SceneObject cell, int thing);

    protected abstract bool IsOwn(int thing);

    /// <summary>Tells of what is chosen.</summary>
    protected abstract void Tell();

    public abstract void OnClickEquip();

    /// <summary>Where this shelf is empty, the cloth begins with what there is: with its other half where that alone has something to do.</summary>
    public void OnClickToChips()
    {
        if (!Owned.Any() && MixCandidate.Possible() is { } kind) ToChipMixPopup.SHOW(kind);
        else ToChipMixPopup.SHOW(Owned.FirstOrDefault(Division));
    }

    public void InitAction(string? data)
    {
        Hero = string.IsNullOrEmpty(data) ? null : Read(data);
        (Shelf.Object.Active, Giving.Object.Active) = (Hero == null, Hero != null);
        HeroViewer.SetData(Hero);
        var tabs = Tabs;
        int usual = tabs.Count > 1 && !RecordManager.Instance.isKindNew(kind) ? tabs.Count - Divisions : 0;
        Shown.Open(tabs, usual, (cell, thing) =>
        {
            Fill(cell, thing);
            cell.Part("Thing/Select").Active = thing == Chosen;
            cell.Part<Button>("Thing").Tapped = () => Touch(thing);
        });
    }

    /// <summary>How many of the tabs, the last ones, are divisions.</summary>
    protected abstract int Divisions { get; }

    /// <summary>Asks the player, then the server: one order at a time.</summary>
    protected void Give(string title, string question, string warning, Action<Action<bool>> request, Action given)
    {
        if (!isAsking) PopupMessage.QUESTION(null, Lang.MSG(title), question, warning, modal: true, Order, null);

        void Order()
        {
            isAsking = true;
            request(isDone =>
            {
                isAsking = false;
                if (isDone && Object.ActiveInScene) given();
            });
        }
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, () => Shown.Recount());
        Shelf.Turned = Giving.Turned = Forget;
        ToChips.Refused = () => PopupMessage.MSG(null, "", Lang.MSG($"SPLIT_{Division.Name().ToUpperInvariant()}_NONE0"), modal: true, null);
    }

    protected override void OnShow() => ToChipMixPopup.ResultAction += Recount;

    /// <summary>What was looked at is nothing new tomorrow either.</summary>
    protected override void OnHide()
    {
        ToChipMixPopup.ResultAction -= Recount;
        RecordManager.Instance.SaveData(RecordData.Kind.New);
    }

    /// <summary>Something was taken apart: hero, place and tab stay.</summary>
    void Recount(ToChipYield.Kind changed)
    {
        if (changed != Division) return;
        Forget();
        Shown.Recount();
    }

    void Forget()
    {
        Chosen = 0;
        // The tutorial also opens it when there is nothing to take apart.
        ToChips.Usable = Owned.Any() || MixCandidate.Possible() != null || TutorialManager.Instance.isPlayTutorial();
        Tell();
    }

    void Touch(int thing)
    {
        var record = RecordManager.Instance;
        bool isAgain = thing == Chosen;
        if (isAgain && Hero == null && IsOwn(thing)) record.SetLock(kind, thing, !record.IsLockItem(kind, thing));
        Chosen = thing;
        record.ItemCheck(kind, thing);
        Shown.Refresh();
        Tell();
        if (isAgain && Hero != null) OnClickEquip();
    }
}
