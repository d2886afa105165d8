namespace Fablemarch.Lobby;

/// <summary>Shows the hero that is sold today, and his skins. The player can swipe through them.</summary>
public sealed class RelayStationTodayHero : Component, IDrag, ITap
{
    /// <summary>Speed of the animation between two entries: the inverse of its duration in seconds.</summary>
    const float SPEED = 4;

    /// <summary>Distance from which a movement of the finger is a swipe. A shorter one counts as a tap.</summary>
    const float SwipeDistance = 100;

    const int MiddleSlot = 2; // Index of the picture in the middle, which shows the selected entry.

    /// <summary>Position, size and opacity of the five pictures, from left to right.</summary>
    static readonly IReadOnlyList<(Vector2 Place, float Size, float Alpha)> rest = [(new(-250, -30), 0.5f, 0),
        (new(-130, -36), 0.73f, 1),
        (new(10, -14), 1, 1), (new(146, -36), 0.73f, 1), (new(260, -30), 0.5f, 0)];

    List<TodayHeroOffer> entries = [];
    Coroutine coMove;
    bool isHidden; // Whether a tutorial hides the hero.
    float wiped;
    int countdown;

    public List<SceneObject> TodayHeroImage { get; set; } = [];
    public required SceneObject Card { get; set; }
    public required Label TodayHeroName { get; set; }
    public required Label TodayCountdown { get; set; }
    public required SceneObject TodayHeroPrice { get; set; }
    public required SceneObject TodayHeroOwn { get; set; }
    public required Button TodayHeroPrev { get; set; }
    public required Button TodayHeroNext { get; set; }

    /// <summary>Called when the player taps the hero.</summary>
    [NotCopied]
    public Action OnClickTodayHeroAction { get; set; } = () => { };

    /// <summary>Position of the entry in the middle. 0 is the hero himself, the others are his skins.</summary>
    public int TodayHeroIndex { get; private set; }

    public void UpdateData()
    {
        coMove.Stop();
        entries = TodayHeroOffer.Today();
        TodayHeroIndex = 0;
        Card.Active = entries.Count > 0;
        ShowEntries();
    }

    public void OnClickTodayHeroPrev() => Slide(-1);

    public void OnClickTodayHeroNext() => Slide(1);

    protected override void OnCreate() =>
        (TodayHeroPrev.Tapped, TodayHeroNext.Tapped) = (OnClickTodayHeroPrev, OnClickTodayHeroNext);

    protected override void OnShow() => UpdateData();

    /// <summary>
    /// Hides the hero during a tutorial, because its guide stands in the same place. At other times, animations of the
    /// screen can let him fade.
    /// </summary>
    protected override void OnLate()
    {
        bool isTutorial = TutorialManager.Instance.isPlayTutorial();
        if (isTutorial || isHidden) Object.GetOrAdd<Group>().Alpha = isTutorial ? 0 : 1;
        isHidden = isTutorial;
    }

    protected override void OnFrame()
    {
        // The server may send the day's hero after the screen has opened.
        if (entries.FirstOrDefault()?.Hero.ID != HeroData.GET(UIDataManager.Instance.TodayHeroID)?.ID) UpdateData();
        int left = Math.Max(0,
            (int)(UIDataManager.Instance.TodayHeroExpirationTime.ToUniversalTime() - ServerTime.Now).TotalSeconds);
        int shown = left < 60 ? left : left / 60 * 60; // The text has minutes, and seconds only in the last one.
        if (shown == countdown || entries.Count == 0) return;
        countdown = shown;
        TodayCountdown.Text = UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false);
    }

    void ITap.OnTap(Pointer pointer) => OnClickTodayHeroAction();

    bool IDrag.Wants(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y);

    void IDrag.OnDragStart(Pointer pointer) => wiped = 0;

    void IDrag.OnDrag(Pointer pointer) => wiped += pointer.Moved.X;

    void IDrag.OnDragEnd(Pointer pointer)
    {
        if (MathF.Abs(wiped) > SwipeDistance) Slide(wiped > 0 ? -1 : 1);
        else OnClickTodayHeroAction();
    }

    /// <summary>Moves the row of heroes.</summary>
    void Slide(int by)
    {
        if (!coMove.Ended || TodayHeroIndex + by < 0 || TodayHeroIndex + by >= entries.Count) return;
        TodayHeroIndex += by;
        coMove = Start(Move(by));
    }

    IEnumerator<Wait> Move(int by)
    {
        yield return Wait.Over(1 / SPEED, share =>
        {
            for (int slot = 0; slot < rest.Count; slot++) Put(slot, Math.Clamp(slot - by, 0, rest.Count - 1), share);
        });
        ShowEntries();
    }

    /// <summary>
    /// Moves a picture from the rest position of one slot towards that of the next. A share of 0 is the start, 1 the
    /// end.
    /// </summary>
    void Put(int slot, int next, float share)
    {
        var (from, to) = (rest[slot], rest[next]);
        var image = TodayHeroImage[slot];
        float size = float.Lerp(from.Size, to.Size, share);
        image.Get<Rect>()!.Offset = Vector2.Lerp(from.Place, to.Place, share);
        image.Transform.LocalScale = new(size, size, 1);
        image.GetOrAdd<Group>().Alpha = float.Lerp(from.Alpha, to.Alpha, share);
    }

    void ShowEntries()
    {
        for (int slot = 0; slot < rest.Count; slot++)
        {
            var entry = entries.ElementAtOrDefault(TodayHeroIndex - MiddleSlot + slot);
            Put(slot, slot, 0);
            TodayHeroImage[slot].Active = entry != null;
            TodayHeroImage[slot].Get<Portrait>()!.Figure = entry?.Figure ?? "";
        }
        TodayHeroPrev.Object.Active = TodayHeroIndex > 0;
        TodayHeroNext.Object.Active = TodayHeroIndex < entries.Count - 1;
        if (entries.ElementAtOrDefault(TodayHeroIndex) is not { } now) return;
        TodayHeroName.Text = UIColor.OnDark(now.Name);
        (TodayHeroPrice.Active, TodayHeroOwn.Active) = (!now.IsOwned, now.IsOwned);
        TodayHeroPrice.Part<Label>("Label").Text = Digits.Text(now.Price);
        countdown = -1;
    }
}
