namespace Fablemarch.Balance;

static class Stages
{
    const int All = 15, Pages = 3, Challenges = 9;

    /// <summary>"4" stands for all pages of a stage, "all" for every page and challenge.</summary>
    public static string[] Named(string wanted) => wanted == "all"
        ? [.. Enumerable.Range(1, All).SelectMany(stage => PagesOf(stage).Concat(Enumerable.Range(1, Challenges).Select(step => $"{stage}-c{step}")))]
        : [.. wanted.Split(',').SelectMany(one => one.Contains('-') ? [one] : PagesOf(int.Parse(one, System.Globalization.CultureInfo.InvariantCulture)))];

    static IEnumerable<string> PagesOf(int stage) => Enumerable.Range(1, Pages).Select(page => $"{stage}-{page}");
}
