namespace Fablemarch.Lobby;

/// <summary>Face of the hero whom the player is dragging to a place of the lineup. It follows the pointer.</summary>
public sealed class DraggedHero : Component
{
    HeroData? hero;
    Vector2 origin;

    /// <summary>Returns the lineup position at a point of the screen; null if there is none.</summary>
    public Func<Vector2, int?> PositionAt { get; set; } = static _ => null;

    /// <summary>Called when the hero is over another position; null for none.</summary>
    public Action<int?> Pointed { get; set; } = static _ => { };

    /// <summary>Called when the player drops the hero on a position.</summary>
    public Action<HeroData, int> Dropped { get; set; } = static (_, _) => { };

    HeroFace Face => Object.Get<HeroFace>()!;

    /// <param name="from">Point of the screen to which the hero returns if he is dropped elsewhere.</param>
    public void Begin(HeroData dragged, Vector2 from)
    {
        (hero, origin) = (dragged, from);
        Face.SetData(dragged);
        Object.Active = true;
    }

    public void Move(Vector2 at)
    {
        if (hero == null) return;
        Transform.Position = new(at, 0);
        Pointed(PositionAt(at));
    }

    public void Drop(Vector2 at)
    {
        if (hero is not { } dropped) return;
        hero = null;
        Pointed(null);
        if (PositionAt(at) is { } position)
        {
            Object.Active = false;
            Dropped(dropped, position);
            return;
        }
        Start(Return());

        IEnumerator<Wait> Return()
        {
            const float Seconds = 0.18f;
            yield return Wait.Over(Seconds, share => Transform.Position = new(Vector2.Lerp(at, origin, share), 0),
                Ease.Out, isReal: true);
            if (hero == null) Object.Active = false;
        }
    }

    protected override void OnHide() => hero = null;
}
