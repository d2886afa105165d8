using System.Globalization;

namespace Fablemarch.Rules;

/// <summary>One record of a battle log: <c>kind,stamp,sender,type&amp;parameter,parameter:</c></summary>
public sealed class CommandPacket
{
    public const char HeadEnd = '&', RecordEnd = ':';

    public int kind { get; init; }

    /// <summary>Hundredths of a second of battle time.</summary>
    public int frameCount { get; init; }

    public string target { get; init; } = "";

    /// <summary>A <see cref="BattleCommand.Type"/>.</summary>
    public int command { get; init; }

    public string[] parameter { get; init; } = [];

    /// <param name="text">One record without its closing ":".</param>
    public static CommandPacket Read(string text)
    {
        string[] parts = text.Split(HeadEnd), head = parts[0].Split(',');
        if (head.Length < 4) throw new FormatException($"'{text}' is no battle record: it lacks kind, stamp, sender or type.");
        return new()
        {
            kind = int.Parse(head[0], CultureInfo.InvariantCulture),
            frameCount = int.Parse(head[1], CultureInfo.InvariantCulture),
            target = head[2],
            command = int.Parse(head[3], CultureInfo.InvariantCulture),
            parameter = parts.Length > 1 ? parts[1].Split(',') : [],
        };
    }
}
