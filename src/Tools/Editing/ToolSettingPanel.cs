namespace Fablemarch.Tools;

/// <summary>
/// Panel that lists settings below each other. Its children "Number", "Switch", "Choice" and "Deed" are the templates
/// for the rows.
/// </summary>
public sealed class ToolSettingPanel : Widget
{
    IReadOnlyList<ToolSetting> shown = [];

    public void Show(IReadOnlyList<ToolSetting> settings)
    {
        if (ReferenceEquals(shown, settings)) return;
        shown = settings;
        foreach (var row in Object.Children)
            if (row.Active) row.DestroyNow();
        foreach (var setting in settings)
        {
            var row = Object.Find(PatternFor(setting))!.Copy(Object);
            row.Name = setting.Key;
            row.Active = true;
            row.Get<ToolSettingRow>()!.Show(setting);
        }
    }

    /// <summary>Name of the hidden row that is copied for a setting.</summary>
    static string PatternFor(ToolSetting setting)
    {
        if (setting.IsDeed) return "Deed";
        if (setting.IsSwitch) return "Switch";
        return setting.Choices.Count > 0 ? "Choice" : "Number";
    }
}
