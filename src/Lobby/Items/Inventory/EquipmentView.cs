using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Base class of the screens that list the player's items or mods. A first tap describes an entry, a second one locks
/// it. If the screen was opened for a hero, the second tap equips him instead.
/// </summary>
public abstract class EquipmentView(RecordManager.Kind kind) : Screen
{
    const int MostNewThings = 100; // Highest number of things on the tab for new equipment.

    /// <summary>
    /// Things that were described without a touch during this visit. They keep their mark until its end, so that the
    /// player sees that they are new.
    /// </summary>
    readonly HashSet<int> described = [];

    bool isPreselected;

    /// <summary>
    /// The selection in the list of all things, from which the player has gone on to equip a hero. It is restored when
    /// he returns. Null if the list was opened for the hero.
    /// </summary>
    (int Thing, bool IsPreselected)? left;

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

    /// <summary>Whether the player has come to the hero from the shelf.</summary>
    protected bool IsFromShelf => left != null;

    MixRules.Kind Combined => kind == RecordManager.Kind.Item ? MixRules.Kind.Item : MixRules.Kind.Mod;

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

    /// <summary>Shows who can use the selected item, because none of the player's heroes can.</summary>
    protected virtual void ShowUsers() { }

    /// <summary>Shows the details of the selected item or mod.</summary>
    protected abstract void Tell();

    public abstract void OnClickEquip();

    /// <summary>
    /// Opens the popup for taking equipment apart and combining it. If the selected thing is too rare to be taken
    /// apart, it is offered for combining. If the player owns only such pieces, the popup says so. If he owns nothing
    /// of this kind, the popup opens at another one.
    /// </summary>
    public void OnClickToChips()
    {
        bool isTutorial = TutorialManager.Instance.isPlayTutorial();
        int thing = isPreselected || isTutorial ? 0 : Chosen;
        if (MixCandidate.Offered(Combined).Exists(stack => stack.Id == thing)) ToChipMixPopup.SHOW(Combined, thing);
        else if (!Owned.Any() && MixCandidate.Possible() is { } kind) ToChipMixPopup.SHOW(kind);
        else if (ToChipManager.Owned(Division).Count > 0 && !isTutorial) ToChipMixPopup.SHOW(Division, thing);
        else ToChipMixPopup.SHOW(Owned.FirstOrDefault(Division));
    }

    /// <summary>
    /// Shows the hero for whom the selected thing is most useful. The back button returns to the shelf.
    /// </summary>
    public void OnClickToHero()
    {
        if (FindReceiver(Chosen) is not { } receiver)
        {
            ShowUsers();
            PopupMessage.MSG(null, "", Lang.MSG("WEAPON_FOR_NOBODY"), modal: true, null);
            return;
        }
        var (thing, isFirst) = (Chosen, isPreselected);
        ShowFor(Read(receiver));
        Open(Tabs.ToList().FindLastIndex(tab => tab.Things().Contains(thing)));
        Preselect(thing);
        left = (thing, isFirst);
        Object.Get<UIView>()!.ShowAnimation();
    }

    public void InitAction(string? data)
    {
        left = null;
        ShowFor(string.IsNullOrEmpty(data) ? null : Read(data));
        Open(FirstFilledTab());
    }

    /// <summary>
    /// Returns the tab for new things, or the first division if there are none. Empty divisions are skipped.
    /// </summary>
    int FirstFilledTab()
    {
        var tabs = Tabs;
        if (tabs.Count == 1 || tabs[0].Count() > 0) return 0;
        int first = tabs.Count - Divisions;
        return Enumerable.Range(first, Divisions).FirstOrDefault(tab => tabs[tab].Count() > 0, first);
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

    /// <summary>Counts everything again after the hero has got something. Nothing is selected then.</summary>
    protected void ShowGiven()
    {
        Forget();
        Shown.Recount();
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, () => Shown.Recount());
        view.StepBack = ReturnToShelf;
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
        RecordManager.Instance.ItemCheck(kind, described);
        described.Clear();
    }

    /// <summary>Shows the shelf, or the list for a hero.</summary>
    void ShowFor(HeroData? hero)
    {
        Hero = hero;
        (Shelf.Object.Active, Giving.Object.Active) = (hero == null, hero != null);
        HeroViewer.SetData(hero);
    }

    void Open(int tab) => Shown.Open(Tabs, tab, (cell, thing) =>
    {
        Fill(cell, thing);
        cell.Part("Thing/Select").Active = thing == Chosen;
        cell.Part<Button>("Thing").Tapped = () => Touch(thing);
    });

    /// <summary>Shows the shelf as the player has left it. Returns false if he has not come from there.</summary>
    bool ReturnToShelf()
    {
        if (left is not var (thing, isFirst)) return false;
        left = null;
        ShowFor(null);
        Shelf.Recount();
        Forget();
        // The thing that was selected is missing if the hero has got the last copy.
        var things = Shelf.Things;
        int first = things.Count > 0 ? things[0] : 0;
        Preselect(things.Contains(thing) ? thing : first);
        isPreselected = Chosen != thing || isFirst;
        Object.Get<UIView>()!.ShowAnimation();
        return true;
    }

    /// <summary>
    /// Updates the list after equipment was taken apart. The selected hero, slot and tab stay as they are, but another
    /// tab opens if this one has become empty.
    /// </summary>
    void Recount(ToChipYield.Kind changed)
    {
        if (changed != Division) return;
        ShowGiven();
        LeaveEmptyTab();
    }

    /// <summary>Opens another tab if the last thing of this one is gone.</summary>
    protected void LeaveEmptyTab()
    {
        if (Shown.Things.Count == 0) Open(FirstFilledTab());
    }

    void Forget()
    {
        (Chosen, isPreselected) = (0, false);
        // Tutorials open the popup even if there is nothing to take apart or to combine.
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
    /// Shows the first item of a tab, so that the page beside the shelf isn't empty. It doesn't count as touched: the
    /// next tap selects it.
    /// </summary>
    void Preselect(int first)
    {
        if (first == 0 || TutorialManager.Instance.isPlayTutorial()) return;
        (Chosen, isPreselected) = (first, true);
        described.Add(first);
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
