using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Base class of the screens that list the player's items or mods. A first tap describes an entry, a second one locks
/// it. If the screen was opened for a hero, the second tap equips him instead.
/// </summary>
public abstract class EquipmentView(RecordManager.Kind kind) : Screen
{
    const int MostNewThings = 100; // Highest number of things on the tab for new equipment.

    bool isPreselected;
    int taken; // ID of the item or mod that the player has selected to give it to a hero; 0 if there is none.

    public required InventoryPanel Shelf { get; set; }

    /// <summary>Panel that replaces <see cref="Shelf"/> if the view was opened for a hero.</summary>
    public required InventoryPanel Giving { get; set; }

    public required Hero3DViewer HeroViewer { get; set; }
    public required Button ToChips { get; set; }

    /// <summary>Button that leads from the shelf to the hero for whom the selected thing is most useful.</summary>
    public required Button ToHero { get; set; }

    /// <summary>The hero for whom the view was opened; null if there is none.</summary>
    protected HeroData? Hero { get; private set; }

    /// <summary>ID of the item or mod that was touched most recently; 0 for none.</summary>
    protected int Chosen { get; private set; }

    public InventoryPanel Shown => Hero == null ? Shelf : Giving;

    /// <summary>
    /// Tab for items or mods that the player has not looked at yet. An entry stays there until his next visit.
    /// </summary>
    protected InventoryTab News =>
        new("NEW", () => RecordManager.Instance.GetNewItemCount(kind),
            () => Sort(RecordManager.Instance.GetNewItemList(kind) ?? []).Take(MostNewThings));

    protected abstract IReadOnlyList<InventoryTab> Tabs { get; }

    ToChipYield.Kind Division => kind == RecordManager.Kind.Item ? ToChipYield.Kind.Item : ToChipYield.Kind.Mod;

    /// <summary>Kinds of equipment that the player can take apart, beginning with the kind of this view.</summary>
    IEnumerable<ToChipYield.Kind> Owned =>
        Enum.GetValues<ToChipYield.Kind>().OrderByDescending(one => one == Division).Where(ToChipManager.Has);

    /// <summary>
    /// Reads the parameter with which the view was opened, and returns the hero whom it names. For mods, it also
    /// contains the slot to fill.
    /// </summary>
    protected abstract HeroData? Read(string data);

    /// <summary>Sorts items or mods by rank, the highest first, then by name.</summary>
    protected abstract List<int> Sort(List<int> things);

    protected abstract void Fill(SceneObject cell, int thing);

    /// <summary>
    /// Returns the data that open this view for the hero whom an item or mod improves most. Null if no hero can use it.
    /// </summary>
    protected abstract string? FindReceiver(int thing);

    /// <summary>
    /// Whether the hero whom <see cref="FindReceiver"/> chooses would gain by an item or mod. False if it would replace
    /// something better.
    /// </summary>
    protected abstract bool HelpsSomebody(int thing);

    protected abstract bool IsOwn(int thing);

    /// <summary>Shows the details of the selected item or mod.</summary>
    protected abstract void Tell();

    public abstract void OnClickEquip();

    /// <summary>
    /// Opens the popup for taking equipment apart and combining it. If the player owns only pieces that are too rare,
    /// it says so. If he owns nothing of this kind, the popup opens at another one.
    /// </summary>
    public void OnClickToChips()
    {
        if (!Owned.Any() && MixCandidate.Possible() is { } kind) ToChipMixPopup.SHOW(kind);
        else if (ToChipManager.Owned(Division).Count > 0 && !TutorialManager.Instance.isPlayTutorial())
            ToChipMixPopup.SHOW(Division, isPreselected ? 0 : Chosen);
        else ToChipMixPopup.SHOW(Owned.FirstOrDefault(Division));
    }

    /// <summary>
    /// Opens this view again for a hero, with the selected thing. The back button returns to the shelf.
    /// </summary>
    public void OnClickToHero()
    {
        if (FindReceiver(Chosen) is { } receiver)
        {
            taken = Chosen;
            UIViewManager.Instance.PushSameView(receiver);
        }
        else PopupMessage.MSG(null, "", Lang.MSG("WEAPON_FOR_NOBODY"), modal: true, null);
    }

    public void InitAction(string? data)
    {
        Hero = string.IsNullOrEmpty(data) ? null : Read(data);
        (Shelf.Object.Active, Giving.Object.Active) = (Hero == null, Hero != null);
        HeroViewer.SetData(Hero);
        var tabs = Tabs;
        int usual = tabs.Count > 1 && !RecordManager.Instance.isKindNew(kind) ? tabs.Count - Divisions : 0;
        if (Hero == null) taken = 0;
        int tabOfTaken = taken > 0 ? tabs.ToList().FindLastIndex(tab => tab.Things().Contains(taken)) : -1;
        if (tabOfTaken >= 0) usual = tabOfTaken;
        else taken = 0; // The player has left the shelf meanwhile, and opened this view for a hero who can't use it.
        Shown.Open(tabs, usual, (cell, thing) =>
        {
            Fill(cell, thing);
            cell.Part("Thing/Select").Active = thing == Chosen;
            cell.Part<Button>("Thing").Tapped = () => Touch(thing);
        });
        Preselect(taken);
        taken = 0;
    }

    /// <summary>
    /// Number of divisions, each with its own tab: kinds of weapon for items, kinds of effect for mods. Their tabs come
    /// last.
    /// </summary>
    protected abstract int Divisions { get; }

    /// <summary>Asks the player to confirm, then sends a request to equip the hero.</summary>
    protected void Give(string title, string question, string warning, Action<Action<bool>> request, Action given) =>
        PopupMessage.QUESTION(null, Lang.MSG(title), question, warning, modal: true, () => request(isDone =>
        {
            if (isDone && Object.ActiveInScene) given();
        }), null);

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, () => Shown.Recount());
        Shelf.Turned = Giving.Turned = Forget;
        Shelf.Filled = Preselect;
        ToChips.Refused = () => PopupMessage.MSG(null, "", ToChipManager.WhyNothing(Division), modal: true, null);
    }

    protected override void OnShow() => ToChipMixPopup.ResultAction += Recount;

    /// <summary>
    /// Marks the items or mods that the player has looked at as seen, so that they aren't listed as new at his next
    /// visit.
    /// </summary>
    protected override void OnHide()
    {
        ToChipMixPopup.ResultAction -= Recount;
        RecordManager.Instance.SaveData(RecordData.Kind.New);
    }

    /// <summary>
    /// Updates the list after equipment was taken apart. The selected hero, slot and tab stay as they are.
    /// </summary>
    void Recount(ToChipYield.Kind changed)
    {
        if (changed != Division) return;
        Forget();
        Shown.Recount();
    }

    void Forget()
    {
        (Chosen, isPreselected) = (0, false);
        // The tutorial also opens it when there is nothing to take apart.
        ToChips.Usable = Owned.Any() || MixCandidate.Possible() != null || TutorialManager.Instance.isPlayTutorial();
        Describe();
    }

    void Describe()
    {
        ToHero.Usable = Chosen > 0 && IsOwn(Chosen);
        FirstButtonHighlight.Show(ToHero.Object, !ToHero.Usable || HelpsSomebody(Chosen));
        Tell();
    }

    /// <summary>
    /// Shows the first item of a tab, so that the page beside the shelf isn't empty. It doesn't count as touched.
    /// </summary>
    void Preselect(int first)
    {
        if (first == 0 || TutorialManager.Instance.isPlayTutorial()) return;
        (Chosen, isPreselected) = (first, true);
        Shown.Refresh();
        Describe();
    }

    void Touch(int thing)
    {
        var record = RecordManager.Instance;
        bool isAgain = thing == Chosen && !isPreselected;
        isPreselected = false;
        if (isAgain && Hero == null && IsOwn(thing)) record.SetLock(kind, thing, !record.IsLockItem(kind, thing));
        Chosen = thing;
        record.ItemCheck(kind, thing);
        Shown.Refresh();
        Describe();
        if (isAgain && Hero != null) OnClickEquip();
    }
}
