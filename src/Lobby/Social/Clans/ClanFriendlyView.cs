using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.Net.Http.ClanFriendlyBattleHistoryList;
using Member = Fablemarch.Game.Net.Http.ClanInfo.ClanUserName;

namespace Fablemarch.Lobby;

/// <summary>Friendly battles within the clan. A touch on a member shows his lineup as the opponent.</summary>
public sealed class ClanFriendlyView : Screen
{
    Member[] members = [];

    /// <summary>The best hero of each member, by the member's nickname. Empty until the server has sent them.</summary>
    Dictionary<string, ClanIntroduce.HeroInfo> best = [];

    string selected = "";

    public required Label ClanName { get; set; }
    public required SceneObject Left { get; set; }
    public required Grid Content { get; set; }
    public required Column Records { get; set; }
    public required SceneObject Silence { get; set; }
    public required Portrait Guest { get; set; }
    public required SceneObject Host { get; set; }
    public required SceneObject Basket { get; set; }

    /// <summary>The best heroes of the player and of the selected opponent, which show how strong both are.</summary>
    public required SceneObject Strengths { get; set; }

    public required HeroLineupController HeroLineupController { get; set; }
    public required SceneObject HeroLineupControllerClose { get; set; }
    public required SceneObject Tabs { get; set; }

    static ClanData Clan => ClanData.Instance;

    /// <summary>Whether a member is selected as the opponent.</summary>
    internal bool IsOpponentChosen => HeroLineupController.Object.ActiveInScene;

    public void CloseHeroLineupController()
    {
        selected = "";
        Refresh();
    }

    protected override void OnCreate()
    {
        HeroLineupController.SetData(LineupManager.KIND.FRIENDLY);
        Records.Show(Array.Empty<ClanFriendlyHistory>(), ShowRecord);
    }

    protected override void OnShow()
    {
        Clan.OnChangeClanMember += Refresh;
        Clan.ChangeBuffEvent += ShowFlags;
        Clan.Changed += Reload;
        ClanName.ShowVerbatim(Clan.clan_name);
        Guest.Figure = FaceOf(LineupManager.Instance.GetLineup(LineupManager.KIND.FRIENDLY, 0)?.ID ?? 0, 0);
        Content.Object.Parent!.Get<ScrollArea>()!.Offset = Records.Object.Parent!.Get<ScrollArea>()!.Offset = default;
        ShowFlags();
        Refresh();
        Reload();
    }

    protected override void OnHide()
    {
        Clan.OnChangeClanMember -= Refresh;
        Clan.ChangeBuffEvent -= ShowFlags;
        Clan.Changed -= Reload;
    }

    void ShowFlags() => ClanResearchFlags.ShowOwn(Left);

    void Reload() => ClanInfo.Request(WhileAlive((ClanInfo reply) =>
    {
        if (!reply.IsSucceed() || !Object.ActiveInScene) return;
        members = [.. reply.user_list.OrderByDescending(member => member.clan_grade)
            .ThenByDescending(member => member.clan_contribution)];
        Refresh();
        ClanIntroduce.Request(Clan.clan_name, WhileAlive((ClanIntroduce clan) =>
        {
            if (clan.IsSucceed())
                best = clan.user_list.ToDictionary(static member => member.nickname, static member => member.hero_info);
            Refresh();
        }));
        ClanFriendlyBattleHistoryList.Request(WhileAlive((ClanFriendlyBattleHistoryList board) =>
        {
            if (!board.IsSucceed()) return;
            Silence.Active = board.list.Length == 0;
            Records.Show([.. board.list.OrderByDescending(one => one.t, StringComparer.Ordinal)], ShowRecord);
        }));
    }));

    /// <summary>Shows the clan's members. The battle panel is only visible while one of them is selected.</summary>
    void Refresh()
    {
        OnlineStatusIcon.Show(Content, members, (cell, member) =>
        {
            OnlineStatusIcon.ShowMember(cell, member.nickname, member.clan_grade, member.clan_contribution, isOwn: true,
                isChosen: member.nickname == selected);
            cell.Part("Buttons").Active = false;
            cell.Get<Button>()!.Tapped = () => onClickMember(member);
        });
        bool isAsked = members.Any(one => one.nickname == selected);
        HeroLineupController.Object.Active = HeroLineupControllerClose.Active = Host.Active = isAsked;
        Tabs.Active = Basket.Active = !isAsked;
        Strengths.Active = ShowStrength("Own", UserData.Instance.Nickname ?? "") & ShowStrength("Other", selected);
    }

    /// <summary>Shows the levels of a member's best hero. Returns false if they aren't known.</summary>
    bool ShowStrength(string place, string nickname)
    {
        if (!best.TryGetValue(nickname, out var hero)) return false;
        Strengths.Part<Label>($"{place}/Label").Text = Lang.Format("CLAN_GARDEN_STRENGTH", hero.rank, hero.tech);
        return true;
    }

    /// <summary>
    /// Selects the tapped clan member as the opponent. If the player taps his own row, the selection is cleared.
    /// </summary>
    void onClickMember(Member member)
    {
        selected = member.nickname == UserData.Instance.Nickname ? "" : member.nickname;
        Refresh();
        if (selected == "") return;
        GameMaster.Instance.SelectedBattle.Opponent = new(selected);
        int[] lineup = UIDefine.CONVERT_STRING_TO_INT_ARR(member.l_friendly);
        HeroLineupController.SetEnemyClanFriendly(lineup, member.s_friendly);
        Host.Get<Portrait>()!.Figure = FaceOf(lineup[0], member.s_friendly.FirstOrDefault());
    }

    static string FaceOf(int hero, int skin)
    {
        if (StageUnitScript.GET(hero)?.template is not { } figure) return "";
        return skin > 0 ? $"{figure}_{skin}" : figure;
    }

    /// <summary>
    /// Shows the result of a friendly battle. If the player was challenged, he sees it from his own side; everybody
    /// else sees it from the challenger's side.
    /// </summary>
    static void ShowRecord(SceneObject slip, ClanFriendlyHistory match)
    {
        bool isHost = match.d_n == UserData.Instance.Nickname, isWon = match.r == "W" != isHost;
        var (text, other) = isHost ? (match.d_n, match.a_n) : (match.a_n, match.d_n);
        string result = $"<color={(isWon ? "greenL" : "redL")}>{Lang.MSG(isWon ? "WIN" : "DEFEAT")}</color>";
        slip.Part<Label>("Content").Text =
            Lang.Format("CLAN_FRIENDLY_RECORD", Lang.Escape(text), Lang.Escape(other), result);
        slip.Part<Label>("Date").Text = ClanMainView.When(match.t);
    }
}
