namespace Fablemarch.Lobby;

// Texts of each kind of news, and where its button leads.
public sealed partial class PopupAlarmManager
{
    public enum KIND { STAGE, MISSION, RESEARCH, WORLD_MISSION, CLICK_SCHOOL, WEEKLY_REWARD, MONTHLY_REWARD, LETTER,
        BOND, WEAPON }

    /// <summary>A notice that waits to be shown.</summary>
    /// <param name="data1">ID of the stage, mission, research, lesson or NPC; the sync rate; or the ID of the hero whom
    /// an item would improve.</param>
    /// <param name="data2">Progress of a stage, or ID of an item.</param>
    sealed record ShowData(KIND kind, int data1, int data2 = 0);

    /// <summary>
    /// Whether the news is about the stage that unlocks the war island. The unlocked island is then announced instead
    /// of the completed stage.
    /// </summary>
    static bool OpensWarIsland(ShowData news) =>
        news is { kind: KIND.STAGE, data1: SummonRanks.UnlockStage } && UserData.Instance.IsCompletedStage(news.data1);

    /// <summary>
    /// Whether waiting news must be kept until it is shown. All other waiting news is replaced when newer news arrives.
    /// </summary>
    static bool IsToldOnce(ShowData? news) =>
        news != null && (news.kind is KIND.LETTER or KIND.BOND || OpensWarIsland(news));

    /// <summary>Whether the news is out of date, because the player has dealt with its subject himself.</summary>
    static bool IsPast(ShowData news) => news.kind switch
    {
        KIND.MISSION => !Enumerable.Range(0, UserRecord.MISSION_MAX).Any(place =>
            UserRecord.Instance.GetMission(place)?.ID == news.data1 && !UserRecord.Instance.IsCompletedMission(place)),
        KIND.RESEARCH => UserRecord.Instance.IsCompleteResearch(news.data1),
        KIND.CLICK_SCHOOL => UserRecord.Instance.IsAlreadyRewardSchool(news.data1),
        KIND.LETTER => UIDataManager.Instance.messageCount == 0,
        KIND.WEAPON => !UserData.Instance.GetItemCount(news.data2, out _)
            || !EquipmentAdvice.WouldImprove(HeroData.GET(news.data1)!, ItemScript.GET(news.data2)!),
        _ => false,
    };

    /// <summary>Returns the title and the text for the news, or null if it is out of date.</summary>
    static (string Title, string Desc)? TextOf(ShowData news)
    {
        if (IsPast(news)) return null;
        string? name = news.kind switch
        {
            KIND.STAGE => StageDataScript.GET(news.data1)?.Name,
            KIND.MISSION => MissionScript.GET(news.data1)?.GetTitle(),
            KIND.RESEARCH => ResearchScript.GET(news.data1)?.Name,
            KIND.WORLD_MISSION => Lang.MSG($"{(WorldMissionScript.Npc)news.data1}_NAME"),
            KIND.CLICK_SCHOOL => ClickSchoolScript.GET(news.data1)?.name,
            _ => "",
        };
        if (name == null) return null;
        if (news.kind == KIND.WEAPON)
            return (Lang.Format("ALARM_WEAPON_TITLE", HeroData.GET(news.data1)!.GetName()),
                ItemScript.GET(news.data2)!.name);
        if (news.kind is KIND.WEEKLY_REWARD or KIND.MONTHLY_REWARD)
            return (Lang.MSG(news.kind.ToString()), Lang.MSG($"{news.kind}_NOTICE_MESSAGE"));
        if (news.kind == KIND.BOND)
            return (Lang.Format("ALARM_BOND_TITLE", news.data1),
                Lang.Format("ALARM_BOND_DESC", ResearchScript.GET_LIST().Count(one => one.Sync == news.data1)));
        if (news.kind == KIND.MISSION && MissionScript.GET(news.data1) is { } mission && mission.IsTrade())
            return (Lang.Format("ALARM_TRADE_POSSIBLE_TITLE", mission.Goal), Lang.MSG("ALARM_TRADE_POSSIBLE_DESC"));
        string key = $"ALARM_{news.kind}_COMPLETE";
        return (news.kind == KIND.RESEARCH
            ? Lang.Format($"{key}_TITLE", KindOf(news.data1), name)
            : Lang.Format($"{key}_TITLE", name, news.data2),
            Lang.MSG(OpensWarIsland(news) ? "ALARM_DRUMROCK_OPENS" : $"{key}_DESC"));
    }

    /// <summary>Returns the name for a kind of research.</summary>
    static string KindOf(int research) => Lang.MSG($"RESEARCH_TAB_{ResearchScript.GET(research)!.Kind}");

    /// <summary>Opens the screen that the news is about. Repeated clicks are ignored.</summary>
    static void Go(ShowData news)
    {
        Instance.told = null;
        var master = GameMaster.Instance;
        if (!master.IsClickAble()) return;
        master.LastClickTime = master.Clock.RealNow + 2;
        switch (news.kind)
        {
            case KIND.STAGE when OpensWarIsland(news): master.ToWarIsland(null); break;
            case KIND.STAGE: master.ToMessage(0.5f); break;
            case KIND.LETTER: master.SceneToMessageForPush(); break;
            case KIND.MISSION: master.ToMission(0.5f); break;
            case KIND.RESEARCH: master.ToResearch(ResearchScript.GET(news.data1)!.Kind); break;
            case KIND.BOND: master.ToResearch(ResearchScript.KIND.MOD); break;
            case KIND.WORLD_MISSION: master.SceneToStageViewForPopupAlarm(); break;
            case KIND.CLICK_SCHOOL: master.SceneToClickSchoolView(news.data1); break;
            case KIND.WEEKLY_REWARD: master.SceneToWeeklyRewardView(); break;
            case KIND.MONTHLY_REWARD: master.SceneToMonthlyRewardView(); break;
            case KIND.WEAPON: UIViewManager.Instance.PushView(View.item, $"{news.data1}"); break;
        }
    }
}
