namespace Fablemarch.Game;

/// <summary>The inn's board over the square or over a battle, and the slip that tells news while it is away.</summary>
public sealed class ChatExhibit : Exhibit
{
    public override string About => "talk over the square: over=battle, show=phrases or toast";

    public override float Moment => 1.5f;

    public override void Open(Loop loop, Settings settings)
    {
        bool inBattle = settings.Text("over") == "battle";
        string show = settings.Text("show");
        Exhibit below = inBattle ? new DisplayExhibit() : new HubExhibit();
        below.Open(loop, settings);

        var screen = Resources.Load<SceneObject>("screens/talk")!.Copy();
        var window = screen.Find("Window")!;
        var toast = screen.Find("Toasts/" + (inBattle ? "Battle" : "Square"))!;
        string found = Lang.FILLED("GUILD_MEMBER_GET_ALARM", Lang.MSG("stage_data_name_1"), $"<color=legendary>{Lang.MSG("item_name_2021")}</color>", "");
        window.Find("Board/View/Content/News/Contents")!.Get<Label>()!.Text = found;
        toast.Get<Label>("Slip/Text")!.Text = Lang.FILLED("CHATTING_SYSTEM_NICKNAME", "TomThimble", found);
        window.Active = show != "toast";
        toast.Active = show == "toast";
        window.Find("Board/MacroList")!.Active = show == "phrases";
        if (inBattle) window.Get<Rect>()!.Size = new(506, 474); // It ends above the row of heroes.
        screen.Active = true;
    }
}
