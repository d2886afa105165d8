namespace Fablemarch.Lobby;

/// <summary>A guide who comes up to the player with a box: meanwhile he stands nowhere else.</summary>
public sealed class PopupGuide : Component
{
    static List<PopupGuide> here = [];

    /// <summary>Whether that guide stands before the player with a box.</summary>
    public static bool Is(string who)
    {
        foreach (var guide in here) if (guide.Object.Get<Portrait>()!.Figure == who) return true; // PERF: asked each frame, without garbage.
        return false;
    }

    protected override void OnShow() => here.Add(this);

    protected override void OnHide() => here.Remove(this);

    internal static void ResetStatics() => here = [];
}
