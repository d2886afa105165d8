/*
 * Lets the player fill four places with mods, items or heroes and has the server combine them.
 * OpenUI sets the kind and calls Lay, which builds a new MixSelection from MixCandidate.Offered.
 * Later edits of that selection go through Change, which ignores them while isLock is set and
 * otherwise redraws the screen with Show. Show also works out the possible outcomes, on which the
 * hold button's check from OnCreate depends. Excute locks the screen and sends the four IDs; after
 * a success, PlayMixResult shows the result and calls Lay, which unlocks the screen for the next
 * round.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using static Fablemarch.Rules.MixRules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Lobby;

/// <summary>Screen on which the player combines four mods, items or heroes into one.</summary>
public sealed class MixManager : Screen
{
    const string Joining = "Combination"; // State of the animator while four things become one.

    Kind kind;
    int filter = MixSelection.AllRanks; // Rank filter for items. Opening the mods resets it.
    MixSelection pile = new([]);
    /// <summary>
    /// IDs of what the four chosen things can become. Empty until all four places are filled, and
    /// possibly even then, which keeps the button from running.
    /// </summary>
    List<int> outcomes = [];
    /// <summary>
    /// Set from the request until a refusal, or until Lay runs after the animation.
    /// </summary>
    bool isLock;

    public required ScrollList SourceScroll { get; set; }
    public required ScrollList PossibleScroll { get; set; }
    public required Label SourceTitle { get; set; }
    public required Label DescText { get; set; }
    public required Label NoSelectableText { get; set; }
    public required Label NoSelectAllText { get; set; }
    public required TweenPlayer CombinationAnimator { get; set; }
    public required SceneObject Loops { get; set; }
    public required HoldButton ExcuteManager { get; set; }
    public required SceneObject CombinationEffect { get; set; }
    public required SceneObject ModCountPanel { get; set; }
    public required Label ModCount { get; set; }
    public required SceneObject ItemCountPanel { get; set; }
    public required SceneObject TipPanel { get; set; }
    public required Label TipText { get; set; }
    public required Label Price { get; set; }

    /// <inheritdoc cref="ToChipManager.IsBusy"/>
    public bool IsBusy => isLock;

    /// <summary>Whether the combined things are moving together, before the result is shown.</summary>
    public bool IsPlayingResult => Object.ActiveInScene && CombinationAnimator.State == Joining;

    bool CanPay => UserData.Instance.Gold >= MixRules.Price(kind);

    ToChipMixPopup Popup => Object.GetAbove<ToChipMixPopup>()!;

    /// <param name="thing">ID of the thing of which one piece is selected; 0 for none.</param>
    public void OpenUI(Kind division, int thing = 0)
    {
        kind = division;
        // A preselected thing may have any rank, and the search below only sees what the filter
        // lets through.
        if (kind == Kind.Mod || thing > 0) filter = MixSelection.AllRanks;
        // These texts are plural, such as "Weapons".
        string title = Lang.MSG($"RESEARCH_TAB_{kind.Name().ToUpperInvariant()}");
        SourceTitle.Text = title;
        DescText.Text = Lang.Format("COMBINATION_DESC", title + Lang.Instance.ToHangleConsonant1(title));
        (ModCountPanel.Active, ItemCountPanel.Active) = (kind != Kind.Item, kind == Kind.Item);
        TipPanel.Active = false;
        Lay();
        // A thing that isn't offered, for example because it is locked, gives -1; the four places
        // then stay empty.
        if (pile.Shown.FindIndex(one => one.Id == thing) is not (>= 0 and var place)) return;
        Change(() => pile.Add(pile.Shown[place]));
        SourceScroll.ScrollTo(place);
    }

    /// <summary>
    /// Wraps from Mod to Hero. Stepping by one relies on Mod being the lowest and Hero the highest
    /// value of Kind, without gaps.
    /// </summary>
    public void OnClickLeftButton() => ChangeDivision(kind == Kind.Mod ? Kind.Hero : kind - 1);

    public void OnClickRightButton() => ChangeDivision(kind == Kind.Hero ? Kind.Mod : kind + 1);

    /// <summary>
    /// A second click on the same rank brings back all ranks.
    /// </summary>
    public void OnClickLegendaryButton() => ToggleRank(Legendary);

    public void OnClickSuperButton() => ToggleRank(Super);

    /// <summary>
    /// Also closes the tip if it is open, because the panel is toggled.
    /// </summary>
    public void OpenTip()
    {
        TipText.Text = string.Join("\n\n",
            from kind in (string[])["MOD", "ITEM", "HERO"]
                select $"{UIColor.SetColorHtml(UIColor.Color.YELLOW, Lang.MSG($"COMBINATION_{kind}"))}\n{Lang.MSG($"COMBINE_DESC_{kind}")}");
        TipPanel.Active = !TipPanel.Active;
    }

    public void CloseTip() => TipPanel.Active = false;

    protected override void OnCreate()
    {
        // Outcomes exist only when four places are filled, so this check also guarantees that
        // Excute finds no empty place.
        ExcuteManager.CheckExcute = () => !isLock && outcomes.Count > 0 && CanPay;
        // Only a lack of gold gets a message here. For a missing selection or outcome,
        // NoSelectAllText already shows the reason.
        ExcuteManager.Refused = () => {
        if (!isLock && outcomes.Count > 0 && !CanPay) PopupMessage.NOT_ENOUGH_GOLD(MixRules.Price(kind)); };
        ExcuteManager.ExcuteAction = () =>
        {
            if (kind != Kind.Hero) Excute();
            else
                PopupMessage.QUESTION(null, "",
                    Lang.Format("COMBINE_HERO_QUESTION", string.Join(Lang.GET_COMMA_WITH_SPACE(),
                        pile.Places.Select(stack => HeroData.GET(stack!.Id)!.GetName(isUnitName: true)))), "",
                        modal: true, Excute, null);
        };
        for (int i = 0; i < ThingsPerMix; i++)
        {
            // The lambda needs a copy of its own: i is shared by all rounds of the loop and would
            // be 4 by the time of a click.
            int place = i;
            Loops.Children[i].Get<Button>()!.Tapped = () => Change(() => pile.Remove(place));
        }
    }

    /// <summary>
    /// Blocked while locked, because Lay would release the lock and replace the selection that the
    /// server is working on.
    /// </summary>
    void ChangeDivision(Kind division)
    {
        if (!isLock) OpenUI(division);
    }

    /// <summary>Shows the mods, items or heroes that can be combined, and four empty places for them.</summary>
    void Lay()
    {
        isLock = false;
        // Heroes ignore the filter but don't clear it, so going from items to heroes and back
        // restores the chosen rank.
        pile = new(MixCandidate.Offered(kind), kind == Kind.Item ? filter : MixSelection.AllRanks);
        CombinationEffect.Active = false;
        CombinationAnimator.Reset();
        CombinationAnimator.Play("on");
        ExcuteManager.Init();
        Show();
        // Show keeps the scroll position, which suits a changed selection but not a new list.
        SourceScroll.Area.RelativeOffset = Vector2.Zero;
    }

    void ToggleRank(int rank) => Change(() =>
    {
        pile.ToggleFilter(rank);
        // Kept outside the pile too, since Lay replaces the pile and passes this value to the new
        // one.
        filter = pile.Filter;
    });

    /// <summary>Changes the selection and shows it.</summary>
    void Change(Action how)
    {
        if (isLock) return; // The selection must not change while the server is asked.
        how();
        Show();
    }

    void Show()
    {
        var shown = pile.Shown;
        SourceScroll.Show(shown, ShowSource, keepPlace: true);
        NoSelectableText.Text = shown.Count > 0 ? "" : Lang.MSG($"COMBINATION_{kind.Name().ToUpperInvariant()}_NONE0");
        for (int i = 0; i < ThingsPerMix; i++) ShowPlace(Loops.Children[i], pile.Places[i]);
        // With fewer than four things, some places are null and have no ID to read. The button's
        // check reads the outcomes, so they are set before Look.
        outcomes = pile.IsFull ? MixCandidate.Outcomes(kind, pile.Places.Select(stack => stack!.Id)) : [];
        ExcuteManager.Look();
        PossibleScroll.Show(outcomes, ShowOutcome);
        NoSelectAllText.Text = outcomes.Count > 0 ? "" : Lang.MSG(pile.IsFull ? "COMBINE_NOTHING" : "COMBINE_CHOOSE");
        ModCount.Show(pile.Count, "0' / 4'");
        Price.Show(MixRules.Price(kind), "#,##0");
        Price.Color = Interface.Palette[CanPay ? "cream" : "redL"];
        // Button i stands for rank Legendary + i. Its number counts the chosen pieces of that
        // rank, whichever rank is being shown.
        for (int i = 0; i < ItemCountPanel.Children.Count; i++)
        {
            var button = ItemCountPanel.Children[i];
            button.Get<Image>()!.Sprite =
                Resources.Load<Sprite>(pile.Filter == Legendary + i ? "panel/chip_on" : "panel/chip");
            button.Part<Label>("Count").Show(pile.CountOfRank(Legendary + i));
        }
    }

    /// <summary>
    /// The count is what remains to be chosen: a stack of 5 with 2 pieces chosen shows 3.
    /// </summary>
    void ShowSource(SceneObject row, SelectedStack one)
    {
        var candidate = MixCandidate.Of(kind, one.Id);
        row.Part<Image>("DetailButton/Picture").Sprite = candidate.Picture;
        row.Part<Label>("nameText/Label").Text = UIColor.OnDark(candidate.Name);
        bool isHero = kind == Kind.Hero;
        // Shows the hero's level, so that the player doesn't give away a hero whom he has upgraded.
        if (isHero) row.Part<Label>("countText").Text = HeroData.GET(one.Id)?.Level ?? "";
        else row.Part<Label>("countText").Show(one.Count - one.Chosen, Notation.Times);
        row.Part("DetailButton/Info").Active = row.Part("AddAll").Active = !isHero;
        // Once four places are filled, this also covers a stack with pieces left if at least one
        // of them is chosen.
        row.Part("Mask").Active = pile.IsAll(one);
        var details = row.Part<Button>("DetailButton");
        (details.Usable, details.Tapped) = (!isHero, () => OpenDetailView(one.Id));
        row.Part<Button>("Add").Tapped = () => Change(() => pile.Add(one));
        row.Part<Button>("AddAll").Tapped = () => Change(() => pile.AddAll(one));
    }

    void ShowPlace(SceneObject loop, SelectedStack? one)
    {
        var piece = loop.Part("Piece");
        // Must be read before the next line changes piece.Active. Without it, each redraw would
        // replay the animation in all filled places.
        bool isNew = one != null && !piece.Active;
        piece.Active = one != null;
        if (one != null) piece.Get<Image>()!.Sprite = MixCandidate.Of(kind, one.Id).Picture;
        if (isNew) loop.Get<TweenPlayer>()!.Play("on");
    }

    void ShowOutcome(SceneObject cell, int id)
    {
        var candidate = MixCandidate.Of(kind, id);
        cell.Part<Image>("DetailButton/Picture").Sprite = candidate.Picture;
        cell.Part<Label>("NameText/Label").Text = UIColor.OnDark(candidate.Name);
        // Heroes get no details, because OpenDetailView only tells mods from items.
        var details = cell.Part<Button>("DetailButton");
        (details.Usable, details.Tapped) = (kind != Kind.Hero, () => OpenDetailView(id));
    }

    /// <summary>Shows the details of an item or a mod.</summary>
    void OpenDetailView(int id) =>
        Popup.OpenDetailView(kind == Kind.Mod ? ToChipYield.Kind.Mod : ToChipYield.Kind.Item, id);

    void Excute()
    {
        isLock = true;
        // A thing chosen several times is repeated: three pieces of 7 and one of 12 may give
        // "7,7,7,12".
        string four = string.Join(',', pile.Places.Select(stack => stack!.Id));
        if (kind == Kind.Mod) ModMix.Request(four, WhileAlive((ModMix reply) => Answered(reply, reply.mod_id)));
        else if (kind == Kind.Item)
            ItemMix.Request(four, WhileAlive((ItemMix reply) => Answered(reply, reply.item_id)));
        else HeroMix.Request(four, WhileAlive((HeroMix reply) => Answered(reply, reply.hero_id)));
    }

    /// <summary>
    /// Handles the server's answer after things were combined. After a refusal, the selection stays as it is.
    /// </summary>
    void Answered(HttpHandler reply, int id)
    {
        // Raised even if the player has left this screen, unlike the animation below.
        if (reply.IsSucceed() && kind != Kind.Hero)
            ToChipMixPopup.RaiseResult(kind == Kind.Mod ? ToChipYield.Kind.Mod : ToChipYield.Kind.Item);
        // On success the lock stays on while the animation plays. If the screen isn't active,
        // nothing is played and the lock is released here.
        if (reply.IsSucceed() && Object.ActiveInScene) Start(PlayMixResult(id));
        else isLock = false;
    }

    IEnumerator<Wait> PlayMixResult(int id)
    {
        CombinationAnimator.Play(Joining);
        yield return Wait.Seconds(0.5f);
        CombinationEffect.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.split);
        yield return Wait.Until(() => CombinationAnimator.Ended);
        Popup.ResultPanel.SetData(kind, id);
        // Comes last: it resets the animator, which ends IsPlayingResult, and reads again what the
        // player still has.
        Lay();
    }
}
