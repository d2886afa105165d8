namespace Fablemarch.Engine;

/// <summary>Decodes the envelope of a spectrum: straight lines between a few points, in decibels.</summary>
sealed class Floor
{
    /// <summary>Largest number of points in an envelope that the file format allows.</summary>
    public const int MaxPoints = 65;

    /// <summary>
    /// Flag for a point whose height isn't stored, because it lies on the line between its neighbours.
    /// </summary>
    const int InterpolatedFlag = 1 << 30;

    readonly Group[] groups;
    readonly int[] places, leftToRight, before, behind;
    readonly float[] loudness = new float[256];
    readonly int step;

    /// <summary>
    /// Points whose heights are stored together. The chooser's code word says which codebook each point uses.
    /// </summary>
    sealed record Group(int Count, int ChoiceBits, Codebook? Chooser, Codebook?[] Books);

    public Floor(ref BitReader reader, Codebook[] books)
    {
        if (reader.Read(16) != 1) throw new FormatException("a floor is of a kind that our tools do not write");
        int[] kindOf = new int[reader.Read(5)];
        for (int i = 0; i < kindOf.Length; i++) kindOf[i] = reader.Read(4);
        var kinds = new Group[kindOf.Length == 0 ? 0 : kindOf.Max() + 1];
        for (int i = 0; i < kinds.Length; i++) kinds[i] = ReadGroup(ref reader, books);
        groups = Array.ConvertAll(kindOf, kind => kinds[kind]);

        step = reader.Read(2) + 1;
        int size = reader.Read(4);
        places = new int[2 + groups.Sum(group => group.Count)];
        places[1] = 1 << size;
        for (int i = 2; i < places.Length; i++) places[i] = reader.Read(size);
        if (places.Length > MaxPoints || places.Distinct().Count() < places.Length)
            throw new FormatException("a floor has too many points");

        leftToRight = new int[places.Length];
        before = new int[places.Length];
        behind = new int[places.Length];
        for (int i = 0; i < places.Length; i++)
        {
            (leftToRight[i], behind[i]) = (i, 1);
            for (int earlier = 2; earlier < i; earlier++)
            {
                if (places[earlier] < places[i] && places[earlier] > places[before[i]]) before[i] = earlier;
                if (places[earlier] > places[i] && places[earlier] < places[behind[i]]) behind[i] = earlier;
            }
        }
        Array.Sort((int[])places.Clone(), leftToRight);
        for (int i = 0; i < loudness.Length; i++) loudness[i] = (float)Math.Pow(1.0649863e-7, 1 - i / 255.0);
    }

    int Range => step == 3 ? 86 : 256 / step;

    /// <summary>Reads the heights of all points. Returns false for a channel that is silent in this block.</summary>
    public bool Read(ref BitReader reader, scoped Span<int> heights)
    {
        if (!reader.Flag()) return false;
        heights[0] = reader.Read(BitReader.For(Range - 1));
        heights[1] = reader.Read(BitReader.For(Range - 1));
        int point = 2;
        foreach (var group in groups)
        {
            int choice = group.Chooser?.Read(ref reader) ?? 0;
            for (int i = 0; i < group.Count; i++, choice >>= group.ChoiceBits)
                Settle(heights, point++, group.Books[choice & group.Books.Length - 1]?.Read(ref reader) ?? 0);
        }
        return !reader.Over;
    }

    /// <summary>Multiplies a spectrum by the envelope.</summary>
    public void Apply(ReadOnlySpan<int> heights, Span<float> spectrum)
    {
        (int x, int y) = (0, heights[0] * step);
        foreach (int point in leftToRight.AsSpan(1))
        {
            if (heights[point] >= InterpolatedFlag) continue;
            MultiplyByLine(spectrum, x, y, places[point], heights[point] * step);
            (x, y) = (places[point], heights[point] * step);
        }
        if (x < spectrum.Length) MultiplyByLine(spectrum, x, y, spectrum.Length, y);
    }

    static Group ReadGroup(ref BitReader reader, Codebook[] books)
    {
        (int count, int choiceBits) = (reader.Read(3) + 1, reader.Read(2));
        var chooser = choiceBits > 0 ? reader.OneOf(books) : null;
        Codebook?[] noneOrAny = [null, .. books], chosen = new Codebook?[1 << choiceBits];
        for (int i = 0; i < chosen.Length; i++) chosen[i] = reader.OneOf(noneOrAny);
        return new(count, choiceBits, chooser, chosen);
    }

    /// <summary>
    /// Computes the height of a point from the stored difference to the line between its neighbours.
    /// </summary>
    void Settle(Span<int> heights, int point, int said)
    {
        (int left, int right) = (before[point], behind[point]);
        (int from, int to) = (heights[left] & ~InterpolatedFlag, heights[right] & ~InterpolatedFlag);
        int guess = from + (to - from) * (places[point] - places[left]) / (places[right] - places[left]);
        if (said == 0)
        {
            heights[point] = guess | InterpolatedFlag;
            return;
        }
        heights[left] = from;
        heights[right] = to;
        heights[point] = Math.Clamp(HeightOf(guess, said), 0, Range - 1);
    }

    /// <summary>
    /// Height at a stored difference from the line. Odd and even differences stand for points below and above the line,
    /// as long as there is space on both sides.
    /// </summary>
    int HeightOf(int line, int difference)
    {
        int above = Range - line;
        if (difference >= 2 * Math.Min(line, above)) return above > line ? difference : Range - difference - 1;
        return difference % 2 == 1 ? line - (difference + 1) / 2 : line + difference / 2;
    }

    void MultiplyByLine(Span<float> spectrum, int left, int from, int right, int to)
    {
        for (int x = left; x < Math.Min(right, spectrum.Length); x++)
            spectrum[x] *= loudness[Math.Min(from + (to - from) * (x - left) / (right - left), 255)];
    }
}
