namespace Fablemarch.Lobby;

/// <summary>
/// The faces of the player's heroes: by race where it has buttons for races, else by the part they play, and on wish only those of
/// one lineup. Screens hear by its events who was picked.
/// </summary>
public sealed class HeroListForPanel : Screen
{
    const string Races = "ButtonsForDefault/ButtonDefault", Features = "ButtonsForFeature/ButtonFeature", Lineups = "ButtonsForLineup/ButtonLineup";

    /// <summary>From one face to the next, and from one row of five to the next.</summary>
    const float Step = 90;
    const int Beside = 5;

    readonly List<HeroFace> heroFaceList = [];
    SceneObject? selectedButton;
    Unit.RACE sortRace;
    Unit.FEATURE sortFeature;
    LineupManager.KIND sortLineupKind = LineupManager.KIND.WORLD;

    /// <summary>Another face was picked.</summary>
    public static event Action<HeroFace> OnChangeSelectedHeroEvent = delegate { };

    /// <summary>The picked face was picked again.</summary>
    public static event Action OnDoubleClickHeroEvent = delegate { };

    /// <summary>The list shows this kind of lineup now, or with -1 none any more.</summary>
    public static event Action<int> OnChangeLineupEvent = delegate { };

    public SceneObject? ButtonsForDefault { get; set; }

    public SceneObject? ButtonsForLineup { get; set; }

    public HeroFace? SelectedHeroFace { get; private set; }

    ScrollArea View => Part<ScrollArea>("HeroFaceView");

    SceneObject heroFaceContent => View.Content.Object;

    bool IsLineupMode => ButtonsForLineup is { Destroyed: false, Active: true };

    /// <summary>Whose heroes it shows; none while it shows all.</summary>
    public LineupManager.KIND? ShownLineup => IsLineupMode ? sortLineupKind : null;

    [FixedName] public LineupManager.KIND GetSortLineup() => sortLineupKind;

    public void OnClickDefault(Unit.RACE race)
    {
        ShowLineupButtons(false);
        Highlight(Races, (int)race);
        sortRace = race;
        ShowSorted(hero => race == Unit.RACE.ALL || hero.UNIT_SCRIPT.race == race);
    }

    /// <summary>Whoever is out rambling can march with nobody.</summary>
    public void OnClickFeature(Unit.FEATURE feature)
    {
        Highlight(Features, (int)feature);
        sortFeature = feature;
        ShowSorted(hero => (feature == Unit.FEATURE.ALL || hero.UNIT_SCRIPT.feature == feature) && !hero.IsWork());
    }

    public void OnClickLineup(LineupManager.KIND kind)
    {
        ShowLineupButtons(true);
        Highlight(Lineups, (int)kind);
        ShowLineup(kind);
        OnChangeLineupEvent((int)kind);
    }

    /// <summary>Between races and lineups.</summary>
    public void OnChangeButtons()
    {
        if (!IsLineupMode)
        {
            OnClickLineup(sortLineupKind);
            return;
        }
        OnClickDefault(sortRace);
        OnChangeLineupEvent(-1);
    }

    public void UpdateHeroFace()
    {
        MakeFaces();
        if (IsLineupMode) ShowLineup(sortLineupKind);
        else if (ButtonsForDefault != null) OnClickDefault(sortRace);
        else OnClickFeature(sortFeature);
    }

    /// <param name="hero_data">None for the first whom the player owns.</param>
    public void SelectHeroFromData(HeroData? hero_data)
    {
        var faces = heroFaceContent.Children;
        for (int i = 0; i < faces.Count; i++)
        {
            if (faces[i].Get<HeroFace>() is not { heroData: { } hero } face || (hero_data == null ? !hero.IsOwn : hero.ID != hero_data.ID)) continue;
            ScrollTo(hero_data == null ? 0 : i);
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

    protected override void OnShow() => UpdateHeroFace();

    /// <summary>One for each hero of the game; after another sign-in they are others.</summary>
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
            face.SetClickAction(() => Pick(face));
            heroFaceList.Add(face);
        });
    }

    void Pick(HeroFace face)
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

    void ShowSorted(Func<HeroData, bool> isWanted)
    {
        heroFaceList.Sort(static (one, other) =>
            (IsNew(other), other.heroData!.Rank, one.heroData!.ID).CompareTo((IsNew(one), one.heroData.Rank, other.heroData.ID)));
        Arrange([.. heroFaceList.Where(face => face.heroData!.IsOwn && isWanted(face.heroData))]);
    }

    void ShowLineup(LineupManager.KIND kind)
    {
        sortLineupKind = kind;
        var places = heroFaceList.ToLookup(face => LineupManager.Instance.GetLineupIndex(kind, face.heroData!.ID));
        Arrange([.. Enumerable.Range(0, LineupManager.MEMBEM_MAX).SelectMany(place => places[place])]);
    }

    /// <summary>Shows these in this order; the others wait hidden behind them.</summary>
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

    /// <summary>Somebody whom the player has not looked at yet: he stands first, else nobody would find him behind all who have been raised.</summary>
    static bool IsNew(HeroFace face) => RecordManager.Instance.IsNewItem(RecordManager.Kind.Hero, face.heroData!.ID);

    void ScrollTo(int index)
    {
        Interface.LayOutNow(); // Only then is known how far it goes.
        View.Offset = Vector2.Min(ButtonsForDefault != null ? new(Step * index, 0) : new(0, Step * (index / Beside)), View.Reach);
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
            button.Get<Button>()!.Tapped += () => choose(number);
        }
    }

    void Highlight(string buttons, int number)
    {
        Mark(selectedButton, false);
        Mark(selectedButton = Object.Find($"{buttons}{number}"), true);
    }

    /// <summary>A button without words has a line that shows.</summary>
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
