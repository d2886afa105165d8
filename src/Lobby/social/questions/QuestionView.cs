namespace Fablemarch.Lobby;

/// <summary>For whoever is stuck: what is often asked, his own letters, a form, and all words of effects.</summary>
public sealed class QuestionView : Component
{
    public enum SubView { FAQ, List, Detail, Send, SkillTip }

    /// <summary>Opens another of its pages.</summary>
    public void pushView(SubView page, string? data = null) => Object.Get<UIView>()!.PushView((int)page, data);

    /// <summary>Back, as the bar leads.</summary>
    public static void popView() => UIViewManager.Instance.PopView();

    internal static QuestionView Of(Component page) => page.Object.GetAbove<QuestionView>()!;
}
