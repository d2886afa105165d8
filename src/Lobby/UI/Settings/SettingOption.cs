/*
 * Frames the pages of the settings as a popup with tabs. Each tab shows the Division and Highlight
 * objects with its own index and hides the others, and each time the screen is shown it starts at
 * tab 0. Both ways out, closing and going to support, call setFps before the popup is left.
 */
namespace Fablemarch.Lobby;

/// <summary>The settings. Changes are saved at once.</summary>
public sealed class SettingOption : Screen
{
    public required SceneObject Tabs { get; set; }

    public void ClickClose()
    {
        // The frame rate switch only stores its value, so the new rate is applied here.
        SettingManager.Instance.setFps();
        Object.Get<Popup>()!.Leave();
    }

    public void ClickSupport()
    {
        SettingManager.Instance.setFps();
        UIViewManager.Instance.Follow(Object.Get<Popup>()!,
            static () => UIViewManager.Instance.GoView(View.question));
    }

    public void ClickTerms() => TermsOfUse.OPEN(Object, isTermsOfUse: true);

    public void ClickData() => TermsOfUse.OPEN(Object, isTermsOfUse: false);

    /// <summary>
    /// Does nothing: the settings button of this screen's own title bar calls it, and the settings are already open.
    /// </summary>
    public void OpenOptions() { }

    protected override void OnCreate()
    {
        Object.Add<Popup>().CloseAction = ClickClose;
        for (int i = 0; i < Tabs.Children.Count; i++)
        {
            // The handler needs its own copy, because all handlers would share i and see its final
            // value.
            int division = i;
            Tabs.Children[i].Get<Toggle>()!.Changed = _ =>
            {
                OnClickDivisionButton(division);
                SlideIn.Play(Object.Part($"Division{division}"));
            };
        }
    }

    protected override void OnShow() => OnClickDivisionButton(0);

    void OnClickDivisionButton(int division)
    {
        // Needs a Highlight and a Division object for each tab, numbered from 0.
        for (int i = 0; i < Tabs.Children.Count; i++)
            Object.Part($"Highlight{i}").Active = Object.Part($"Division{i}").Active = i == division;
    }
}
