using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel with the equipment that the player has copied from a review of the hero. One button equips the hero with all
/// of it; another leads to writing a review.
/// </summary>
public sealed class HeroScanPanel : Screen
{
    const float IgnoreTapsSeconds = 1; // Seconds for which taps are ignored when the hero gets the copied equipment.
    const float CopySeconds = 1.2f; // Seconds for which an effect is shown before the hero gets the equipment.

    ReviewSubject? subject;
    RecordManager.ScanData? scanData;
    HeroData? hero;

    public required SceneObject ScanInfoButton { get; set; }
    public required SceneObject RegisterCommentButton { get; set; }
    public required SceneObject ScanInfoButtonPanel { get; set; }
    public required UserBanner UserBannerPanel { get; set; }
    public required HeroEquipmentSlots Setup { get; set; }
    public required SceneObject ScanEffect { get; set; }

    RecordManager.ScanHeroData? Entry => scanData?.ScanHerodata.FirstOrDefault(one => one.id == hero!.ID);

    /// <summary>Sets the hero, or the lineup, to whose reviews the buttons lead.</summary>
    /// <param name="shown">The hero who is shown on the screen.</param>
    /// <param name="lineup">Kind of lineup that the list shows; null while it shows all heroes.</param>
    public void SetData(HeroData shown, LineupManager.KIND? lineup)
    {
        hero = shown;
        subject = lineup is { } kind ? GetLineupSubject(kind) : ReviewSubject.Of(shown.ID);
        ScanInfoButton.Active = RegisterCommentButton.Active = subject != null
            && subject.Heroes.All(id => HeroData.GET(id) is { IsOwn: true } one && ReviewSubject.IsGrown(one));
        ScanInfoButtonPanel.Active = false;
    }

    public void OnClickScanInfo()
    {
        scanData = subject!.Copy;
        if (scanData == null) TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_NO_SCAN_INFO, []);
        else if (Entry is not { } copy) PopupMessage.MSG_WARNING(null, Lang.MSG("SCAN_INFO_SHOW_ERROR"), true, null);
        else
        {
            ScanInfoButtonPanel.Active = true;
            var dressed = new HeroData(
                new HeroInfo { id = copy.id, i = copy.i, m0 = copy.m0, m1 = copy.m1, m2 = copy.m2, m3 = copy.m3,
                    m4 = copy.m4 }, false);
            Setup.SetData(dressed, hero!.Tech);
            UserBannerPanel.SetDataByNickName(scanData.nickname);
        }
    }

    public void OnClickCancel() => ScanInfoButtonPanel.Active = false;

    public void OnClickScanApply()
    {
        if (Entry is { } copy)
            PopupMessage.QUESTION(null, "",
                Lang.Format("SCAN_APPLY_QUESTION", Lang.Escape(scanData!.nickname), hero!.UNIT_SCRIPT.name), "", true,
                () => Check(copy), null);
    }

    /// <summary>Returns the lineup of a mode as the subject of a review; null if it isn't complete.</summary>
    static LineupReviewSubject? GetLineupSubject(LineupManager.KIND kind)
    {
        int[] heroes = [.. LineupManager.Instance.GetLineup(kind, completed: true)?.Select(one => one!.ID) ?? []];
        return heroes.Length == LineupManager.MEMBEM_MAX ? new(heroes, kind) : null;
    }

    public void OnClickRegisterComment()
    {
        var about = subject!;
        BookCommentRegisterPopup.SHOW(about,
            () => PopupMessage.QUESTION(null, "", about.Thanks(asks: true), "", true, OpenBook, null));

        void OpenBook()
        {
            string page = about.IsLineup
                ? BookView.BuildInitData(about.Heroes, showCommentView: false)
                : BookView.BuildInitData(about.Heroes[0], showCommentView: false, 0);
            UIViewManager.Instance.GoView(View.book, page);
        }
    }

    protected override void OnCreate() => Setup.Open(canChangeItem: false, openMod: null);

    protected override void OnShow() => ScanInfoButtonPanel.Active = ScanEffect.Active = false;

    /// <summary>Checks whether the copy can be used. Asks first if the hero would lose valuable equipment.</summary>
    void Check(RecordManager.ScanHeroData copy)
    {
        var wearer = HeroData.GET(copy.id)!;
        if (EquipmentCopyRules.FaultOf(copy, scanData!.nickname) is { } fault)
            PopupMessage.MSG_WARNING(null, fault, true, null);
        else if (!EquipmentCopyRules.IsValuable(wearer)) Pay();
        else
            PopupMessage.QUESTION(null, "", Lang.MSG("SCAN_APPLY_HIGH_RANK_QUESTION"),
                Lang.MSG(
                    wearer.Item is { Grade: >= EquipmentRules.ReturnedGrade }
                        ? "MOD_EQUIP_DESC2"
                        : "SCAN_APPLY_HIGH_RANK_QUESTION_DESC"), true,
                Pay, null);

        void Pay() =>
            EquipmentCopyRules.AskPrice(EquipmentCopyRules.Steps(copy, wearer).Select(step => step.Mod),
                () => Start(Dress(copy, wearer)));
    }

    /// <summary>
    /// Equips the mods and the item one after the other. Refusals of the server have their own messages.
    /// </summary>
    IEnumerator<Wait> Dress(RecordManager.ScanHeroData copy, HeroData wearer)
    {
        IgnoreClicks.ON(IgnoreTapsSeconds);
        ScanEffect.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.research_item);
        yield return Wait.Seconds(CopySeconds);
        ScanEffect.Active = false;
        int refused = 0;
        bool? answer = null;
        foreach (var (place, mod) in EquipmentCopyRules.Steps(copy, wearer))
        {
            answer = null;
            wearer.RequestEquipMod(place, mod, WhileAlive((bool isWorn) => answer = isWorn));
            yield return Wait.Until(() => answer != null);
            if (answer == false) refused++;
        }
        if (wearer.Item?.ID != copy.i)
        {
            answer = null;
            wearer.RequestEquipItem(copy.i, WhileAlive((bool isWorn) => answer = isWorn));
            yield return Wait.Until(() => answer != null);
            if (answer == false) refused++;
        }
        ScanInfoButtonPanel.Active = false;
        if (refused == 0) PopupMessage.MSG(null, "", Lang.MSG("SCAN_APPLY_OK"), true, null);
    }
}
