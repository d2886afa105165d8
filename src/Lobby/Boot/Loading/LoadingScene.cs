namespace Fablemarch.Lobby;

/// <summary>Loading screen with a progress bar, tips, and pictures for them if there is room.</summary>
public sealed class LoadingScene : Widget
{
    const float TipSeconds = 5; // Real seconds until the next tip is shown.
    const float ProgressSpeed = 6; // The bar follows the real progress smoothly. A higher number makes it faster.

    const float ReadingSeconds = 3; // Real seconds in which a player can read a tip.

    /// <summary>ID of the most recent tip, also of an earlier loading screen; 0 before the first one.</summary>
    static int latest;

    /// <summary>Real seconds for which players could see <see cref="latest"/>.</summary>
    static double latestSeconds;

    Dictionary<int, List<TooltipScript>> list = [];
    double tipSince;

    /// <summary>Widget that shows the picture for a tip. Null on loading screens without room for it.</summary>
    public ScenePreview? LoadingTipImage { get; set; }
    public required Label tipDescription { get; set; }
    public required Image Progress { get; set; }

    protected override void OnShow()
    {
        tipSince = Clock.RealNow;
        TooltipScript.INIT();
        SettingList(SortOf(GameMaster.Instance.LoadedScene));
        if (list.Count > 0) Start(ShowTip(MoveUnreadToFront() ?? Loop.VisualDice.Pick([.. list.Keys])));
        else tipDescription.Key = "";
    }

    protected override void OnHide() => latestSeconds += Clock.RealNow - tipSince;

    protected override void OnFrame()
    {
        if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.NONE) return;
        float ahead = GameMaster.Instance.LoadingGauge - Progress.Amount;
        // Smooths the steps of the progress.
        Progress.Amount += ahead < 0 ? ahead : ahead * MathF.Min(1, ProgressSpeed * Clock.RealDelta);
    }

    /// <summary>
    /// Fills the list of tips with those of a category, or with the lobby's tips if the category is empty.
    /// </summary>
    void SettingList(int sort)
    {
        list = TooltipScript.GetTooltipList(sort);
        if (list.Count == 0) list = TooltipScript.GetTooltipList((int)TooltipScript.SORT.UIFLOW);
        foreach (var tips in list.Values) Mathfx.Shuffle(tips);
    }

    /// <summary>
    /// Puts the latest tip in front of the others if loading ended before the player could read it. Returns the number
    /// of its picture; null if he could read it, or if it belongs to another category.
    /// </summary>
    int? MoveUnreadToFront()
    {
        if (latestSeconds >= ReadingSeconds) return null;
        foreach (var (picture, tips) in list)
            if (tips.Find(static tip => tip.ID == latest) is { } unread)
            {
                tips.Remove(unread);
                tips.Insert(0, unread);
                return picture;
            }
        return null;
    }

    static int SortOf(GameMaster.SceneType scene) => scene switch
    {
        GameMaster.SceneType.STAGE => GameMaster.Instance.SelectedStageID,
        GameMaster.SceneType.LEAGUE => (int)TooltipScript.SORT.LEAGUE,
        GameMaster.SceneType.WARISLAND_SUMMON => (int)TooltipScript.SORT.SUMMON,
        GameMaster.SceneType.WARISLAND_DEFENCE => (int)TooltipScript.SORT.DEFENCE,
        GameMaster.SceneType.FRIENDLY => (int)TooltipScript.SORT.FRIENDLY,
        GameMaster.SceneType.TOMBSTONE => (int)TooltipScript.SORT.TOMBSTONE,
        // New players don't know the terms of the lobby yet.
        _ when UserData.Instance.Exp == 0 => (int)TooltipScript.SORT.PATCH2UIFLOW,
        _ => (int)TooltipScript.SORT.UIFLOW,
    };

    IEnumerator<Wait> ShowTip(int picture)
    {
        if (LoadingTipImage != null) LoadingTipImage.Template = $"templates/gate/tip_{picture}";
        var tips = list[picture];
        for (int i = 0; ; i = (i + 1) % tips.Count)
        {
            if (tips[i].ID != latest) latestSeconds = 0;
            (latest, tipSince) = (tips[i].ID, Clock.RealNow);
            tipDescription.Key = $"tooltip_desc_{latest}";
            // Real seconds, because a battle that the player leaves may still be in slow motion.
            yield return Wait.RealSeconds(TipSeconds);
        }
    }

    internal static void ResetStatics() => (latest, latestSeconds) = (0, 0);
}
