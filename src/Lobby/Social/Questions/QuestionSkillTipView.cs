/*
 * Fills a grid with the buffs of one tab and lights the row that was tapped last. Switching a tab
 * on runs Open, which drops the selection, restores the greeting and scrolls back to the start. A
 * tap on a row sets the selection and runs only Show, which fills the rows again.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Dictionary of buffs, the effects that skills and mods have on heroes. Professor Tallow explains the selected one in
/// one sentence.
/// </summary>
public sealed class QuestionSkillTipView : Component
{
    /// <summary>
    /// Null while no row is lit. Show compares every row with it, so it has to be set before Show
    /// runs.
    /// </summary>
    BuffString? touched;

    public required SceneObject Tabs { get; set; }
    public required Grid Content { get; set; }
    public required Label Talk { get; set; }

    protected override void OnCreate()
    {
        foreach (var tab in (ReadOnlySpan<BuffString.Tab>)[BuffString.Tab.GENERAL, BuffString.Tab.STATE,
            BuffString.Tab.CONDITION])
        {
            var chosen = tab;
            // Ignores the tab that is switched off, which would otherwise open its own list.
            Tabs.Get<Toggle>(tab.ToString())!.Changed = on => { if (on) Open(chosen); };
        }
    }

    protected override void OnShow()
    {
        Tabs.Get<Toggle>(nameof(BuffString.Tab.GENERAL))!.On = true;
        // Called directly, so that the reset doesn't depend on the toggle reporting a change.
        Open(BuffString.Tab.GENERAL);
    }

    void Open(BuffString.Tab tab)
    {
        touched = null;
        Talk.Text = Lang.MSG("SKILL_TIP_SPARK_TALK");
        Show(tab);
        Content.Object.Parent!.Get<ScrollArea>()!.RelativeOffset = default;
    }

    void Show(BuffString.Tab tab) =>
        Content.Show([.. BuffString.GET_LIST().Where(word => word.tab == tab).OrderBy(word => word.list_id)],
            (row, word) =>
            {
                var label = row.Part<Label>("Label");
                label.Text = word.parameter;
                label.Color = UIColor.GetColor(word == touched ? UIColor.Color.YELLOW : UIColor.Color.NORMAL);
                row.Part("Light").Active = row.Part("Flame").Active = word == touched;
                row.Get<Button>()!.Tapped = () =>
                {
                    touched = word;
                    Talk.Text = Lang.Format("SKILL_TIP_DESC_TALK", word.parameter,
                        Lang.Instance.ToHangleConsonant1(word.parameter), word.desc);
                    // Open would clear the selection just made.
                    Show(tab);
                };
            });
}
