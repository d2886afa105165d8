namespace Fablemarch.Lobby;

/// <summary>
/// Marks the portrait of a guide on a popup. Screens hide their own portrait of that guide meanwhile: see
/// <see cref="ResidentGuide"/>.
/// </summary>
public sealed class PopupGuide : Component
{
    static List<PopupGuide> here = [];

    /// <summary>Whether an open popup shows the portrait of this guide.</summary>
    public static bool Is(string who)
    {
        // PERF: called every frame, so it creates no garbage.
        foreach (var guide in here) if (guide.Object.Get<Portrait>()!.Figure == who) return true;
        return false;
    }

    protected override void OnShow() => here.Add(this);

    protected override void OnHide() => here.Remove(this);

    internal static void ResetStatics() => here = [];
}
