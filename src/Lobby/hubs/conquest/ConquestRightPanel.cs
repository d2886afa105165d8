/*
 * Shows one of five sheets beside the conquest map and fills it from the march, the party and the
 * clan. Open sets the division, switches the panels and then calls Fill, which picks the filler
 * for that division. While the panel is shown, events from the march, the party manager and the
 * clan lead back to Fill, so the open sheet follows the data. The chat phrases are the exception:
 * they are laid out once, on creation. Shut only deactivates the object, and division keeps its
 * last value.
 */
using System.Globalization;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Beside the fire and the map: the box that waits at the end, one's fights, good company, whom one may call, and what one may say.</summary>
public sealed class ConquestRightPanel : Screen
{
    /// <summary>
    /// Indexed by the number of the PanelDivision, so both must keep the same order: Invite is 3
    /// and takes "INVITE".
    /// </summary>
    static readonly IReadOnlyList<string> titles = ["RESULT_REWARDS", "RECORD", "CLAN", "INVITE", "CHAT_MACRO"];

    /// <summary>The sheet has room for no more.</summary>
    const int MostRows = 7;

    PanelDivision division;

    public enum PanelDivision { Box, Record, Buff, Invite, Macro }

    public required Label Title { get; set; }
    public required SceneObject BoxLock { get; set; }
    public required SceneObject BoxPanel { get; set; }
    public required Layout RecordPanel { get; set; }
    public required SceneObject BuffPanel { get; set; }
    public required Layout InvitePanel { get; set; }

    /// <summary>Says how a list is filled.</summary>
    public required Label Empty { get; set; }

    public required Layout MacroPanel { get; set; }

    static ConquestGameManager March => ConquestGameManager.Instance;

    /// <summary>The same button shuts it.</summary>
    public void OnClickDivisionButton(PanelDivision wanted)
    {
        // The division alone does not tell whether the panel is open, because it outlives Shut and
        // starts as Box. Without the check of Active, the first press on Box would shut a panel
        // that was never opened.
        if (Object.Active && division == wanted) Shut();
        else Open(wanted);
    }

    public void Open(PanelDivision wanted)
    {
        // Must be set before Fill, which reads the field and not the parameter.
        division = wanted;
        Object.Active = true;
        Title.Text = Lang.MSG(titles[(int)wanted]);
        BoxPanel.Active = wanted == PanelDivision.Box;
        RecordPanel.Object.Active = wanted == PanelDivision.Record;
        BuffPanel.Active = wanted == PanelDivision.Buff;
        InvitePanel.Object.Active = wanted == PanelDivision.Invite;
        MacroPanel.Object.Active = wanted == PanelDivision.Macro;
        Fill();
    }

    public void Shut() => Object.Active = false;

    protected override void OnCreate()
    {
        Object.Add<Popup>().CloseAction = Shut;
        // The sort is stable, so phrases of the same kind stay in the order of GET_LIST. Those of
        // the highest kind come first and are the last to be cut off by the limit of seven.
        MacroPanel.Show<MacroScript>([.. MacroScript.GET_LIST(MacroScript.Kind.Conquest).OrderByDescending(phrase => phrase.kind).Take(MostRows)],
            static (button, phrase) =>
        {
            button.Part<Label>("Label").Text = phrase.desc;
            button.Get<Button>()!.Tapped = () => ConquestMacroChat.REQ(phrase.id);
        });
    }

    protected override void OnShow()
    {
        // Two of these events are static and the third belongs to the clan's data, so they can
        // outlive the panel. OnHide must take off each handler added here, or a hidden panel would
        // go on being filled, and twice after the next show.
        ConquestGameManager.OnAddRecordData += Renew;
        ConquestPartyManager.OnChangeUserData += Fill;
        ClanData.Instance.OnChangeClanMember += Fill;
    }

    protected override void OnHide()
    {
        ConquestGameManager.OnAddRecordData -= Renew;
        ConquestPartyManager.OnChangeUserData -= Fill;
        ClanData.Instance.OnChangeClanMember -= Fill;
    }

    /// <summary>
    /// Drops the record, since the whole list is built anew. It is a named method so that OnHide
    /// can remove the same handler that OnShow added.
    /// </summary>
    void Renew(ConquestGameManager.Record _) => Fill();

    void Fill()
    {
        // Hidden first because Say only ever turns it on; otherwise the message of one sheet would
        // stay on the next.
        Empty.Object.Active = false;
        switch (division)
        {
            // The lock goes only when both hold, on a conquest and the conquest over. During a
            // march that still runs, IsOver is false and the lock stays.
            case PanelDivision.Box: BoxLock.Active = !March.IsOnConquest || !March.IsOver; break;
            case PanelDivision.Record: ShowRecords(); break;
            case PanelDivision.Buff: ShowCompany(); break;
            case PanelDivision.Invite: ShowFriends(); break;
        }
    }

    void ShowRecords()
    {
        if (March.Records.Count == 0) Say("CONQUEST_NO_RECORD");
        // The last entry of Records comes first, and six rows at most are shown, one fewer than on
        // the other lists.
        RecordPanel.Show<ConquestGameManager.Record>([.. March.Records.AsEnumerable().Reverse().Take(MostRows - 1)], Write);
    }

    void Say(string key) => (Empty.Object.Active, Empty.Text) = (true, Lang.MSG(key));

    void Write(SceneObject row, ConquestGameManager.Record record)
    {
        var place = ConquestScript.GET(record.id)!;
        // A record whose stage has no data now is drawn with named_id 0 instead of failing.
        row.Part<Image>("Icon").Sprite = ConquestStage.IconOf(place.stage_kind, March.GetStageData(record.id)?.named_id ?? 0);
        row.Part<Label>("Title").Text = place.name;
        row.Part<Label>("Nickname").ShowVerbatim(record.nickname);
        var result = row.Part<Label>("Result");
        (result.Text, result.Color) = (Lang.MSG(record.result ? "WIN" : "DEFEAT"), Interface.Palette[record.result ? "greenD" : "redD"]);
        row.Part<Label>("Time").Text = record.time.ToString("HH:mm", CultureInfo.InvariantCulture);
    }

    /// <summary>How many of one company make each other stronger.</summary>
    void ShowCompany()
    {
        // Each count needs its own label, "PartyBuff3" and so on up to PartySize, and an entry in
        // ClanAttackBonus. A share of 0.15 is written as 15; rounding comes before the cast, which
        // would otherwise cut 14.99 down to 14. With four clan members the lines for 3 and 4 are
        // green and higher ones pale.
        for (int count = 3; count <= ConquestRanks.PartySize; count++)
        {
            var line = BuffPanel.Part<Label>($"PartyBuff{count}");
            (line.Text,
                line.Color) = (Lang.FORMAT("CONQUEST_BUFF", count, (int)MathF.Round(ConquestMode.ClanAttackBonus[count] * 100)),
                    Interface.Palette[March.ClanMemberCount >= count ? "greenD" : "ink3"]);
        }
    }

    /// <summary>Shows the members of the player's clan who are there and can come.</summary>
    void ShowFriends()
    {
        var clan = ClanData.Instance;
        // A name must be both among the clan's connected members and among the party manager's
        // Guests. The ordinal sort comes before the cut, so the same seven names stay in the same
        // places at each refill.
        string[] friends = clan.state != ClanData.State.Join
            ? []
            : [.. clan.connect_member_list.Where(ConquestPartyManager.Instance.Guests.Contains).Order(StringComparer.Ordinal).Take(MostRows)];
        // Having no clan is told apart from having a clan with nobody to call, though the list is
        // empty in both cases.
        if (clan.state != ClanData.State.Join) Say("CONQUEST_INVITE_NONE");
        else if (friends.Length == 0) Say("CONQUEST_INVITE_AWAY");
        InvitePanel.Show(friends, (button, name) =>
        {
            button.Part<Label>("Label").ShowVerbatim(name);
            button.Get<Button>()!.Tapped = () => ConquestPartyManager.Instance.InviteUser(name);
        });
    }
}
