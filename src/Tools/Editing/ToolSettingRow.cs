/*
 * Binds a row to one ToolSetting and picks the wiring by the controls that the row contains.
 * Numbers, switches and choices pass through Turn, which limits them; a button calls its setting
 * directly. Refresh polls the value on every frame, so changes made elsewhere appear too.
 */
using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>Row for a setting, with its name and its current value.</summary>
public sealed class ToolSettingRow : Widget
{
    ToolSetting? setting;
    StringComboBox? choices;
    /// <summary>
    /// Value last written to the control. NaN equals nothing, not even itself, so storing it forces
    /// the next Refresh to write.
    /// </summary>
    float shown = float.NaN;

    public void Show(ToolSetting wanted)
    {
        (setting, shown) = (wanted, float.NaN);
        Object.Part<Label>("Name").Key = wanted.Key;
        if (wanted.IsDeed) Object.Get<Button>()!.Tapped = () => wanted.Turn(1);
        else if (Object.Get<TextInput>("Input") is { } input)
        {
            input.Ended = Read;
            input.Tabbed = () => Interface.Focus = NextInput();
            Object.Part<Button>("Less").Tapped = () => Turn(setting.Value() - setting.Step);
            Object.Part<Button>("More").Tapped = () => Turn(setting.Value() + setting.Step);
        }
        else if (Object.Get<Toggle>("Switch") is { } toggle) toggle.Changed = isOn => Turn(isOn ? 1 : 0);
        else
        {
            choices =
                new(Object.Part<DropDown>("Choose")) { Chosen = word => Turn(setting.Choices.ToList().IndexOf(word)) };
            // This selects the first entry without calling Chosen; the Refresh below then selects
            // the real one.
            choices.setList(setting.Choices);
        }
        Refresh();
    }

    protected override void OnFrame() => Refresh();

    /// <summary>Returns the text field of the next number below. After the last one comes the first.</summary>
    TextInput NextInput()
    {
        var inputs = new List<TextInput>();
        foreach (var row in Object.Parent!.Children)
            if (row.Active && row.Get<TextInput>("Input") is { } input) inputs.Add(input);
        // With three fields, the last has index 2, and (2 + 1) % 3 leads back to 0.
        return inputs[(inputs.IndexOf(Object.Part<TextInput>("Input")) + 1) % inputs.Count];
    }

    void Turn(float value)
    {
        // With the default range, -1 becomes 0. Rounding keeps repeated steps of 0.1 from piling
        // up float errors.
        value = MathF.Round(Math.Clamp(value, setting!.From, setting.To), 3);
        if (value != setting.Value()) setting.Turn(value);
    }

    /// <summary>Sets the value from a number that the user has typed. Any other text is ignored.</summary>
    void Read(string text)
    {
        if (float.TryParse(text.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            && float.IsFinite(value))
        {
            Turn(value);
        }
        // Makes Refresh replace the typed text even if the value stayed the same, as after "abc".
        shown = float.NaN;
    }

    void Refresh()
    {
        if (setting is null or { IsDeed: true } || setting.Value() is var value && value == shown) return;
        if (Object.Get<TextInput>("Input") is { } input)
        {
            // Typing isn't overwritten. As shown stays unchanged, a differing value is written
            // once the focus has gone.
            if (input.Focused) return;
            input.Text = value.ToString("0.##", CultureInfo.InvariantCulture);
        }
        else if (Object.Get<Toggle>("Switch") is { } toggle) toggle.On = value > 0;
        else choices!.SelectedItemIndex = (int)value;
        shown = value;
    }
}
