using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Base class of pages in the hero book that show a sortable list of heroes or lineups. The heading of the sorted
/// column is red.
/// </summary>
public abstract class BookAnalyticsPanel : Screen
{
    int load;
    bool keepsPlace; // Whether the list stays where it was scrolled to when the rows arrive.

    public enum Category { Hero, Lineup }

    public required SceneObject CategoryHero { get; set; }
    public required SceneObject CategoryLineup { get; set; }
    public required SceneObject HeroPanel { get; set; }
    public required SceneObject LineupPanel { get; set; }
    public required ScrollList HeroScrollRect { get; set; }
    public required ScrollList LineupScrollRect { get; set; }
    public required SceneObject Sorted { get; set; }
    public required SceneObject NotEnoughData { get; set; }

    /// <summary>Called with the hero IDs of a row that the player has touched.</summary>
    [NotCopied]
    public Action<int[]> Chosen { get; set; } = delegate { };

    protected Category nowCategory { get; private set; }

    /// <summary>Index of the column by which the list is sorted.</summary>
    protected int nowSort { get; private set; }

    /// <summary>Number of sortable columns in the lists of heroes and of lineups.</summary>
    protected abstract (int Heroes, int Fives) Orders { get; }

    /// <summary>Returns the column by which a category is sorted at first.</summary>
    protected virtual int FirstOrder(Category category) => 0;

    protected SceneObject Headers => (nowCategory == Category.Hero ? HeroPanel : LineupPanel).Part("Headers");

    /// <summary>Updates the rows, which the player may have changed elsewhere.</summary>
    public void Renew() => Request(keepPlace: true);

    protected void Open(Category category)
    {
        (nowCategory, nowSort) = (category, FirstOrder(category));
        (HeroPanel.Active, LineupPanel.Active) = (category == Category.Hero, category == Category.Lineup);
        ShowSelection(CategoryHero, category == Category.Hero);
        ShowSelection(CategoryLineup, category == Category.Lineup);
        ShowOrder();
        // Removes the rows of the previous category.
        foreach (var list in (ReadOnlySpan<ScrollList>)[HeroScrollRect, LineupScrollRect])
            list.Show<Review>([], (_, _) => { });
        NotEnoughData.Active = Sorted.Active = false;
        Request();
    }

    protected override void OnCreate()
    {
        CategoryHero.Get<Button>()!.Tapped = () => Open(Category.Hero);
        CategoryLineup.Get<Button>()!.Tapped = () => Open(Category.Lineup);
        SetUpHeaders(HeroPanel, Orders.Heroes);
        SetUpHeaders(LineupPanel, Orders.Fives);
    }

    /// <summary>Requests the rows. Answers to earlier requests are ignored.</summary>
    protected void Request(bool keepPlace = false)
    {
        int asked = ++load;
        keepsPlace = keepPlace;
        RequestRanking(() => asked == load);
    }

    /// <summary>Requests the rows of the chosen ranking and shows them.</summary>
    /// <param name="isWanted">Returns whether the answer is still needed.</param>
    protected abstract void RequestRanking(Func<bool> isWanted);

    protected void Show<T>(ScrollList list, IReadOnlyList<T> rows, Action<SceneObject, T> show)
    {
        (NotEnoughData.Active, Sorted.Active) = (rows.Count == 0, rows.Count > 0);
        list.Show(rows, show, keepsPlace);
        keepsPlace = false;
    }

    /// <summary>Reads the hero IDs of a lineup. Returns null unless they are five existing heroes.</summary>
    protected static int[]? ParseLineup(string lineup)
    {
        int[] five = [.. lineup.Split(',')
            .Select(id =>
                int.TryParse(id, System.Globalization.CultureInfo.InvariantCulture, out int hero) ? hero : 0)];
        return five.Length == 5 && five.All(id => StageUnitScript.GET(id) is { kind: Unit.KIND.HERO }) ? five : null;
    }

    /// <summary>Colours the number in the sorted column of a row red, like the heading of this column.</summary>
    internal static void HighlightSorted(int sort, params ReadOnlySpan<Label> numbers)
    {
        for (int i = 0; i < numbers.Length; i++)
            numbers[i].Color = Interface.Get(Loop.Current).Palette[i == sort ? "red" : "ink2"];
    }

    internal static void ShowFace(SceneObject place, int hero)
    {
        var unit = StageUnitScript.GET(hero);
        place.GetOrAdd<Image>().Sprite = Resources.Load<Sprite>($"cell/face_{(int)(unit?.race ?? 0)}");
        var face = place.Part<Image>("Face");
        face.Object.Active = unit != null; // A chain attack may have fewer heroes.
        if (unit != null) face.Sprite = HeroFace.GET_FACE_SPRITE(unit.template);
    }

    void SetUpHeaders(SceneObject panel, int orders)
    {
        var headers = panel.Part("Headers");
        for (int i = 0; i < headers.Children.Count; i++)
        {
            int sort = i;
            if (i < orders) headers.Children[i].Get<Button>()!.Tapped = () => Sort(sort);
            else headers.Children[i].Get<Button>()!.Enabled = false;
        }
    }

    void Sort(int sort)
    {
        if (sort == nowSort) return;
        nowSort = sort;
        ShowOrder();
        Request();
    }

    void ShowOrder()
    {
        for (int i = 0; i < Headers.Children.Count; i++)
        {
            var header = Headers.Children[i];
            header.Part("Arrow").Active = i == nowSort;
            header.Part<Label>("Label").Color = Interface.Palette[i == nowSort ? "red" : "ink2"];
            if (i != nowSort) continue;
            var (band, column) = (Sorted.Get<Rect>()!, header.Get<Rect>()!);
            (band.Offset, band.Size) = (new(column.Offset.X, band.Offset.Y), new(column.Size.X, band.Size.Y));
        }
    }

    void ShowSelection(SceneObject tab, bool isChosen)
    {
        tab.Part("Line").Active = isChosen;
        tab.Get<Label>()!.Color = Interface.Palette[isChosen ? "redD" : "ink2"];
    }
}
