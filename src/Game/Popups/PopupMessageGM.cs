using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>Message box with a long, scrollable text from the operators of the game, and possibly rewards.</summary>
public sealed class PopupMessageGM : MessageBox
{
    const float PaperEdge = 28; // Height of the box above and below its text together.

    Action? actionFunc;

    public Label? Sender { get; set; }

    public Button? BackButton { get; set; }

    public SceneObject? ResourcesGroup { get; set; }

    /// <summary>Row object that is copied for each reward in the message.</summary>
    public RecordCell? Resource { get; set; }

    public Label? ButtonLabel { get; set; }

    public SceneObject? ScrollContent { get; set; }

    /// <summary>Label object that is copied for each line of the message.</summary>
    public Label? DescTextPrototype { get; set; }

    /// <summary>Button with a link to the players' community page. It is hidden unless the caller shows it.</summary>
    public SceneObject? GotoCommunityPanel { get; set; }

    /// <summary>Shows a letter with its rewards. The given action must collect the rewards.</summary>
    /// <param name="backButton">Whether a touch outside the box closes it.</param>
    public static PopupMessageGM SHOW(SceneObject? parent, MessageData message, bool modal, Action? action,
        bool backButton) =>
        Make<PopupMessageGM>("PopupPanelGM")
            .Open(parent, message.sender, message.contents, Contents(message.Gifts()), "Receive", modal, action,
                backButton);

    /// <inheritdoc cref="SHOW(SceneObject?, MessageData, bool, Action?, bool)"/>
    public static PopupMessageGM SHOW(SceneObject? parent, string title, string contents, bool modal, Action? action,
        bool backButton) =>
        Make<PopupMessageGM>("PopupPanelGM").Open(parent, title, contents, [], "Ok", modal, action, backButton);

    public void clickReward()
    {
        if (Answer()) actionFunc?.Invoke();
    }

    public void close() => Answer();

    public void OnClickGotoCommunity()
    {
        if (Installation.Community is { Length: > 0 } page) Loop.Device.Browse(page);
    }

    PopupMessageGM Open(SceneObject? parent, string title, string contents, IEnumerable<RecordManager.ItemInfo> rewards,
        string button, bool modal, Action? action, bool backButton)
    {
        Sender!.Text = title;
        ButtonLabel!.Key = button;
        actionFunc = action;
        BackButton!.Usable = backButton;
        foreach (string line in contents.Replace("\r", "", StringComparison.Ordinal).Split('\n'))
        {
            var label = DescTextPrototype!.Object.Copy(ScrollContent);
            label.Get<Label>()!.Text = line;
            label.Active = true;
        }
        foreach (var reward in rewards)
        {
            var row = Resource!.Object.Copy(ResourcesGroup);
            row.Get<RecordCell>()!.Show(reward);
            row.Active = ResourcesGroup!.Active = true;
        }
        Open(parent, modal, clickReward);
        Interface.LayOutNow();
        var (paper, text) = (ScrollContent!.Parent!.Parent!.Get<Rect>()!, ScrollContent.Get<Rect>()!.Size.Y);
        // A short text gets a smaller box.
        paper.Extra = paper.Extra with { Y = MathF.Min(paper.Extra.Y, text + PaperEdge) };
        return this;
    }

    public enum ResourceKInd
    {
        gold,
        chip,
        normal_ball,
        super_ball,
        normal_mod,
        rare_mod,
        legendary_mod,
        super_mod,
        normal_item,
        rare_item,
        legendary_item,
        super_item,
        spray,
    }
}
