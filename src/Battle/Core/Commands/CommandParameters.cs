using System.Collections;
using System.Runtime.CompilerServices;

namespace Fablemarch.Battle;

/// <summary>
/// Parameters of a command, for example <c>[4, 120]</c>. PERF: a struct, so that sending a command allocates no memory.
/// </summary>
[CollectionBuilder(typeof(CommandParameters), nameof(Of))]
public readonly struct CommandParameters : IEnumerable<CommandParameter>
{
    /// <summary>
    /// Number of parameters stored without an array. Enough for all frequent commands, but not for lineups and chain
    /// attacks.
    /// </summary>
    const int InlineCapacity = 10;

    /// <summary>Largest valid coordinate on a battlefield. Parameters with larger ones are rejected.</summary>
    const float MaxCoordinate = 1000;

    readonly InlineParameters parameters;
    readonly CommandParameter[]? many;

    CommandParameters(ReadOnlySpan<CommandParameter> values)
    {
        Length = values.Length;
        if (Length <= InlineCapacity) values.CopyTo(parameters);
        else many = [.. values];
    }

    public int Length { get; }

    /// <summary>
    /// Parameter at an index. Throws a FormatException if there is none, which can happen with damaged logs.
    /// </summary>
    public CommandParameter this[int index]
    {
        get
        {
            if (index >= Length) throw new FormatException($"parameter {index} of {Length} is missing");
            return many == null ? parameters[index] : many[index];
        }
    }

    public static CommandParameters Of(ReadOnlySpan<CommandParameter> values) => new(values);

    /// <summary>Creates parameters from the texts of a log.</summary>
    public static CommandParameters Read(string[] texts) => [.. texts];

    public string Text(int index) => this[index].Text;

    public int Int(int index) => this[index].Int;

    public float Float(int index) => this[index].Float;

    /// <summary>Reads a parameter as a flag. Accepts True and 1 as true.</summary>
    public bool Flag(int index) => this[index].Flag;

    /// <summary>Reads a vector from three parameters, starting at the index.</summary>
    public Vector3 Point(int index) => new(Float(index), Float(index + 1), Float(index + 2));

    /// <summary>
    /// Throws if the number of parameters is wrong. Call this first, so that a damaged command has no effect.
    /// </summary>
    public void Expect(int count)
    {
        if (Length != count) throw new FormatException($"it has {Length} parameters in place of {count}");
    }

    public int Int(int index, int least, int most) =>
        Int(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    public float Float(int index, float least, float most) =>
        Float(index) is var number && number >= least && number <= most ? number : throw Wrong(index);

    /// <summary>Reads a position on the battlefield from three parameters.</summary>
    public Vector3 Place(int index) =>
        new(Float(index, -MaxCoordinate, MaxCoordinate), Float(index + 1, -MaxCoordinate, MaxCoordinate),
            Float(index + 2, -MaxCoordinate, MaxCoordinate));

    /// <summary>Reads a direction from three parameters. Its length is 1 or 0.</summary>
    public Vector3 Direction(int index) =>
        Point(index) is var way && way.LengthSquared() < 1.01f ? way : throw Wrong(index);

    public IEnumerator<CommandParameter> GetEnumerator()
    {
        for (int i = 0; i < Length; i++) yield return this[i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    FormatException Wrong(int index) => new($"parameter {index} is {Text(index)}, which no battle has");

    [InlineArray(InlineCapacity)]
    struct InlineParameters
    {
        CommandParameter first;
    }
}
