namespace Fablemarch.Lobby;

// Texts of each kind of news, and where its button leads.
public sealed partial class PopupAlarmManager
{
    public enum KIND { STAGE, MISSION, RESEARCH, WORLD_MISSION, CLICK_SCHOOL, WEEKLY_REWARD, MONTHLY_REWARD, LETTER,
        BOND, WEAPON, BROKEN_BATTLE }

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
        news != null && (news.kind is KIND.LETTER or KIND.BOND or KIND.BROKEN_BATTLE || OpensWarIsland(news));

    /// <summary>
    /// Whether the news is out of date: the player has dealt with its subject himself, or has spent what it needs.
    /// </summary>
    static bool IsPast(ShowData news)
    {
        switch (news.kind)
        {
            case KIND.MISSION: return !IsMissionReady(news.data1);
            case KIND.RESEARCH:
                return UserRecord.Instance.IsCompleteResearch(news.data1)
                    || ResearchScript.GET(news.data1)?.isMeetCondition() != true;
            case KIND.CLICK_SCHOOL:
                return UserRecord.Instance.IsAlreadyRewardSchool(news.data1)
                    || ClickSchoolScript.GET(news.data1)?.IsComplete() != true;
            case KIND.LETTER: return UIDataManager.Instance.messageCount == 0;
            case KIND.WEAPON:
                bool isOwned = UserData.Instance.GetItemCount(news.data2, out _);
                return !isOwned
                    || !EquipmentAdvice.WouldImprove(HeroData.GET(news.data1)!, ItemScript.GET(news.data2)!);
            default: return false;
        }
    }

    /// <summary>
    /// Whether the player is on the screen that the news is about. He needs no notification when he leaves it.
    /// </summary>
    static bool IsSeen(ShowData news)
    {
        if (!UIViewManager.IsOpen || !GameMaster.Instance.isLoadingComplete) return false;
        return UIViewManager.Instance.NowView() == news.kind switch
        {
            KIND.LETTER => View.message,
            KIND.MISSION => View.mission,
            KIND.RESEARCH => View.research,
            KIND.CLICK_SCHOOL => View.click_school,
            KIND.WEEKLY_REWARD or KIND.MONTHLY_REWARD => View.weekly_reward,
            _ => null,
        };
    }

    /// <summary>Whether the player can take the reward of a mission now.</summary>
    static bool IsMissionReady(int id)
    {
        var record = UserRecord.Instance;
        return Enumerable.Range(0, UserRecord.MISSION_MAX).Any(place =>
            record.GetMission(place)?.ID == id && record.IsMissionReward(place) && !record.IsCompletedMission(place));
    }

    /// <summary>Returns the title and the text for the news, or null if it is out of date.</summary>
    static (string Title, string Desc)? TextOf(ShowData news)
    {
        if (IsPast(news)) return null;
        int id = news.data1;
        switch (news.kind)
        {
            case KIND.WEAPON:
                return (Lang.Format("ALARM_WEAPON_TITLE", HeroData.GET(id)!.GetName()), ItemScript.GET(news.data2)!.name);
            case KIND.WEEKLY_REWARD or KIND.MONTHLY_REWARD:
                return (Lang.MSG(news.kind.ToString()), Lang.MSG($"{news.kind}_NOTICE_MESSAGE"));
            case KIND.BOND:
                int researches = ResearchScript.GET_LIST().Count(one => one.Sync == id);
                return (Lang.Format("ALARM_BOND_TITLE", id), Lang.Format("ALARM_BOND_DESC", researches));
            case KIND.MISSION when MissionScript.GET(id) is { } mission && mission.IsTrade():
                return (Lang.Format("ALARM_TRADE_POSSIBLE_TITLE", mission.Goal), Lang.MSG("ALARM_TRADE_POSSIBLE_DESC"));
        }
        if (SubjectOf(news) is not { } subject) return null;
        string key = $"ALARM_{news.kind}_COMPLETE";
        string title = news.kind == KIND.RESEARCH
            ? Lang.Format($"{key}_TITLE", KindOf(id), subject)
            : Lang.Format($"{key}_TITLE", subject, news.data2);
        return (title, Lang.MSG(OpensWarIsland(news) ? "ALARM_DRUMROCK_OPENS" : $"{key}_DESC"));
    }

    /// <summary>
    /// Returns the name of what the news is about; empty if it needs no name, and null if it doesn't exist any more.
    /// </summary>
    static string? SubjectOf(ShowData news) => news.kind switch
    {
        KIND.STAGE => StageDataScript.GET(news.data1)?.Name,
        KIND.MISSION => MissionScript.GET(news.data1)?.GetTitle(),
        KIND.RESEARCH => ResearchScript.GET(news.data1)?.Name,
        KIND.WORLD_MISSION => Lang.MSG($"{(WorldMissionScript.Npc)news.data1}_NAME"),
        KIND.CLICK_SCHOOL => ClickSchoolScript.GET(news.data1)?.name,
        _ => "",
    };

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
