namespace Fablemarch.Lobby;

/// <summary>Download screen. The player can browse tips with pictures while content packs are downloaded.</summary>
public sealed class PatchScene : Screen
{
    const float MAX_CLICK_TIME = 0.5f; // Seconds after a click on an arrow in which further clicks are ignored.
    const float PictureSeconds = 5; // Seconds until the next tip is shown by itself.

    List<TooltipScript> tips = [];
    double lastClickTime = double.NegativeInfinity;
    float NextTime;
    int imageIndex;

    public required ScenePreview PatchTipImage { get; set; }
    public required Label tipDescription { get; set; }

    /// <summary>
    /// Shows the next tip. Like <see cref="prev"/>, does nothing if the player has just changed the tip.
    /// </summary>
    public void next() => Click(1);

    public void prev() => Click(-1);

    protected override void OnCreate()
    {
        TooltipScript.INIT();
        tips = [.. TooltipScript.GetTooltipList((int)TooltipScript.SORT.PATCH2UIFLOW).Values.SelectMany(same => same)
            .OrderBy(tip => tip.ID)];
        Show(0);
    }

    protected override void OnFrame()
    {
        NextTime += Clock.Delta;
        if (NextTime > PictureSeconds) Show(1);
    }

    void Click(int way)
    {
        if (Clock.Now - lastClickTime < MAX_CLICK_TIME) return;
        lastClickTime = Clock.Now;
        Show(way);
    }

    void Show(int way)
    {
        NextTime = 0;
        if (tips.Count == 0) return;
        imageIndex = (imageIndex + way + tips.Count) % tips.Count;
        PatchTipImage.Template = $"templates/gate/tip_{tips[imageIndex].image}";
        tipDescription.Key = $"tooltip_desc_{tips[imageIndex].ID}";
    }
}
