using System.Globalization;

namespace Fablemarch.Rules;

/// <summary>One record of a battle log: <c>kind,frameCount,target,command&amp;parameter,parameter:</c></summary>
public sealed class CommandPacket
{
    public const char HeadEnd = '&', RecordEnd = ':';

    public int kind { get; init; }

    /// <summary>Battle time in hundredths of a second.</summary>
    public int frameCount { get; init; }

    public string target { get; init; } = "";

    /// <summary>A number of <see cref="BattleCommand.Type"/>.</summary>
    public int command { get; init; }

    public string[] parameter { get; init; } = [];

    /// <summary>Reads one record of a battle log.</summary>
    /// <param name="text">One record without the ':' at its end.</param>
    public static CommandPacket Read(string text)
    {
        string[] parts = text.Split(HeadEnd), head = parts[0].Split(',');
        if (head.Length < 4)
            throw new FormatException($"'{text}' is no battle record: it lacks kind, stamp, sender or type.");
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
