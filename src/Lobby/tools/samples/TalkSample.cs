/*
 * Writes one invented find into the news entry on the first frame, then puts the same text behind
 * a nickname in each of the toasts.
 */
namespace Fablemarch.Lobby;

/// <summary>News among the talk: somebody has found something.</summary>
public sealed class TalkSample : Component
{
    protected override void OnFirstFrame()
    {
        string found = Lang.FILLED("GUILD_MEMBER_GET_ALARM", Lang.MSG("stage_data_name_1"), $"<color=legendary>{Lang.MSG("item_name_2021")}</color>", "");
        Object.Get<Label>("Window/Board/View/Content/News/Contents")!.Text = found;
        foreach (var toast in Object.Find("Toasts")!.Children) toast.Get<Label>("Slip/Text")!.Text = Lang.FILLED("CHATTING_SYSTEM_NICKNAME", "TomThimble", found);
    }
}
