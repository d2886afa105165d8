namespace Fablemarch.Lobby;

/// <summary>A row with an icon, a text, and optionally a number.</summary>
public sealed class IconTextRow : Component
{
    public required Image Icon { get; set; }
    public required Label Text { get; set; }
    public required Label Value { get; set; }

    public void Show(string icon, string text, int? value = null)
    {
        (Icon.Sprite, Text.Text) = (Resources.Load<Sprite>($"icons/{icon}"), text);
        Value.Object.Active = value != null;
        if (value is { } number) Value.Show(number, "#,##0");
    }
}
