using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>
/// Reads options of a scene that allow only some values. For others, it throws an <see cref="OptionException"/>.
/// </summary>
static class OptionReader
{
    /// <summary>Reads a number within limits.</summary>
    public static int Number(this Settings settings, string name, int otherwise, int least, int most)
    {
        float number = settings.Number(name, otherwise);
        if (number >= least && number <= most) return (int)number;
        throw Refuse(settings, name, $"it should be from {least} to {most}");
    }

    /// <summary>Reads a member of an enumeration by its name.</summary>
    public static T Choice<T>(this Settings settings, string name, T otherwise) where T : struct, Enum
    {
        string text = settings.Text(name);
        if (text == "") return otherwise;
        if (Enum.TryParse(text, out T choice) && Enum.IsDefined(choice)) return choice;
        throw Refuse(settings, name, $"it should be one of {string.Join(", ", Enum.GetNames<T>())}");
    }

    /// <summary>Reads the ID of a unit.</summary>
    public static int Unit(this Settings settings, string name, int otherwise)
    {
        int id = (int)settings.Number(name, otherwise);
        Check(settings, name, id);
        return id;
    }

    /// <summary>Reads IDs of units, separated by commas.</summary>
    public static int[] Units(this Settings settings, string name, string otherwise)
    {
        int[] ids = settings.Numbers(name, otherwise);
        foreach (int id in ids) Check(settings, name, id);
        return ids;
    }

    /// <summary>Reads whole numbers, separated by commas.</summary>
    public static int[] Numbers(this Settings settings, string name, string otherwise = "")
    {
        string[] parts = settings.Text(name, otherwise).Split(',', StringSplitOptions.RemoveEmptyEntries);
        int[] numbers = new int[parts.Length];
        for (int i = 0; i < parts.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out numbers[i]))
                throw Refuse(settings, name, "it should be numbers with commas between them");
        return numbers;
    }

    /// <summary>Creates the exception for an option whose value can't be used.</summary>
    public static OptionException Refuse(this Settings settings, string name, string flaw) =>
        new(name, settings.Text(name), flaw);

    static void Check(Settings settings, string name, int id)
    {
        if (!ScriptManager.IsCoreLoaded) ScriptManager.LoadAllScripts(true);
        if (StageUnitScript.GET(id) == null) throw Refuse(settings, name, $"there is no unit {id}");
    }
}
