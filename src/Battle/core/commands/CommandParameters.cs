using System.Collections;
using System.Runtime.CompilerServices;

namespace Fablemarch.Battle;

/// <summary>Parameters of a command, for example <c>[4, 120]</c>. A struct, so that sending a command causes no garbage.</summary>
[CollectionBuilder(typeof(CommandParameters), nameof(Of))]
public readonly struct CommandParameters : IEnumerable<CommandParameter>
{
    const int Room = 10; // Enough for all frequent commands. Only lineups and chain attacks are longer.

    /// <summary>Largest coordinate on any battlefield. Larger ones are refused.</summary>
    const float FieldSize = 1000;

    readonly InlineParameters parameters;
    readonly CommandParameter[]? many;

    CommandParameters(ReadOnlySpan<CommandParameter> values)
    {
        Length = values.Length;
        if (Length <= Room) values.CopyTo(parameters);
        else many = [.. values];
    }

    public int Length { get; }

    /// <summary>Throws a FormatException if there is no such parameter, which can happen with logs from elsewhere.</summary>
    public CommandParameter this[int index] =>
        index >= Length ? throw new FormatException($"parameter {index} of {Length} is missing") : many == null ? parameters[index] : many[index];

    public static CommandParameters Of(ReadOnlySpan<CommandParameter> values) => new(values);

    /// <summary>Parameters from a log.</summary>
    public static CommandParameters Read(string[] texts) => [.. texts];

    public string Text(int index) => this[index].Text;

    public int Int(int index) => this[index].Int;

    public float Float(int index) => this[index].Float;

    /// <summary>Accepts True and 1.</summary>
    public bool Flag(int index) => this[index].Flag;

    /// <summary>Vector from three parameters.</summary>
    public Vector3 Point(int index) => new(Float(index), Float(index + 1), Float(index + 2));

    /// <summary>Throws if the number of parameters is wrong. Call this before anything else, so that a damaged command has no effect.</summary>
    public void Expect(int count)
    {
        if (Length != count) throw new FormatException($"it has {Length} parameters in place of {count}");
    }

    public int Int(int index, int least, int most) => Int(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    public float Float(int index, float least, float most) => Float(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    /// <summary>Position on a battlefield.</summary>
    public Vector3 Place(int index) =>
        new(Float(index, -FieldSize, FieldSize), Float(index + 1, -FieldSize, FieldSize), Float(index + 2, -FieldSize, FieldSize));

    /// <summary>Direction, with a length of 1 or 0.</summary>
    public Vector3 Direction(int index) => Point(index) is var way && way.LengthSquared() < 1.01f ? way : throw Wrong(index);

    public IEnumerator<CommandParameter> GetEnumerator()
    {
        for (int i = 0; i < Length; i++) yield return this[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    FormatException Wrong(int index) => new($"parameter {index} is {Text(index)}, which no battle has");

    [InlineArray(Room)]
    struct InlineParameters
    {
        CommandParameter first;
    }
}
