/*
 * Shows all clan research as icons on a cloth and describes the selected one in a panel. The state
 * of an icon is derived from the lists in ClanData, while the donated pieces come from
 * ClanResearchInfo and are kept in given. Selecting an icon clears given, redraws and asks for the
 * new counts; until they arrive, ShowDetail offers neither donating nor starting. A start passes
 * the checks in OnClickResearchButton, is sent by ReqClanResearchReward and ends with Reload,
 * which refreshes the clan and the counts.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page with all research of the player's clan. Finished research is in colour. A panel describes the selected research
/// and its missing requirements.
/// </summary>
public sealed class ClanResearchView : Screen
{
    const float ShineSeconds = 2.2f; // Seconds for which an effect is shown when research starts.

    ClanResearchScript? selectedResearchScript;
    /// <summary>
    /// Donated pieces of the selected research, in the order of its Needs. Null means not known
    /// yet, which differs from nothing donated.
    /// </summary>
    int[]? given;
    long told;

    /// <summary>
    /// The order matters: InitResearchItems treats everything from NOT_APPLY upwards as finished,
    /// so a new state must be placed accordingly.
    /// </summary>
    public enum RESEARCH_STATE { NONE, OPENED, NOT_APPLY, APPLY }

    public required SceneObject Cloth { get; set; }
    public required SceneObject NoResearchText { get; set; }
    public required SceneObject Detail { get; set; }
    public required Image DetailImage { get; set; }
    public required Label DetailTitle { get; set; }
    public required Label DetailDesc { get; set; }
    public required SceneObject TraceButton { get; set; }
    public required SceneObject ResearchButton { get; set; }
    public required SceneObject CompleteButton { get; set; }
    public required SceneObject Shine { get; set; }

    static ClanData Clan => ClanData.Instance;

    public static RESEARCH_STATE GetResearchState(ClanResearchScript research)
    {
        // Checked before clearBuffs, so that a research found in both counts as in effect.
        if (Clan.passiveBuffs.Contains(research.ID) || Clan.ActiveBuff(research.ID) != null)
            return RESEARCH_STATE.APPLY;
        if (Clan.clearBuffs.Contains(research.ID)) return RESEARCH_STATE.NOT_APPLY;
        return research.Research.IsOpen(Clan.clearBuffs) ? RESEARCH_STATE.OPENED : RESEARCH_STATE.NONE;
    }

    /// <summary>
    /// Opens the donation popup if the player owns anything that is missing. Otherwise it tells where the first missing
    /// thing is found.
    /// </summary>
    public void OnClickTraceButton()
    {
        // Neither field is null here, because ShowDetail shows the button only for a selection
        // whose counts have arrived.
        var missing = ClanResearchIngredient.Of(selectedResearchScript!, given!)
            .FindAll(ingredient => ingredient.Missing > 0);
        // If 5 are needed, 3 are given and the player owns 1, then 2 are missing and the popup
        // opens, although he can't complete the research alone. If he owns none of the missing
        // pieces, he reads where to find the first.
        if (missing.Exists(ingredient => ingredient.Owned > 0))
            UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CLAN_DONATION)?.Get<ClanDonationPopup>()!.SetData(
                selectedResearchScript!.ID, missing, Reload);
        else if (missing is [var first, ..])
            PopupMessage.MSG(null, first.Name, first.Drop?.GetObtainPath(horizontal: false) ?? "", modal: true, null);
    }

    /// <summary>
    /// Starts the selected research if a slot is free or another research can be replaced. Otherwise it tells why not.
    /// </summary>
    public void OnClickResearchButton()
    {
        if (!Clan.IsClanStaff)
        {
            Refuse(Lang.MSG("CLAN_RESEARCH_ERROR_0"));
            return;
        }
        var research = selectedResearchScript!;
        // Leaves out research that has run out but is still in the list, since it no longer
        // occupies a slot.
        var working = Clan.activeBuffs.Where(buff => ClanData.EndOf(buff) > ServerTime.Now)
            .Select(buff => (Script: ClanResearchScript.GET(buff.id)!, Ends: ClanData.EndOf(buff))).ToList();
        // CheckStart wants the beginning of each running research, but only the end is known. One
        // that ends at 18:00 and lasts 6 hours began at 12:00.
        var start = ClanResearchSlots.CheckStart([.. working.Select(one =>
            new ClanResearchSlots.RunningResearch(one.Script.ID, one.Script.Grade,
                one.Ends - one.Script.Research.Lasts))],
            research.ID, research.Grade, ServerTime.Now);
        // The number of the result is part of the text's key, so reordering StartResult would show
        // the wrong messages.
        string text = $"CLAN_RESEARCH_ERROR_{(int)start.Result}",
            wait = UIDefine.TIME_STRING(start.Wait.TotalSeconds, onlyDay: false);
        string grade = research.Grade == 2 ? "Ⅱ" : "Ⅲ",
            about = ClanResearchScript.GET(start.About?.Id ?? 0)?.Name ?? "";
        switch (start.Result)
        {
            case ClanResearchSlots.StartResult.GradeRests: Refuse(Lang.Format(text, about, grade, wait)); break;
            case ClanResearchSlots.StartResult.AllRest:
                Refuse(Lang.Format(text, working[0].Script.Name, working[1].Script.Name, working[2].Script.Name,
                wait)); break;
            case ClanResearchSlots.StartResult.Rests: Refuse(Lang.Format(text, wait)); break;
            case ClanResearchSlots.StartResult.BeginsAnew: Ask(Lang.MSG(text)); break;
            case ClanResearchSlots.StartResult.ReplacesGrade: Ask(Lang.Format(text, grade, about)); break;
            // Names the first three running researches by position, as AllRest does, so both
            // results require at least three entries in working.
            case ClanResearchSlots.StartResult.ReplacesOldest:
                Ask(Lang.Format(text, working[0].Script.Name, working[1].Script.Name, working[2].Script.Name));
                break;
            default: ReqClanResearchReward(); break;
        }
    }

    protected override void OnCreate()
    {
        foreach (var research in ClanResearchScript.GET_LIST())
            IconOf(research).Get<Button>()!.Tapped = () => OnClickResearchIcon(research);
    }

    protected override void OnShow()
    {
        Clan.ChangeBuffEvent += InitResearchItems;
        Clan.Changed += Reload;
        Shine.Active = false;
        // Keeps the selection of an earlier visit. The first time, it takes the first research
        // that can be worked on; if there is none, the selection stays null and NoResearchText
        // appears.
        selectedResearchScript ??=
            Array.Find(ClanResearchScript.GET_LIST(), one => GetResearchState(one) == RESEARCH_STATE.OPENED);
        InitResearchItems();
        ShowDetail();
        Reload();
    }

    protected override void OnHide()
    {
        Clan.ChangeBuffEvent -= InitResearchItems;
        Clan.Changed -= Reload;
    }

    /// <summary>Updates the remaining time once a second.</summary>
    protected override void OnFrame()
    {
        // Compares whole seconds, and ShowDetail stores the current one in told, so the panel is
        // rebuilt once a second and not in every frame.
        if (selectedResearchScript is { } research && Clan.ActiveBuff(research.ID) != null
            && told != ServerTime.Now.Ticks / TimeSpan.TicksPerSecond)
        {
            ShowDetail();
        }
    }

    void InitResearchItems()
    {
        foreach (var research in ClanResearchScript.GET_LIST())
        {
            var (icon, state) = (IconOf(research), GetResearchState(research));
            icon.Part("Select").Active = research == selectedResearchScript;
            icon.Part("Sewn").Active = state >= RESEARCH_STATE.NOT_APPLY;
            icon.Part("CompleteEffect").Active = state == RESEARCH_STATE.APPLY;
            icon.Part("Lock").Active = icon.Part<Image>("Icon").Grey = state == RESEARCH_STATE.NONE;
            foreach (var line in Cloth.Children)
                if (line.Name.StartsWith($"Line{research.ID}", StringComparison.Ordinal))
                    line.Get<Image>()!.Grey = state < RESEARCH_STATE.NOT_APPLY;
        }
    }

    /// <summary>
    /// Finds the icon by name: the cloth needs a child named after the ID of each research in
    /// GET_LIST.
    /// </summary>
    SceneObject IconOf(ClanResearchScript research) => Cloth.Part($"{research.ID}");

    /// <summary>
    /// Clears given together with the change of selection, before ShowDetail runs. Otherwise the
    /// counts of the former research would be read against the needs of the new one.
    /// </summary>
    void OnClickResearchIcon(ClanResearchScript research)
    {
        (selectedResearchScript, given) = (research, null);
        HideShine();
        InitResearchItems();
        ShowDetail();
        AskWhatIsGiven();
    }

    /// <summary>
    /// Requests the current state, because other members may have donated something or started a research.
    /// </summary>
    void Reload()
    {
        // Passes no handler, because the icons are redrawn when ChangeBuffEvent is raised.
        ClanInfo.Request(null);
        AskWhatIsGiven();
    }

    void AskWhatIsGiven()
    {
        if (selectedResearchScript == null) return;
        ClanResearchInfo.Request(selectedResearchScript.ID, WhileAlive((ClanResearchInfo reply) =>
        {
            // The player may have selected another research in the meantime; a late reply for the
            // former one is dropped.
            if (!reply.IsSucceed() || reply.id != selectedResearchScript.ID) return;
            given = reply.Given;
            ShowDetail();
        }));
    }

    void ShowDetail()
    {
        Detail.Active = selectedResearchScript != null;
        NoResearchText.Active = selectedResearchScript == null;
        if (selectedResearchScript is not { } research) return;
        told = ServerTime.Now.Ticks / TimeSpan.TicksPerSecond;
        DetailImage.Sprite = research.GetSprite();
        DetailTitle.Text = research.Name;
        var lines = new List<string> { research.GetDesc() };
        if (Clan.ActiveBuff(research.ID) is { } working)
            lines.Add(
                $"<color=greenD>{Lang.Format("CLAN_RESEARCH_REMAIN_TIME", UIDefine.TIME_STRING((ClanData.EndOf(working) - ServerTime.Now).TotalSeconds, onlyDay: false))}</color>");
        // A passive research in effect is finished for good and lists no pieces. A temporary one
        // still does while it runs, so that it can be started anew.
        bool isOpen = research.Research.IsOpen(Clan.clearBuffs),
            isOver = research.IsPassive() && GetResearchState(research) == RESEARCH_STATE.APPLY;
        var pieces = isOpen && !isOver && given != null ? ClanResearchIngredient.Of(research, given) : [];
        if (!isOpen)
            lines.AddRange(["", Lang.MSG("OPEN_REQUIREMENT"),
                .. research.Research.Before.Select(id =>
                    Lang.Format("OPEN_REQUIREMENT_DESC", ClanResearchScript.GET(id)?.Name))]);
        else if (pieces.Count > 0)
            lines.AddRange(
                ["",
                    .. pieces.Select(ingredient =>
                        $"{ingredient.Name}  <color={(ingredient.Missing > 0 ? "redD" : "greenD")}>{ingredient.Given}</color>/{ingredient.Count}")]);
        DetailDesc.Text = string.Join('\n', lines);
        // The test of the count is needed because TrueForAll is true for an empty list; without
        // it, the start button would appear before the counts are known. With 5/5 and 3/4 given,
        // the trace button appears instead.
        bool isWhole = pieces.Count > 0 && pieces.TrueForAll(ingredient => ingredient.Missing == 0);
        TraceButton.Active = pieces.Count > 0 && !isWhole;
        ResearchButton.Active = isWhole;
        CompleteButton.Active = isOver;
    }

    void ReqClanResearchReward() =>
        ClanResearchReward.Request(selectedResearchScript!.ID, WhileAlive((ClanResearchReward reply) =>
        {
            if (!reply.IsSucceed()) return;
            // Hides the button that has started the research, because an impatient second click would press it again.
            given = null;
            ShowDetail();
            Shine.Active = true;
            SoundManager.instance.PlayUISound(SoundManager.UISound.research_item);
            // Removes the timer of an earlier start, which would otherwise end this shine before
            // its 2.2 seconds are over.
            Cancel(HideShine);
            After(ShineSeconds, HideShine);
            Reload();
        }));

    void HideShine() => Shine.Active = false;

    void Ask(string question) =>
        PopupMessage.QUESTION(null, "", question, "", modal: true, ReqClanResearchReward, null);

    /// <summary>Tells the player why he can't donate or start.</summary>
    static void Refuse(string text) => PopupMessage.MSG(null, "", text, modal: true, null);
}
