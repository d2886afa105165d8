using System.Collections;
using System.Runtime.CompilerServices;

namespace Fablemarch.Battle;

/// <summary>What travels with a command: <c>[4, 120]</c>. A value, so that sending makes no garbage and whoever keeps it has his own.</summary>
[CollectionBuilder(typeof(CommandParameters), nameof(Of))]
public readonly struct CommandParameters : IEnumerable<CommandParameter>
{
    const int Room = 10; // For all that a fight sends; only lineups and chain attacks are longer.

    /// <summary>No field is larger: a place beyond it never came from a battle.</summary>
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

    /// <summary>A record from elsewhere may lack some.</summary>
    public CommandParameter this[int index] =>
        index >= Length ? throw new FormatException($"parameter {index} of {Length} is missing") : many == null ? parameters[index] : many[index];

    public static CommandParameters Of(ReadOnlySpan<CommandParameter> values) => new(values);

    /// <summary>As a log gives them.</summary>
    public static CommandParameters Read(string[] texts) => [.. texts];

    public string Text(int index) => this[index].Text;

    public int Int(int index) => this[index].Int;

    public float Float(int index) => this[index].Float;

    /// <summary>Written as True or as 1.</summary>
    public bool Flag(int index) => this[index].Flag;

    /// <summary>Three numbers from here on.</summary>
    public Vector3 Point(int index) => new(Float(index), Float(index + 1), Float(index + 2));

    /// <summary>Whoever reads a command begins with this: then nothing has happened yet when a part of it is missing.</summary>
    public void Expect(int count)
    {
        if (Length != count) throw new FormatException($"it has {Length} parameters in place of {count}");
    }

    public int Int(int index, int least, int most) => Int(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    public float Float(int index, float least, float most) => Float(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    /// <summary>Somewhere on a battlefield.</summary>
    public Vector3 Place(int index) =>
        new(Float(index, -FieldSize, FieldSize), Float(index + 1, -FieldSize, FieldSize), Float(index + 2, -FieldSize, FieldSize));

    /// <summary>A direction, of length 1 or none.</summary>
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
