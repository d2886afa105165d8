/*
 * Shows the members and applicants of one company, with details of the chosen one beside them.
 * InitClanInfo clears the old state, draws an empty list and calls Reload, whose reply fills the
 * fields and draws again. A touch on a mug changes the choice and redraws from the same fields
 * without a request. The choice is kept as a nickname, so it outlasts a reload that replaces the
 * member objects.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.ClanData;
using MemberData = Fablemarch.Game.Net.Http.ClanIntroduce.MemberData;

namespace Fablemarch.Lobby;

/// <summary>Everybody of one company: a mug each, and beside them whoever is chosen, with his banner and his fives.</summary>
public sealed class ClanInfoView : Screen
{
    const int Mugs = 6;

    ClanIntroduce.ClanInfo clan = new();
    MemberData[] members = [], guests = [];
    string clanName = "", selectedMemberName = "";
    /// <summary>
    /// True once the chosen member has been touched again, which is when his buttons may appear.
    /// </summary>
    bool hasButtons;

    public required Label ClanName { get; set; }
    public required Grid Content { get; set; }
    public required Button JoinConditionButton { get; set; }
    public required SceneObject JoinConditionCheckmark { get; set; }
    public required SceneObject JoinButton { get; set; }
    public required SceneObject Right { get; set; }
    public required UserBanner UserBannerPanel { get; set; }
    public required Label SyncText { get; set; }
    public required Label JoinDateText { get; set; }
    public required Label LastLoginText { get; set; }
    public required SceneObject RepresentHero { get; set; }
    public required Label RepresentHeroText { get; set; }

    static ClanData Company => ClanData.Instance;

    bool IsOwn => clanName == Company.clan_name;

    public void InitClanInfo(string name)
    {
        (clanName, selectedMemberName, members, guests) = (name, "", [], []);
        (ClanName.Tags, ClanName.Text) = (false, name);
        // Hidden until the reply arrives, because both click handlers read clan, which holds the
        // previous company's data until then.
        JoinButton.Active = JoinConditionButton.Object.Active = Right.Active = false;
        Draw();
        Reload();
    }

    /// <summary>
    /// On success the membership is recorded locally, as waiting if the reply is not visible, and
    /// closing the message opens the joined company's list.
    /// </summary>
    public void OnClickJoin() => ClanJoin.Request(clan.seq, reply =>
    {
        if (!reply.IsSucceed()) return;
        Company.setClanData(reply.name, clan.master_nickname, waits: !reply.visible);
        PopupMessage.MSG(null, "", Lang.FILLED(reply.visible ? "ClanSuccessVisible" : "ClanSuccessUnVisible", reply.name), modal: true, () => InitClanInfo(reply.name));
    });

    public void OnClickJoinCondition() => ClanChangeType.Request(!clan.visible, reply =>
    {
        if (!reply.IsSucceed()) return;
        // Stores the state that the server answered, then shows its opposite: the check mark is on
        // while the company is not visible.
        JoinConditionCheckmark.Active = !(clan.visible = reply.visible);
    });

    /// <summary>Asks anew, as after each deed: others may have done something, too.</summary>
    void Reload()
    {
        // Remembers which company was asked for, so that a late reply is dropped if another one
        // has been opened meanwhile.
        string asked = clanName;
        ClanIntroduce.Request(asked, reply =>
        {
            if (!reply.IsSucceed() || asked != clanName || !Object.ActiveInScene) return;
            clan = reply.clan;
            // Highest grade first, and within a grade the largest contribution first.
            members = [.. reply.user_list.OrderByDescending(one => one.clan_grade).ThenByDescending(one => one.clan_contribution)];
            guests = reply.wait_user_list;
            JoinButton.Active = Company.state == State.None;
            (JoinConditionButton.Object.Active, JoinConditionButton.Usable) = (IsOwn && Company.IsClanMaster, true);
            JoinConditionCheckmark.Active = !clan.visible;
            hasButtons = false;
            // Applies on first opening or when the chosen one is gone from the lists: falls back
            // to the player in his own company, otherwise to its master.
            if (Chosen == null) selectedMemberName = IsOwn ? UserData.Instance.Nickname ?? "" : clan.master_nickname;
            Draw();
            Show(Chosen);
        });
    }

    MemberData? Chosen => members.Concat(guests).FirstOrDefault(one => one.nickname == selectedMemberName);

    void Draw() => Content.Show([.. members, .. guests], Fill);

    void Fill(SceneObject mug, MemberData member)
    {
        // An applicant is recognised by his grade, not by the list he came from.
        bool isGuest = member.clan_grade == (int)CLAN_GRADE.NONE, isChosen = member.nickname == selectedMemberName;
        mug.Name = member.nickname;
        ClanGuestView.Write(mug.Find("NameText")!, isGuest ? $"{member.nickname} ({Lang.MSG("CLAN_WAIT_MEMBER")})" : member.nickname);
        mug.Get<Label>("NameText")!.Color = UIColor.GetColor(member.clan_grade == (int)CLAN_GRADE.MASTER ? UIColor.Color.YELLOW : isGuest ? UIColor.Color.NORMAL_DARK : UIColor.Color.NORMAL);
        mug.Find("Steam")!.Active = member.nickname == UserData.Instance.Nickname;
        // The sum of the character codes picks one of mugs 1 to 6, so a nickname gets the same mug
        // each time. "Ann" gives 65 + 110 + 110 = 285, 285 % 6 = 3, hence mug_4.
        mug.Get<Image>("ButtonImage")!.Sprite = Resources.Load<Sprite>($"room/mug_{member.nickname.Sum(letter => letter) % Mugs + 1}");
        mug.Find("MasterImage")!.Active = member.clan_grade == (int)CLAN_GRADE.MASTER;
        mug.Find("ManagerImage")!.Active = member.clan_grade == (int)CLAN_GRADE.MANAGER;
        mug.Find("ChoiceImage")!.Active = isChosen;
        mug.Get<Button>()!.Tapped = () => OnClickMember(member);
        // Only in the player's own company. An applicant's deeds appear as soon as he is chosen, a
        // member's only after a second touch.
        var deeds = isChosen && (hasButtons || isGuest) && IsOwn ? MemberDeeds.Of(member, Reload) : [];
        mug.Find("Buttons")!.Active = deeds.Length > 0;
        // There is room for two deeds; buttons without one are hidden.
        for (int i = 0; i < 2; i++)
        {
            var button = mug.Get<Button>($"Buttons/Button{i + 1}")!;
            button.Object.Active = i < deeds.Length;
            if (i >= deeds.Length) continue;
            button.Object.Get<Label>($"ButtonText{i + 1}")!.Text = Lang.MSG(deeds[i].Label);
            button.Tapped = deeds[i].Do;
        }
    }

    /// <summary>The first touch shows him, the second one what may be done with him.</summary>
    void OnClickMember(MemberData member)
    {
        // Must be compared before the next line overwrites the name. Touching A, A, B gives false,
        // true, false.
        hasButtons = selectedMemberName == member.nickname;
        selectedMemberName = member.nickname;
        Draw();
        if (!hasButtons) Show(member);
    }

    void Show(MemberData? member)
    {
        Right.Active = member != null;
        if (member == null) return;
        SyncText.Text = UserData.SYNC_WITH_COLOR(Rules.Bond.StepOf(member.exp));
        UserBannerPanel.SetDataByNickName(member.nickname);
        (JoinDateText.Text, LastLoginText.Text) = (Local(member.join_date), Local(member.last_login));
        var hero = StageUnitScript.GET(member.hero_info.id)!;
        RepresentHero.Get<Portrait>()!.Figure = hero.template;
        RepresentHeroText.Text = $"{hero.name} ({member.hero_info.rank}/{member.hero_info.tech})";
        ShowFaces("World", member.l_world, member.s_world);
        ShowFaces("League", member.l_league, member.s_league);
        ShowFaces("Defence", member.l_defence, member.s_defence);
        ShowFaces("Summon", member.l_summon, member.s_summon);
        ShowFaces("Conquest", member.l_conquest, member.s_conquest);
        ShowFaces("Competition", member.l_competition, member.s_competition);
    }

    void ShowFaces(string kind, ClanIntroduce.LineupData lineup, int[] skins)
    {
        // An entry that is not a number becomes 0 instead of being dropped, so each hero keeps the
        // position by which his skin is found: "12,x,7" gives 12, 0, 7.
        int[] five = [.. lineup.line_up.Split(',').Select(one => int.TryParse(one, out int id) ? id : 0)];
        Right.Get<Row>($"Lineups/{kind}LineUpFace/Faces")!.Show(five.Index().ToArray(), (face, hero) =>
        {
            // A skins array that is too short yields 0, which means the plain template without a
            // suffix.
            int skin = skins.ElementAtOrDefault(hero.Index);
            string template = StageUnitScript.GET(hero.Item)?.template ?? "";
            face.Get<Image>()!.Sprite = HeroFace.GET_FACE_SPRITE(skin > 0 ? $"{template}_{skin}" : template);
        });
    }

    /// <summary>
    /// A time without an offset is read as UTC and converted to the device's local time; text that
    /// can't be parsed gives an empty label.
    /// </summary>
    static string Local(string time) =>
        DateTime.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var moment) ? moment.ToString("yyyy.MM.dd HH:mm:ss", CultureInfo.InvariantCulture) : "";
}
