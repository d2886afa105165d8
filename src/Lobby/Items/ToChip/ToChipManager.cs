using Fablemarch.Game.Net.Http;
using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Lobby;

/// <summary>Screen on which the player takes sprays, mods and items apart to get chips, a currency.</summary>
public sealed class ToChipManager : Screen
{
    const float IgnoreTapsSeconds = 1; // Seconds for which taps are ignored after the button was pressed.
    const float EffectTime = 0.5f; // Seconds until the list is updated after things were taken apart.

    Kind kind;
    ToChipSelection pile = new(Kind.Mod, [], [], []);
    bool isAsking;

    public required ScrollList SourceScroll { get; set; }
    public required ScrollList SelectedScroll { get; set; }
    public required Label SourceTitle { get; set; }
    public required Label NoSelectableText { get; set; }
    public required SceneObject NoSelectedText { get; set; }
    public required Label ExecuteCount { get; set; }
    public required SceneObject ExceptCountPanel { get; set; }
    public required Label ExceptCount { get; set; }
    public required SceneObject CheckExceptResearch { get; set; }
    public required SceneObject ExceptClanResearch { get; set; }
    public required SceneObject CheckExceptClanResearch { get; set; }
    public required SceneObject Ranks { get; set; }
    public required HoldButton ExcuteManager { get; set; }
    public required SceneObject SplitEffect { get; set; }

    /// <summary>
    /// Whether a request to the server is running. Until it is answered, the player can't open another list.
    /// </summary>
    public bool IsBusy => isAsking;

    ToChipMixPopup Popup => Object.GetAbove<ToChipMixPopup>()!;

    /// <summary>Returns how many pieces of each thing the player owns, by its ID.</summary>
    public static Dictionary<int, int> Owned(Kind kind) =>
        kind switch
        {
            Kind.Mod => UserData.Instance.GetAllMods(),
            Kind.Item => UserData.Instance.GetAllItems(),
            _ => UserData.Instance.GetAllSprays(),
        };

    /// <summary>Whether the player owns anything of a kind that brings chips.</summary>
    public static bool Has(Kind kind) => Owned(kind).Keys.Any(id => YieldsChips(kind, id));

    /// <summary>
    /// Returns the reason why the player can take apart nothing of a kind: what he owns is locked or too rare, or he
    /// owns nothing.
    /// </summary>
    public static string WhyNothing(Kind kind)
    {
        var owned = Owned(kind);
        if (owned.Keys.Any(id => YieldsChips(kind, id) && IsLocked(kind, id))) return Lang.MSG("SPLIT_LOCKED");
        return owned.Count > 0 ? Lang.MSG("SPLIT_TOO_RARE") : NothingOf(kind);
    }

    /// <summary>
    /// Returns a thing of which the player can take a piece apart and still own one: if possible not needed for
    /// research, then of the lowest rank and the most frequent. Null if he has no such thing.
    /// </summary>
    public static (Kind Kind, int Id)? FindSpare()
    {
        ResearchScript.OutIngredients(out var mods, out var items, out var sprays);
        var spare = (from kind in Enum.GetValues<Kind>()
                     from stack in Owned(kind)
                     where stack.Value > 1 && CanTakeApart(kind, stack.Key)
                     select (Kind: kind, Id: stack.Key, Count: stack.Value)).ToList();
        if (spare.Count == 0) return null;
        var best = spare.MinBy(one => (IsNeeded(one.Kind, one.Id), RankOf(one.Kind, one.Id), -one.Count));
        return (best.Kind, best.Id);

        bool IsNeeded(Kind kind, int id)
        {
            var needed = kind switch { Kind.Mod => mods, Kind.Item => items, _ => sprays };
            return needed.Contains(id);
        }
    }

    /// <summary>Opens the list of a kind and selects one piece of a thing.</summary>
    public void Offer(Kind division, int thing)
    {
        OpenUI(division, thing);
        Change(() => pile.Add(pile.Shown.Find(one => one.Id == thing)!));
    }

    /// <param name="thing">ID of the thing to which the list is scrolled; 0 for none.</param>
    public void OpenUI(Kind division, int thing = 0)
    {
        kind = division;
        SourceTitle.Text = Lang.Format("OWN_LIST",
            Lang.MSG(kind == Kind.Spray ? "SPRAY" : $"RESEARCH_TAB_{kind.Name().ToUpperInvariant()}"));
        ResearchScript.OutIngredients(out var mods, out var items, out var sprays);
        ClanResearchScript.OutIngredients(out var clanMods, out var clanItems);
        pile = new(kind, Sources(), kind switch { Kind.Mod => mods, Kind.Item => items, _ => sprays },
            kind switch { Kind.Mod => clanMods, Kind.Item => clanItems, _ => [] });
        Begin();
        SourceScroll.Area.RelativeOffset = Vector2.Zero;
        if (pile.Shown.FindIndex(one => one.Id == thing) is >= 0 and var place) SourceScroll.ScrollTo(place);
    }

    public void OnClickLeftButton() => ChangeDivision(kind == Kind.Spray ? Kind.Item : kind - 1);

    public void OnClickRightButton() => ChangeDivision(kind == Kind.Item ? Kind.Spray : kind + 1);

    public void OnClickNormalButton() => Change(() => pile.Press(0));

    public void OnClickRareButton() => Change(() => pile.Press(1));

    public void OnClickLegendaryButton() => Change(() => pile.Press(2));

    public void OnClickExceptResearch() => Change(() => pile.KeepsForResearch = !pile.KeepsForResearch);

    public void OnClickClanExceptResearch() => Change(() => pile.KeepsForClanResearch = !pile.KeepsForClanResearch);

    protected override void OnCreate()
    {
        ExcuteManager.CheckExcute = () => !isAsking && pile.Ready.Count > 0;
        ExcuteManager.ExcuteAction = Excute;
        ExceptCountPanel.Part("Plus").GetOrAdd<PressSettingCountButton>().Held = () => Change(pile.KeepMore);
        ExceptCountPanel.Part("Minus").GetOrAdd<PressSettingCountButton>().Held = () => Change(pile.KeepLess);
    }

    void ChangeDivision(Kind division)
    {
        if (isAsking) return;
        OpenUI(division);
        SlideIn.Play(SourceScroll.Object);
    }

    /// <summary>Shows a list in which nothing is selected yet.</summary>
    void Begin()
    {
        SplitEffect.Active = false;
        ExcuteManager.Init();
        Show();
        SelectedScroll.Area.RelativeOffset = Vector2.Zero;
    }

    /// <summary>
    /// Updates the list after things were taken apart. The rows that are left stay where they were on the screen, so
    /// that the player's next click hits the row that he has aimed at.
    /// </summary>
    void Continue()
    {
        var (before, first) = (pile.Shown, SourceScroll.FirstVisible);
        pile = pile.Continue(Sources());
        Begin();
        var after = pile.Shown;
        int seen = before.FindIndex(first, stack => PlaceOf(stack) >= 0);
        if (seen >= 0) SourceScroll.ScrollBy(PlaceOf(before[seen]) - seen);

        int PlaceOf(SelectedStack stack) => after.FindIndex(one => one.Id == stack.Id);
    }

    /// <summary>
    /// Returns the equipment that can be taken apart: the highest rank first, and within a rank the largest stacks.
    /// Locked pieces are left out.
    /// </summary>
    List<SelectedStack> Sources()
    {
        var owned = Owned(kind);
        List<int> ids = [.. owned.Keys.Order()];
        if (kind == Kind.Mod) ModScript.Sort(ids);
        else if (kind == Kind.Item) ItemScript.Sort(ids);
        return [.. from id in ids
                   where CanTakeApart(kind, id)
                   let rank = RankOf(kind, id)
                   orderby rank descending, owned[id] descending
                   select new SelectedStack(id, rank, owned[id])];
    }

    static bool YieldsChips(Kind kind, int id) => ChipsFor(kind, RankOf(kind, id)) > 0;

    static int RankOf(Kind kind, int id) => ToChipCandidate.Of(kind, id).Rank;

    static bool CanTakeApart(Kind kind, int id) => YieldsChips(kind, id) && !IsLocked(kind, id);

    static string NothingOf(Kind kind) => Lang.MSG($"SPLIT_{kind.Name().ToUpperInvariant()}_NONE0");

    static bool IsLocked(Kind kind, int id) => RecordManager.Instance.IsLockItem(
        kind switch
        {
            Kind.Mod => RecordManager.Kind.Mod,
            Kind.Item => RecordManager.Kind.Item,
            _ => RecordManager.Kind.Spray,
        }, id);

    /// <summary>Changes the selection and shows it.</summary>
    void Change(Action how)
    {
        if (isAsking) return; // The selection must not change while the server is asked.
        how();
        Show();
    }

    void Show()
    {
        var (shown, ready) = (pile.Shown, pile.Ready);
        ExcuteManager.Look();
        SourceScroll.Show(shown, ShowSource, keepPlace: true);
        SelectedScroll.Show(ready, ShowChosen, keepPlace: true);
        NoSelectableText.Text = "";
        if (shown.Count == 0) NoSelectableText.Text = ready.Count > 0 ? NothingOf(kind) : WhyNothing(kind);
        NoSelectedText.Active = ready.Count == 0;
        ExecuteCount.Text = Lang.Format("GET_CHIP_COUNT", pile.Buttons);
        ExceptCountPanel.Active = ready.Exists(pile.IsAll);
        ExceptCount.Show(pile.Keep);
        CheckExceptResearch.Active = pile.KeepsForResearch;
        CheckExceptClanResearch.Active = pile.KeepsForClanResearch;
        ExceptClanResearch.Active = ClanData.Instance.state == ClanData.State.Join && kind != Kind.Spray;
        for (int rank = 0; rank < Ranks.Children.Count; rank++)
        {
            var (button, of) = (Ranks.Children[rank], pile.Of(rank));
            button.Active = ChipsFor(kind, rank) > 0;
            button.Get<Image>()!.Sprite = Resources.Load<Sprite>(pile.Filter == rank ? "panel/chip_on" : "panel/chip");
            button.Part<Label>("Count").Text = of.IsAll ? Lang.MSG("ALL") : of.Count.ToString(Lang.Notation);
        }
    }

    void ShowSource(SceneObject row, SelectedStack one)
    {
        bool isKept = pile.IsKeptForResearch(one);
        ShowThing(row, one, "nameText/Label", "countText", isKept ? one.Count : one.Count - pile.CountSelected(one));
        row.Part("Needed").Active = pile.IsNeededForResearch(one);
        row.Part("Mask").Active = isKept || pile.IsAll(one);
        row.Part("Add").Active = row.Part("AddAll").Active = !isKept;
        row.Part<Button>("Add").Tapped = () => Change(() => pile.Add(one));
        row.Part<Button>("AddAll").Tapped = () => Change(() => pile.AddAll(one));
    }

    void ShowChosen(SceneObject row, SelectedStack one)
    {
        ShowThing(row, one, "NameText", "CountText", pile.CountSelected(one));
        row.Part<Button>("Remove").Tapped = () => Change(() => pile.Remove(one));
        row.Part<Button>("RemoveAll").Tapped = () => Change(() => pile.RemoveAll(one));
    }

    void ShowThing(SceneObject row, SelectedStack one, string name, string number, int count)
    {
        var thing = ToChipCandidate.Of(kind, one.Id);
        var picture = row.Part<Image>("DetailButton/Picture");
        (picture.Sprite, picture.Color) = (thing.Picture, thing.Color);
        row.Get<Label>(name)!.Text = UIColor.OnDark(thing.Name);
        row.Get<Label>(number)!.Show(count, Notation.Times);
        var details = row.Part<Button>("DetailButton");
        details.Tapped = () => Popup.OpenDetailView(kind, one.Id);
        details.Enabled = kind != Kind.Spray; // A dye has no details.
        details.Object.Find("Info")?.Active = details.Enabled;
    }

    void Excute()
    {
        isAsking = true;
        IgnoreClicks.ON(IgnoreTapsSeconds);
        SoundManager.instance.PlayUISound(SoundManager.UISound.reward_chip);
        var ready = pile.Ready;
        string ids = string.Join(',', ready.Select(one => one.Id)),
            counts = string.Join(',', ready.Select(pile.CountSelected));
        if (kind == Kind.Spray) SprayToChip.Request(ids, counts, WhileAlive<SprayToChip>(Answered));
        else if (kind == Kind.Mod) ModToChip.Request(ids, counts, WhileAlive<ModToChip>(Answered));
        else ItemToChip.Request(ids, counts, WhileAlive<ItemToChip>(Answered));
    }

    /// <summary>
    /// Handles the server's answer after things were taken apart. After a refusal, the selection stays as it is.
    /// </summary>
    void Answered(ToChip reply)
    {
        if (!reply.IsSucceed())
        {
            isAsking = false;
            return;
        }
        SplitEffect.Active = true;
        ToChipMixPopup.RaiseResult(kind);
        After(EffectTime, () =>
        {
            isAsking = false;
            Continue();
        });
    }
}
