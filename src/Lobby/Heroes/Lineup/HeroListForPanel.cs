namespace Fablemarch.Lobby;

/// <summary>
/// List of the player's heroes. Depending on its buttons it is filtered by race or by role; it can also show only the
/// heroes of one lineup. Its events report which hero was selected.
/// </summary>
public sealed class HeroListForPanel : Screen
{
    const string Races = "ButtonsForDefault/ButtonDefault", Features = "ButtonsForFeature/ButtonFeature",
        Lineups = "ButtonsForLineup/ButtonLineup";

    const float FaceDistance = 90; // Distance from one face to the next in a single row.

    readonly List<HeroFace> heroFaceList = [];
    SceneObject? selectedButton;
    Unit.RACE sortRace;
    Unit.FEATURE sortFeature;
    LineupManager.KIND sortLineupKind = LineupManager.KIND.WORLD;

    /// <summary>
    /// Whether the list was hidden while its page stayed open. The player then finds each hero where he was, whatever
    /// rank the hero has reached meanwhile.
    /// </summary>
    bool keepsOrder;

    /// <summary>Raised when another hero was selected.</summary>
    public static event Action<HeroFace> OnChangeSelectedHeroEvent = delegate { };

    /// <summary>Raised when the selected hero was touched again.</summary>
    public static event Action OnDoubleClickHeroEvent = delegate { };

    /// <summary>
    /// Raised with the kind of lineup that the list shows, or with -1 when it no longer shows a lineup.
    /// </summary>
    public static event Action<int> OnChangeLineupEvent = delegate { };

    public SceneObject? ButtonsForDefault { get; set; }

    public SceneObject? ButtonsForLineup { get; set; }

    public HeroFace? SelectedHeroFace { get; private set; }

    ScrollArea View => Part<ScrollArea>("HeroFaceView");

    SceneObject heroFaceContent => View.Content.Object;

    bool IsLineupMode => ButtonsForLineup is { Destroyed: false, Active: true };

    /// <summary>Kind of lineup that the list shows; null while it shows all heroes.</summary>
    public LineupManager.KIND? ShownLineup => IsLineupMode ? sortLineupKind : null;

    [FixedName] public LineupManager.KIND GetSortLineup() => sortLineupKind;

    public void OnClickDefault(Unit.RACE race)
    {
        ShowLineupButtons(false);
        Highlight(Races, (int)race);
        sortRace = race;
        ShowOwned(hero => race == Unit.RACE.ALL || hero.UNIT_SCRIPT.race == race);
    }

    /// <summary>Shows the heroes with a role. Heroes on exploration are left out, because they can't fight.</summary>
    public void OnClickFeature(Unit.FEATURE feature)
    {
        Highlight(Features, (int)feature);
        sortFeature = feature;
        ShowOwned(hero => (feature == Unit.FEATURE.ALL || hero.UNIT_SCRIPT.feature == feature) && !hero.IsWork());
    }

    public void OnClickLineup(LineupManager.KIND kind)
    {
        ShowLineupButtons(true);
        Highlight(Lineups, (int)kind);
        ShowLineup(kind);
        OnChangeLineupEvent((int)kind);
    }

    /// <summary>Switches the filter buttons between races and lineups.</summary>
    public void OnChangeButtons() => ChangeSoftly(() =>
    {
        if (!IsLineupMode)
        {
            OnClickLineup(sortLineupKind);
            return;
        }
        OnClickDefault(sortRace);
        OnChangeLineupEvent(-1);
    });

    public void UpdateHeroFace()
    {
        MakeFaces();
        if (IsLineupMode) ShowLineup(sortLineupKind);
        else if (ButtonsForDefault != null) OnClickDefault(sortRace);
        else OnClickFeature(sortFeature);
    }

    /// <summary>Selects a hero. If the filter hides him, the list shows all heroes from then on.</summary>
    public void ListAndSelect(HeroData hero)
    {
        if (!heroFaceList.Exists(face => face.heroData == hero && face.Object.Active)) OnClickDefault(Unit.RACE.ALL);
        SelectHeroFromData(hero);
    }

    /// <summary>Selects a hero in the list.</summary>
    /// <param name="hero_data">Null for the first hero whom the player owns.</param>
    public void SelectHeroFromData(HeroData? hero_data)
    {
        var faces = heroFaceContent.Children;
        for (int i = 0; i < faces.Count; i++)
        {
            if (faces[i].Get<HeroFace>() is not { heroData: { } hero } face
                || (hero_data == null ? !hero.IsOwn : hero.ID != hero_data.ID))
            {
                continue;
            }
            ScrollTo(face, hero_data == null ? 0 : i);
            face.OnClick();
            return;
        }
    }

    protected override void OnCreate()
    {
        Listen(Races, race => OnClickDefault((Unit.RACE)race));
        Listen(Features, feature => OnClickFeature((Unit.FEATURE)feature));
        Listen(Lineups, kind => OnClickLineup((LineupManager.KIND)kind));
    }

    protected override void OnShow()
    {
        if (!keepsOrder) Sort();
        UpdateHeroFace();
    }

    protected override void OnHide() => keepsOrder = !Object.Active;

    /// <summary>Creates a face for each hero of the game. After another sign-in all faces are created anew.</summary>
    void MakeFaces()
    {
        var heroes = HeroData.GET_HERO_DATAS();
        if (heroes.Length == 0 || heroFaceList.Exists(face => face.heroData == heroes[0])) return;
        heroFaceList.Clear();
        if (SelectedHeroFace != null) SelectedHeroFace.Deselected();
        SelectedHeroFace = null;
        heroFaceContent.Get<Layout>()!.Show(heroes, (cell, hero) =>
        {
            var face = cell.Get<HeroFace>()!;
            face.SetData(hero);
            face.SetClickAction(() => SelectFace(face));
            cell.GetOrAdd<HeroPreparation>();
            heroFaceList.Add(face);
        });
        Sort();
    }

    void Sort() => heroFaceList.Sort(static (one, other) =>
        (IsNew(other), other.heroData!.Rank,
            one.heroData!.ID).CompareTo((IsNew(one), one.heroData.Rank, other.heroData.ID)));

    void SelectFace(HeroFace face)
    {
        RecordManager.Instance.ItemCheck(RecordManager.Kind.Hero, face.heroData!.ID);
        MarkNew(face);
        if (face == SelectedHeroFace)
        {
            OnDoubleClickHeroEvent();
            return;
        }
        if (SelectedHeroFace != null) SelectedHeroFace.Deselected();
        SelectedHeroFace = face;
        OnChangeSelectedHeroEvent(face);
    }

    void ShowOwned(Func<HeroData, bool> isWanted) =>
        Arrange([.. heroFaceList.Where(face => face.heroData!.IsOwn && isWanted(face.heroData))]);

    void ShowLineup(LineupManager.KIND kind)
    {
        sortLineupKind = kind;
        var places = heroFaceList.ToLookup(face => LineupManager.Instance.GetLineupIndex(kind, face.heroData!.ID));
        Arrange([.. Enumerable.Range(0, LineupManager.MEMBEM_MAX).SelectMany(place => places[place])]);
    }

    /// <summary>Shows these faces in this order and hides the others.</summary>
    void Arrange(List<HeroFace> shown)
    {
        foreach (var face in heroFaceList) face.Object.Active = false;
        for (int i = 0; i < shown.Count; i++)
        {
            shown[i].Object.SiblingIndex = i;
            shown[i].RefeshHeroData();
            MarkNew(shown[i]);
            shown[i].Object.Active = true;
        }
    }

    static void MarkNew(HeroFace face) => face.Object.Find("New")?.Active = IsNew(face);

    /// <summary>
    /// Whether the player has not looked at the hero yet. New heroes come first in the list; by level they would be at
    /// its end.
    /// </summary>
    static bool IsNew(HeroFace face) => RecordManager.Instance.IsNewItem(RecordManager.Kind.Hero, face.heroData!.ID);

    void ScrollTo(HeroFace face, int index)
    {
        Interface.LayOutNow(); // The scroll range is known only after the layout.
        // A single row begins with the hero. A list of several rows scrolls only if he isn't visible.
        if (ButtonsForDefault != null) View.Offset = Vector2.Min(new(FaceDistance * index, 0), View.Reach);
        else if (face.Object.Active) View.Show(face.Object.Get<Rect>()!);
    }

    void ShowLineupButtons(bool isLineup)
    {
        if (ButtonsForDefault != null) ButtonsForDefault.Active = !isLineup;
        if (ButtonsForLineup != null) ButtonsForLineup.Active = isLineup;
    }

    void Listen(string buttons, Action<int> choose)
    {
        for (int i = 0; Object.Find($"{buttons}{i}") is { } button; i++)
        {
            int number = i;
            button.Get<Button>()!.Tapped += () => ChangeSoftly(() => choose(number));
        }
    }

    /// <summary>Lets the faces that are shown now fade while those of another filter slide in.</summary>
    void ChangeSoftly(Action change)
    {
        change();
        SlideIn.Play(heroFaceContent);
    }

    void Highlight(string buttons, int number)
    {
        Mark(selectedButton, false);
        Mark(selectedButton = Object.Find($"{buttons}{number}"), true);
    }

    /// <summary>Marks a button as chosen or not: by the colour of its label, or by a line if it has no label.</summary>
    void Mark(SceneObject? button, bool isChosen)
    {
        if (button == null) return;
        if (button.Find("On") is { } line) line.Active = isChosen;
        if (button.Get<Label>("Label") is { } label) label.Color = Interface.Palette[isChosen ? "amberL" : "cream"];
    }

    internal static void ResetStatics()
    {
        OnChangeSelectedHeroEvent = delegate { };
        OnDoubleClickHeroEvent = delegate { };
        OnChangeLineupEvent = delegate { };
    }
}
