namespace Fablemarch.Lobby;

/// <summary>
/// Base class of panels in which a hero tries on skins or sprays. He keeps only what the player owns and confirms.
/// </summary>
public abstract class WardrobePanel : Screen
{
    protected const float CellDistance = 90; // Units from one cell to the next.

    public required Button Apply { get; set; }
    public required ScrollArea Viewport { get; set; }

    protected HeroData? Hero { get; private set; }

    /// <summary>ID of the skin or spray that the hero wears according to the server; 0 for none.</summary>
    protected abstract int Worn { get; }

    protected abstract int Tried { get; }

    protected HeroBookView HeroBook => Object.GetAbove<HeroBookView>()!;

    protected Layout Rail => Viewport.Object.Part<Layout>("Content");

    bool CanApply => Hero != null && Tried != Worn && (Tried == 0 || IsOwn(Tried));

    public void SetData(HeroData hero)
    {
        Hero = hero;
        Fill(hero);
        Interface.LayOutNow(); // The scroll range is known only after the layout.
        Viewport.Offset = Vector2.Min(new(CellDistance * PlaceOf(Worn), 0), Viewport.Reach);
        Refresh();
    }

    /// <summary>Asks the server to save the skin or spray that the hero is trying on, then closes the panel.</summary>
    public void OnClickApply()
    {
        if (!CanApply) return;
        var hero = Hero;
        RequestChange(hero!, Tried, () =>
        {
            if (Object.ActiveInScene && Hero == hero) HeroBook.CloseSubPanel();
        });
    }

    public void OnClickCancel() => HeroBook.CloseSubPanel();

    protected abstract bool IsOwn(int id);

    protected abstract void Fill(HeroData hero);

    protected abstract int PlaceOf(int id);

    protected abstract void ApplyPreview(HeroData hero, int id);

    /// <summary>Marks the entry that the hero is trying on.</summary>
    protected abstract void Refresh();

    /// <summary>Asks the server to let the hero wear it.</summary>
    /// <param name="answered">Called when the server has answered, also if it has refused.</param>
    protected abstract void RequestChange(HeroData hero, int id, Action answered);

    protected void TryOn(int id)
    {
        ApplyPreview(Hero!, id);
        Refresh();
    }

    protected override void OnFrame() => Apply.Usable = CanApply;
}
