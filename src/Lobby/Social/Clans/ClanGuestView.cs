/*
 * Shows the clans page by page with the player's own on top, and lets him found, join or leave the
 * queue of a clan or edit its greeting. Reload empties the list and requests the first page;
 * OnFrame requests the next one when the player nears the end. Each reply adds to cards and calls
 * Refresh, which draws all cells from cards, mine, chosen and the state in ClanData. Founding,
 * joining and the info page are passed on to the ClanView above.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.ClanData;
using Card = Fablemarch.Game.Net.Http.ClanList.ClanData;

namespace Fablemarch.Lobby;

/// <summary>List of clans, in which the player can join one or create his own.</summary>
public sealed class ClanGuestView : Screen
{
    readonly List<Card> cards = [];
    Card? mine, chosen;
    /// <summary>
    /// isAsked is true while a page is awaited. isWhole means that no further page is requested; a
    /// failed reply sets it too, so that OnFrame doesn't repeat the request in each frame.
    /// </summary>
    bool isAsked, isWhole;
    /// <summary>
    /// The clan state at the last Refresh. Renew compares it with the current one.
    /// </summary>
    ClanData.State drawn;
    int load; // Number of times that the list was loaded from its first page.

    public required ScrollArea View { get; set; }
    public required Grid Content { get; set; }
    public required Label NoMyClan { get; set; }
    public required TextInput inputClanName { get; set; }
    public required Toggle VisibleToggle { get; set; }
    public required Button ClanCreateButton { get; set; }
    public required Label Price { get; set; }
    public required SceneObject GreetingMsg { get; set; }

    static ClanData Clan => ClanData.Instance;

    ClanView Pages => Object.GetAbove<ClanView>()!;

    TextInput Greeting => GreetingMsg.Part<TextInput>("Box/Input");

    public void ClickClanCreate()
    {
        // The first rule that fails decides the message: "" asks for a name, while "A" or "A B"
        // counts as a bad name. The name is checked for writable text last, and only then passed
        // on.
        string name = inputClanName.Text;
        if (name == "") Warn(Lang.MSG("SelectClanName"));
        else if (name.Length == 1 || name.Contains(' ')) Warn(Lang.ERROR_MSG(ErrorCode.BadClanName));
        else if (name.Length > CLAN_NAME_MAX) Warn(Lang.MSG("ClanCreateFail2"));
        else if (UserData.Instance.Gold < CLAN_CREATE_PRICE) Warn(Lang.MSG("ClanCreateFail1"));
        else if (WritableText.Check(name))
            Pages.Found(name, visible: !VisibleToggle.On, WhileAlive(() => inputClanName.Text = ""));
    }

    public void ClickChangeGreeting()
    {
        if (!WritableText.Check(Greeting.Text)) return;
        ClanChangeMsg.Request(Greeting.Text, WhileAlive((ClanChangeMsg reply) =>
        {
            if (!reply.IsSucceed()) return;
            // A Reload may have set mine to null while the request ran; the assignment is then
            // skipped.
            mine?.msg = reply.msg;
            ClickCloseChangeGreeting();
            Refresh();
        }));
    }

    public void ClickCloseChangeGreeting() => GreetingMsg.Active = false;

    protected override void OnShow()
    {
        Price.Show(CLAN_CREATE_PRICE, "#,##0");
        Clan.Changed += Renew;
        Reload();
    }

    protected override void OnHide()
    {
        Clan.Changed -= Renew;
        GreetingMsg.Active = false;
    }

    protected override void OnFrame()
    {
        // The next page is requested less than 10 units before the end: with a reach of 500, from
        // an offset above 490.
        if (!isAsked && !isWhole && View.Offset.Y > View.Reach.Y - 10) RequestClans();
        if (GreetingMsg.Active && !Greeting.ReadOnly)
            GreetingMsg.Part<Label>("Box/Count").Text = $"{Greeting.Text.Length} / {CLAN_GREETING_TEXT_MAX}";
    }

    /// <summary>
    /// Loads the list again if the player's application has been answered; otherwise only the state of his own clan.
    /// </summary>
    void Renew()
    {
        // Reload calls Refresh, which sets drawn at once, so a further event with the same state
        // doesn't load the list again.
        if (drawn != Clan.state) Reload();
        else if (Clan.state == State.Join) ClanInfo.Request(null);
    }

    /// <summary>Loads the list again, from its first page on.</summary>
    internal void Reload()
    {
        // Makes replies still under way obsolete: one requested at load 3 is dropped once load is
        // 4. It also leaves isAsked alone, since that flag then belongs to the newer request.
        load++;
        cards.Clear();
        mine = null;
        chosen = null;
        isWhole = false;
        View.Offset = default;
        Refresh();
        RequestClans();
    }

    void RequestClans()
    {
        isAsked = true;
        int asked = load;
        // The last card's seq tells the server where to go on; 0 asks for the first page.
        ClanList.Request(cards.Count == 0 ? 0 : cards[^1].seq, WhileAlive((ClanList reply) =>
        {
            if (asked != load) return; // The list was emptied meanwhile.
            (isAsked, isWhole) = (false, !reply.IsSucceed() || reply.list.Length < PlayerLimits.ClansPerPage);
            if (!reply.IsSucceed()) return;
            mine = reply.my_clan;
            cards.AddRange(reply.list);
            Refresh();
            // The end of the list is known only after the layout. Otherwise the next page would be requested at once.
            Interface.LayOutNow();
        }));
    }

    /// <summary>Shows the clans. The player's own one comes first.</summary>
    void Refresh()
    {
        drawn = Clan.state;
        ClanCreateButton.Usable = Clan.state == State.None;
        NoMyClan.Text = Clan.state switch
        {
            State.None => Lang.MSG("CLAN_NONE"),
            State.Join => Lang.Format("CLAN_MARCHES_WITH", Lang.Escape(Clan.clan_name)),
            _ => Lang.Format("CLAN_WAITS_FOR", Lang.Escape(Clan.clan_name))
        };
        // The own clan may also be in a loaded page, so it is filtered out there by seq: with 7 as
        // the own one, 9, 7, 5 becomes 7, 9, 5. If mine is null, no card is filtered out.
        Content.Show([.. mine == null ? [] : new[] { mine }, .. cards.Where(one => one.seq != mine?.seq)], Fill);
    }

    void Fill(SceneObject cell, Card card)
    {
        bool isMine = card == mine;
        cell.Name = card.name;
        cell.Get<Image>()!.Sprite = Resources.Load<Sprite>(card.visible ? "room/house_open" : "room/house_closed");
        cell.Part<Label>("Sign/ClanName").ShowVerbatim(card.name);
        var greeting = cell.Part<Label>("ShowGreeting/Greeting");
        greeting.Tags = false; // A player has written it.
        greeting.Fit(card.msg != ""
            ? card.msg
            : Lang.MSG(card.visible ? "CLAN_GREETING_NOT_REGISTER1" : "CLAN_GREETING_NOT_REGISTER2"));
        cell.Part<Label>("Owner").ShowVerbatim(card.master_nickname);
        cell.Part<Label>("PersonCount").Text = $"{card.user_count}";
        // Join appears on the selected clan while the player has none, Cancel on his own while he
        // waits for an answer. Either one takes the place of the public or private label.
        bool joins = card == chosen && Clan.state == State.None, waits = isMine && Clan.state == State.JoinWait;
        cell.Part<Label>("Condition").Text = joins || waits ? "" : Lang.MSG(card.visible ? "PUBLIC" : "PRIVATE");
        ClanResearchFlags.ShowSome(cell.Part("Buffs"), card.p_b_l, card.a_b_l);
        cell.Part("Select").Active = card == chosen;
        cell.Part("Join").Active = joins;
        cell.Part("Cancel").Active = waits;
        cell.Get<Button>()!.Tapped = () => Choose(card);
        cell.Part<Button>("Info").Tapped = () => Pages.InitClanInfoUI(card.name);
        cell.Part<Button>("ShowGreeting").Tapped = () => Read(card);
        cell.Part<Button>("Join").Tapped = () =>
            PopupMessage.QUESTION(null, card.name, Lang.MSG("ClanJoinQuestion"), Lang.MSG("ClanJoinRequire"),
                modal: true, () => Pages.Join(card.seq, card.master_nickname, WhileAlive(Reload)), null);
        cell.Part<Button>("Cancel").Tapped = () =>
            PopupMessage.QUESTION(null, "", Lang.MSG("CancelClanJoin"), "", modal: true, CancelJoin, null);

        void CancelJoin() => ClanJoinCancel.Request(WhileAlive((ClanJoinCancel _) => Reload()));
    }

    /// <summary>
    /// Handles a tap on a clan's greeting: the first tap selects the clan, the next one opens the full greeting.
    /// </summary>
    void Read(Card card)
    {
        // The own clan needs no selection first; its greeting opens at the first tap.
        if (card == chosen || card == mine) OpenGreeting(card);
        else Choose(card);
    }

    void Choose(Card card)
    {
        chosen = card;
        Refresh();
    }

    void OpenGreeting(Card card)
    {
        bool mayWrite = card == mine && Clan.IsClanStaff;
        // Readers see this text in place of an empty greeting. Staff get it only as the hint and
        // start with an empty input, so it can't be sent as the greeting by mistake.
        string nothing = Lang.MSG(card.visible ? "CLAN_GREETING_NOT_REGISTER1" : "CLAN_GREETING_NOT_REGISTER2");
        (Greeting.ReadOnly, Greeting.Text) = (!mayWrite, card.msg == "" && !mayWrite ? nothing : card.msg);
        GreetingMsg.Part<Label>("Box/Ribbon/Label").ShowVerbatim(card.name);
        GreetingMsg.Part<Label>("Box/Input/Hint").Text = nothing;
        // OnFrame fills the count in again, but only if the greeting can be edited.
        GreetingMsg.Part<Label>("Box/Count").Text = "";
        GreetingMsg.Part("Box/Buttons/Change").Active = mayWrite;
        GreetingMsg.Active = true;
        if (mayWrite) Greeting.Offer();
    }

    static void Warn(string text) => PopupMessage.MSG_WARNING(null, text, modal: true, null);
}
