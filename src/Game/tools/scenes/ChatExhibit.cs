namespace Fablemarch.Game;

/// <summary>The inn's board over the square or over a battle, and the slip that tells news while it is away.</summary>
public sealed class ChatExhibit : Exhibit
{
    public override string About => "talk over the square: over=battle, show=toast";

    public override float Moment => 1.5f;

    public override void Open(Loop loop, Settings settings)
    {
        bool inBattle = settings.Text("over") == "battle";
        Exhibit below = inBattle ? new DisplayExhibit() : new HubExhibit();
        below.Open(loop, settings);
        var screen = Resources.Load<SceneObject>("screens/talk")!.Copy();
        bool isToast = settings.Text("show") == "toast";
        screen.Find("Window")!.Active = !isToast;
        screen.Find("Toasts/" + (inBattle ? "Battle" : "Square"))!.Active = isToast;
        if (inBattle) screen.Find("Window")!.Get<Rect>()!.Size = new(506, 492);
        screen.Active = true;
    }
}
