/*
 * Draws the side panel as one of five pages and keeps the visible page up to date. Open stores the
 * page in `division`, activates its object and calls Fill, which redraws that page from the data
 * of the conquest, party and clan managers. While the panel is shown, their events call Fill
 * again. Invitations that still wait to be sent are instead compared in each frame. The phrases
 * are the exception: OnCreate builds their buttons once.
 */
using System.Globalization;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel beside the campfire and the map. Its pages show the reward, the fights so far, the clan bonus, players to
/// invite, and phrases.
/// </summary>
public sealed class ConquestRightPanel : Screen
{
    /// <summary>
    /// Indexed by the number of a PanelDivision, so both must keep the same order.
    /// </summary>
    static readonly IReadOnlyList<string> titles = ["RESULT_REWARDS", "RECORD", "CLAN", "INVITE", "CHAT_MACRO"];

    /// <summary>Highest number of rows that fit on the panel.</summary>
    const int MostRows = 7;

    /// <summary>
    /// Keeps its value when the panel is shut, so it names the visible page only while the object
    /// is active.
    /// </summary>
    PanelDivision division;
    /// <summary>
    /// Names from UnsentInvitations as OnFrame last saw them. ShowFriends disables the buttons of
    /// these players.
    /// </summary>
    string[] unsent = [];

    public enum PanelDivision { Box, Record, Buff, Invite, Macro }

    public required Label Title { get; set; }
    public required SceneObject BoxLock { get; set; }
    public required SceneObject BoxPanel { get; set; }
    public required Layout RecordPanel { get; set; }
    public required SceneObject BuffPanel { get; set; }
    public required Layout InvitePanel { get; set; }

    /// <summary>Text that is shown instead of an empty list.</summary>
    public required Label Empty { get; set; }

    public required Layout MacroPanel { get; set; }

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    /// <summary>Nicknames of the players whose invitation the server hasn't confirmed yet.</summary>
    static IEnumerable<string> UnsentInvitations =>
        Nets.CONQUEST.GetDelayed().OfType<ConquestInvite.Guest>().Select(static guest => guest.nickname);

    /// <summary>Opens a page of the panel, or closes the panel if this page is already open.</summary>
    public void OnClickDivisionButton(PanelDivision wanted)
    {
        // The page alone isn't enough: after Shut, `division` still holds the last page, and its
        // button must open it again.
        if (Object.Active && division == wanted) Shut();
        else Open(wanted);
    }

    public void Open(PanelDivision wanted)
    {
        division = wanted;
        Object.Active = true;
        Title.Text = Lang.MSG(titles[(int)wanted]);
        BoxPanel.Active = wanted == PanelDivision.Box;
        RecordPanel.Object.Active = wanted == PanelDivision.Record;
        BuffPanel.Active = wanted == PanelDivision.Buff;
        InvitePanel.Object.Active = wanted == PanelDivision.Invite;
        MacroPanel.Object.Active = wanted == PanelDivision.Macro;
        // OnHide removes the event handlers, so changes from the time when the panel was hidden
        // are picked up here.
        Fill();
    }

    public void Shut() => Object.Active = false;

    protected override void OnCreate()
    {
        Object.Add<Popup>().CloseAction = Shut;
        // Takes the phrases with the highest `kind`. The sort is stable, so phrases of equal kind
        // keep the order of the list.
        MacroPanel.Show<MacroScript>(
            [.. MacroScript.GET_LIST(MacroScript.Kind.Conquest).OrderByDescending(phrase => phrase.kind)
                .Take(MostRows)], static (button, phrase) =>
        {
            button.Part<Label>("Label").Text = phrase.desc;
            button.Get<Button>()!.Tapped = () =>
            {
                if (ChattingPopupManager.CanSayMore(Nets.CONQUEST)) ConquestMacroChat.REQ(phrase.id);
            };
        });
    }

    /// <summary>
    /// Each handler added here must be removed in OnHide. Otherwise the events would keep calling a
    /// hidden panel, and twice after it is shown again.
    /// </summary>
    protected override void OnShow()
    {
        ConquestGameManager.OnAddRecordData += Renew;
        ConquestGameManager.RecordsRestored += Fill;
        ConquestPartyManager.OnChangeUserData += Fill;
        ClanData.Instance.OnChangeClanMember += Fill;
    }

    protected override void OnHide()
    {
        ConquestGameManager.OnAddRecordData -= Renew;
        ConquestGameManager.RecordsRestored -= Fill;
        ConquestPartyManager.OnChangeUserData -= Fill;
        ClanData.Instance.OnChangeClanMember -= Fill;
    }

    protected override void OnFrame()
    {
        // The comparison also depends on the order of names. On other pages `unsent` may be out of
        // date; the first frame on the invite page corrects it.
        if (division != PanelDivision.Invite || unsent.SequenceEqual(UnsentInvitations)) return;
        unsent = [.. UnsentInvitations];
        Fill();
    }

    /// <summary>Shows the list again when there is news.</summary>
    void Renew(ConquestGameManager.Record _) => Fill();

    /// <summary>
    /// Hides the text for empty lists first, because it is shared by the pages and would otherwise
    /// remain after a change of page. The page's own method shows it again if needed.
    /// </summary>
    void Fill()
    {
        Empty.Object.Active = false;
        switch (division)
        {
            // The lock disappears only when the player is on a conquest and that conquest is over.
            case PanelDivision.Box: BoxLock.Active = !Conquest.IsOnConquest || !Conquest.IsOver; break;
            case PanelDivision.Record: ShowRecords(); break;
            case PanelDivision.Buff: ShowCompany(); break;
            case PanelDivision.Invite: ShowFriends(); break;
        }
    }

    void ShowRecords()
    {
        if (Conquest.Records.Count == 0) ShowEmptyText("CONQUEST_NO_RECORD");
        // Newest first: of 10 records, it shows the 10th down to the 5th. AsEnumerable selects the
        // Reverse that leaves the shared list untouched; the list's own Reverse would turn it
        // round in place, and ConquestStage relies on its order.
        RecordPanel.Show<ConquestGameManager.Record>([.. Conquest.Records.AsEnumerable().Reverse().Take(MostRows - 1)],
            Write);
    }

    void ShowEmptyText(string key) => (Empty.Object.Active, Empty.Text) = (true, Lang.MSG(key));

    void Write(SceneObject row, ConquestGameManager.Record record)
    {
        var place = ConquestScript.GET(record.id)!;
        row.Part<Image>("Icon").Sprite =
            ConquestStage.IconOf(place.stage_kind, Conquest.GetStageData(record.id)?.named_id ?? 0);
        row.Part<Label>("Title").Text = place.name;
        row.Part<Label>("Nickname").ShowVerbatim(record.nickname);
        var result = row.Part<Label>("Result");
        result.Text = Lang.MSG(record.result ? "WIN" : "DEFEAT");
        result.Color = Interface.Palette[record.result ? "greenD" : "redD"];
        // In a format, the colon stands for the culture's time separator. The invariant culture
        // keeps it a colon.
        row.Part<Label>("Time").Text = record.time.ToString("HH:mm", CultureInfo.InvariantCulture);
    }

    /// <summary>Shows the attack bonuses for conquest parties with several members from the same clan.</summary>
    void ShowCompany()
    {
        // BuffPanel needs a label for each count from PartyBuff3 up to the party size. With 4 clan
        // members, the lines for 3 and 4 are green and the others grey.
        for (int count = 3; count <= ConquestRanks.PartySize; count++)
        {
            var line = BuffPanel.Part<Label>($"PartyBuff{count}");
            line.Text =
                Lang.Format("CONQUEST_BUFF", count, (int)MathF.Round(ConquestMode.ClanAttackBonus[count] * 100));
            line.Color = Interface.Palette[Conquest.ClanMemberCount >= count ? "greenD" : "ink3"];
        }
    }

    /// <summary>Shows clan members who are online and can join the party.</summary>
    void ShowFriends()
    {
        var clan = ClanData.Instance;
        // Only names that are both online in the clan and among the party's Guests remain. Sorting
        // keeps the buttons in a steady order when the list is drawn again.
        string[] friends = clan.state != ClanData.State.Join
            ? []
            : [.. clan.connect_member_list.Where(ConquestPartyManager.Instance.Guests.Contains)
                .Order(StringComparer.Ordinal).Take(MostRows)];
        if (clan.state != ClanData.State.Join) ShowEmptyText("CONQUEST_INVITE_NONE");
        else if (friends.Length == 0) ShowEmptyText("CONQUEST_INVITE_AWAY");
        InvitePanel.Show(friends, (button, name) =>
        {
            bool isAsked = ConquestPartyManager.Instance.Asked.Contains(name);
            // Here the name becomes part of a formatted text, so it is escaped first. A name on
            // its own is shown verbatim.
            if (isAsked) button.Part<Label>("Label").Text = Lang.Format("CONQUEST_INVITED", Lang.Escape(name));
            else button.Part<Label>("Label").ShowVerbatim(name);
            // A player can't be invited again while the server lists him as asked or his
            // invitation still waits to be sent.
            button.Get<Button>()!.Usable = !isAsked && !unsent.Contains(name);
            button.Get<Button>()!.Tapped = () => ConquestPartyManager.Instance.InviteUser(name);
        });
    }
}
