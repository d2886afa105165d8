namespace Fablemarch.Lobby;

/// <summary>A guide who comes up to the player with a box: meanwhile he stands nowhere else.</summary>
public sealed class Caller : Component
{
    static List<Caller> here = [];

    /// <summary>Whether that guide stands before the player with a box.</summary>
    public static bool Is(string who)
    {
        foreach (var caller in here) if (caller.Object.Get<Portrait>()!.Figure == who) return true; // PERF: asked each frame, without garbage.
        return false;
    }

    [Resets(nameof(here))] static void Forget() => here = [];

    protected override void OnShow() => here.Add(this);

    protected override void OnHide() => here.Remove(this);
}
