namespace Fablemarch.Lobby;

/// <summary>The lobby itself, in which any of its screens can be opened.</summary>
public sealed class SquareExhibit : Exhibit
{
    public override string About => "the square, and from there all screens: view=mission, data=TEXT";

    public override float Moment => 6;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) =>
        Visitor.Enter(() => GameMaster.Instance.SceneToUIFlow(settings.Text("view", nameof(View.main)), settings.Text("data") is { Length: > 0 } data ? data : null));
}
