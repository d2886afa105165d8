/*
 * Shows the members and applicants of the clan that InitClanInfo names, and details of the
 * selected one. Reload requests the data; the answer reaches ShowReply through a callback for
 * another clan and through ChangeMemberEvent for the player's own. ShowReply replaces clan,
 * members and guests, settles the selection and redraws both the grid and the right side. Taps
 * change only selectedMemberName and hasButtons, from which Fill decides which action buttons a
 * cell has.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.ClanData;
using MemberData = Fablemarch.Game.Net.Http.ClanIntroduce.MemberData;

namespace Fablemarch.Lobby;

/// <summary>Page with the members of a clan, and with the banner and the lineups of the selected member.</summary>
public sealed class ClanInfoView : Screen
{
    ClanIntroduce.ClanInfo clan = new();
    MemberData[] members = [], guests = [];
    /// <summary>
    /// The selection is kept as a name because each reply brings new member data; Chosen looks the
    /// name up again.
    /// </summary>
    string clanName = "", selectedMemberName = "";
    /// <summary>
    /// Set when the selected member is tapped again. Applicants show their buttons without it.
    /// </summary>
    bool hasButtons;

    public required Label ClanName { get; set; }
    public required Grid Content { get; set; }
    public required Button JoinConditionButton { get; set; }
    public required SceneObject JoinConditionCheckmark { get; set; }
    public required SceneObject JoinButton { get; set; }
    public required SceneObject Left { get; set; }
    public required SceneObject Right { get; set; }
    public required UserBanner UserBannerPanel { get; set; }
    public required Label SyncText { get; set; }
    public required Label JoinName { get; set; }
    public required Label JoinDateText { get; set; }
    public required Label LastLoginText { get; set; }
    public required SceneObject RepresentHero { get; set; }
    public required Label RepresentHeroText { get; set; }

    static ClanData Clan => ClanData.Instance;

    /// <summary>Whether the members of another clan are shown.</summary>
    internal bool IsOtherClan => Object.Active && !IsOwn;

    /// <summary>
    /// Compared on each use, so the answer changes with the player's clan name. ClanGuestView also
    /// shows that name while an application waits, so true doesn't prove membership.
    /// </summary>
    bool IsOwn => clanName == Clan.clan_name;

    public void InitClanInfo(string name)
    {
        clanName = name;
        selectedMemberName = "";
        members = [];
        guests = [];
        Content.Object.Parent!.Get<ScrollArea>()!.Offset = default;
        ClanName.ShowVerbatim(name);
        // These stay hidden until ShowReply, because clan still holds the previous data and
        // OnClickJoin would send its seq.
        JoinButton.Active = JoinConditionButton.Object.Active = Right.Active = false;
        ShowFlags();
        Refresh();
        Reload();
    }

    public void OnClickJoin() =>
        Object.GetAbove<ClanView>()!.Join(clan.seq, clan.master_nickname, WhileAlive(() => InitClanInfo(clan.name)));

    /// <summary>
    /// Requests the opposite of the present visibility, then stores what the server answers. The
    /// checkmark shows the negation: it is on while the clan isn't visible.
    /// </summary>
    public void OnClickJoinCondition() => ClanChangeType.Request(!clan.visible, WhileAlive((ClanChangeType reply) =>
    {
        if (!reply.IsSucceed()) return;
        JoinConditionCheckmark.Active = !(clan.visible = reply.visible);
    }));

    /// <summary>
    /// Requests the members. Called after each action, too, because others may have changed something.
    /// </summary>
    void Reload()
    {
        // The answer about the player's own clan arrives through ChangeMemberEvent.
        if (IsOwn) ClanIntroduce.Request(clanName, null);
        else ClanIntroduce.Request(clanName, WhileAlive<ClanIntroduce>(ShowReply));
    }

    void ShowReply(ClanIntroduce reply)
    {
        // Drops an answer that no longer fits, for example the one for clan A when the player has
        // already opened clan B.
        if (!reply.IsSucceed() || reply.clan.name != clanName || !Object.ActiveInScene) return;
        // Must be read before the lists are replaced, since Chosen searches them and would then
        // give the new grade.
        var (before, grade) = (selectedMemberName, Chosen?.clan_grade);
        clan = reply.clan;
        ShowFlags();
        members = [.. reply.user_list.OrderByDescending(member => member.clan_grade)
            .ThenByDescending(member => member.clan_contribution)];
        guests = reply.wait_user_list;
        JoinButton.Active = Clan.state == State.None;
        JoinConditionButton.Object.Active = IsOwn && Clan.IsClanMaster;
        JoinConditionCheckmark.Active = !clan.visible;
        // Applies on the first load and when the selected member is gone: the player himself is
        // selected in his own clan, the master in another.
        if (Chosen == null) selectedMemberName = IsOwn ? UserData.Instance.Nickname ?? "" : clan.master_nickname;
        // The buttons stay open unless the selection or the member's role has changed.
        hasButtons &= selectedMemberName == before && Chosen?.clan_grade == grade;
        Refresh();
        Show(Chosen);
    }

    protected override void OnShow()
    {
        Clan.Changed += Reload;
        Clan.ChangeBuffEvent += ShowFlags;
        Clan.ChangeMemberEvent += ShowReply;
        Clan.OnChangeClanMember += Refresh;
    }

    /// <summary>
    /// Must mirror OnShow. A handler left behind would be added again at the next OnShow and run
    /// twice per event.
    /// </summary>
    protected override void OnHide()
    {
        Clan.Changed -= Reload;
        Clan.ChangeBuffEvent -= ShowFlags;
        Clan.ChangeMemberEvent -= ShowReply;
        Clan.OnChangeClanMember -= Refresh;
    }

    void ShowFlags()
    {
        if (IsOwn) ClanResearchFlags.ShowOwn(Left);
        else ClanResearchFlags.Show(Left, clan.p_b_l, clan.a_b_l);
    }

    /// <summary>
    /// Null if the name is in neither list, as before the first reply.
    /// </summary>
    MemberData? Chosen => members.Concat(guests).FirstOrDefault(member => member.nickname == selectedMemberName);

    void Refresh() => OnlineStatusIcon.Show(Content, [.. members, .. guests], Fill);

    void Fill(SceneObject cell, MemberData member)
    {
        bool isGuest = member.clan_grade == (int)CLAN_GRADE.NONE, isChosen = member.nickname == selectedMemberName;
        OnlineStatusIcon.ShowMember(cell, member.nickname, member.clan_grade, member.clan_contribution, IsOwn,
            isChosen);
        cell.Get<Button>()!.Tapped = () => OnClickMember(member);
        // Only the own clan offers actions. A member needs a second tap, an applicant just the
        // selection.
        var actions = isChosen && (hasButtons || isGuest) && IsOwn
            ? ClanMemberActions.Of(member, WhileAlive(Reload))
            : [];
        cell.Part("Buttons").Active = actions.Length > 0;
        // A cell has two buttons. With one action, Button1 is set up and Button2 hidden.
        for (int i = 0; i < 2; i++)
        {
            var button = cell.Part<Button>($"Buttons/Button{i + 1}");
            button.Object.Active = i < actions.Length;
            if (i >= actions.Length) continue;
            button.Object.Part<Label>($"ButtonText{i + 1}").Text = Lang.MSG(actions[i].Label);
            button.Tapped = actions[i].Do;
        }
    }

    /// <summary>
    /// Handles a tap on a member: the first one selects him, the second one shows the possible actions, such as a
    /// dismissal.
    /// </summary>
    void OnClickMember(MemberData member)
    {
        // Must be compared before the name is overwritten, or the first tap would already open the
        // buttons.
        hasButtons = selectedMemberName == member.nickname;
        selectedMemberName = member.nickname;
        Refresh();
        if (!hasButtons) Show(member);
    }

    void Show(MemberData? member)
    {
        Right.Active = member != null;
        if (member == null) return;
        SyncText.Text = UserData.SYNC_WITH_COLOR(Rules.SyncLevels.StepOf(member.exp));
        UserBannerPanel.SetDataByNickName(member.nickname);
        JoinName.Text = Lang.MSG(member.clan_grade == (int)CLAN_GRADE.NONE ? "CLAN_ASKED_ON" : "CLAN_SINCE");
        JoinDateText.Text = FormatLocalTime(member.join_date, "d");
        LastLoginText.Text = FormatLocalTime(member.last_login, "g");
        var hero = StageUnitScript.GET(member.hero_info.id)!;
        var portrait = RepresentHero.Get<Portrait>()!;
        // The player's own hero appears in his current outfit if he owns it; otherwise the hero's
        // plain figure is used.
        portrait.Outfit = member.nickname == UserData.Instance.Nickname && HeroData.GET(hero.id) is { IsOwn: true } own
            ? Outfit.From(own)
            : null;
        if (portrait.Outfit == null) portrait.Figure = hero.template;
        RepresentHeroText.Text = $"{hero.name} · {Lang.Format("HERO_RANK_NUMBER", member.hero_info.rank)}";
        ShowFaces("World", member.l_world, member.s_world);
        ShowFaces("League", member.l_league, member.s_league);
        ShowFaces("Defence", member.l_defence, member.s_defence);
        ShowFaces("Summon", member.l_summon, member.s_summon);
        ShowFaces("Conquest", member.l_conquest, member.s_conquest);
        // Before the first competition nobody has a lineup for it.
        Right.Part("Lineups/CompetitionLineUpFace").Active = UserRecord.Instance.TotalCompetition > 0;
        ShowFaces("Competition", member.l_competition, member.s_competition);
    }

    void ShowFaces(string kind, ClanIntroduce.LineupData lineup, int[] skins)
    {
        // Unreadable entries become 0 instead of being left out, so "12,,7" gives 12, 0, 7 and
        // each hero keeps the position of his skin.
        int[] five = [.. lineup.line_up.Split(',').Select(text => int.TryParse(text, out int id) ? id : 0)];
        Right.Part<Row>($"Lineups/{kind}LineUpFace/Faces").Show(five.Index().ToArray(), (face, hero) =>
        {
            // A missing skin counts as 0, which selects the plain template; skin 2 would add "_2"
            // to its name.
            int skin = skins.ElementAtOrDefault(hero.Index);
            string template = StageUnitScript.GET(hero.Item)?.template ?? "";
            face.Get<Image>()!.Sprite = HeroFace.GET_FACE_SPRITE(skin > 0 ? $"{template}_{skin}" : template);
        });
    }

    /// <summary>
    /// A time without a zone is read as UTC and converted to local time: 23:00 appears as 01:00 of
    /// the next day two hours further east. Unreadable text gives an empty label.
    /// </summary>
    static string FormatLocalTime(string time, string format) =>
        DateTime.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var moment)
            ? moment.ToString(format, Lang.Notation)
            : "";
}
