namespace Fablemarch.Lobby;

/// <summary>
/// Help for the player: frequently asked questions, his own questions, a form for new ones, and a dictionary of
/// effects.
/// </summary>
public sealed class QuestionView : Component
{
    public enum SubView { FAQ, List, Detail, Send, SkillTip }

    /// <summary>Opens another page of the help.</summary>
    public void pushView(SubView page, string? data = null) => Object.Get<UIView>()!.PushView((int)page, data);

    /// <summary>Goes back, like the back button of the top bar.</summary>
    public static void popView() => UIViewManager.Instance.PopView();

    internal static QuestionView Of(Component page) => page.Object.GetAbove<QuestionView>()!;
}
