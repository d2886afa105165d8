namespace Fablemarch.Lobby;

/// <summary>A rail of things to put on. All of it may be tried; only what the player owns is kept, and only by "Wear this".</summary>
public abstract class WardrobePanel : Screen
{
    protected const float Pitch = 90;

    HeroData? asking;

    public required Button Apply { get; set; }
    public required ScrollArea Viewport { get; set; }

    protected HeroData? Hero { get; private set; }

    /// <summary>What he wears by the server's word; 0 for nothing.</summary>
    protected abstract int Worn { get; }

    protected abstract int Tried { get; }

    protected HeroBookView HeroBook => Object.GetAbove<HeroBookView>()!;

    protected Layout Rail => Viewport.Object.Part<Layout>("Content");

    bool CanApply => asking == null && Hero != null && Tried != Worn && (Tried == 0 || IsOwn(Tried));

    public void SetData(HeroData hero)
    {
        Hero = hero;
        Fill(hero);
        Interface.LayOutNow(); // Only then is known how far it goes.
        Viewport.Offset = Vector2.Min(new(Pitch * PlaceOf(Worn), 0), Viewport.Reach);
        Draw();
    }

    /// <summary>The reply dresses him, wherever the player is by then.</summary>
    public void OnClickApply()
    {
        if (!CanApply) return;
        var hero = asking = Hero;
        Ask(hero!, Tried, () =>
        {
            asking = null;
            if (Object.ActiveInScene && Hero == hero) HeroBook.CloseSubPanel();
        });
    }

    public void OnClickCancel() => HeroBook.CloseSubPanel();

    protected abstract bool IsOwn(int id);

    protected abstract void Fill(HeroData hero);

    protected abstract int PlaceOf(int id);

    protected abstract void Try(HeroData hero, int id);

    /// <summary>Marks what he tries on.</summary>
    protected abstract void Draw();

    /// <param name="answered">Also when it was refused.</param>
    protected abstract void Ask(HeroData hero, int id, Action answered);

    protected void TryOn(int id)
    {
        if (asking == null) Try(Hero!, id); // What is asked for must not change meanwhile.
        Draw();
    }

    protected override void OnFrame() => Apply.Usable = CanApply;
}
