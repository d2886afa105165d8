namespace Fablemarch.Server.Tests;

/// <summary>Compares all numbers of an account before and after a request.</summary>
static class AccountNumbers
{
    /// <summary>Properties that are no amounts, or that tests compare separately.</summary>
    static readonly string[] ignored = ["Battle", "Conquest", "Gold", "Chip", "Ball", "BallSuper", "Mods", "Items",
        "Sprays", "Mail", "LastLetter", "Stays",
        "Rivals", "Matches", "FirstSeason", "id", "i", "c", "s", "skin", "spray", "m0", "Date"];

    /// <summary>Parts of an account whose members can be named without them.</summary>
    static readonly string[] unnamed = ["Records", "School", "Wins", "Today", "Tombstone", "Work", "Events"];

    /// <summary>
    /// All numbers by the name of their property. For a list these are the number of items and the sum of each
    /// property, for an array its sum.
    /// </summary>
    public static SortedDictionary<string, long> Read(Account account)
    {
        var all = new SortedDictionary<string, long>(StringComparer.Ordinal);
        AddAll(account, "");
        return all;

        void AddAll(object part, string prefix)
        {
            foreach (var property in part.GetType().GetProperties()
                .Where(one => one.CanWrite && !ignored.Contains(one.Name)))
            {
                string name = prefix + property.Name;
                switch (property.GetValue(part))
                {
                    case string: break;
                    case int or long or short or bool or double:
                        Add(name, Convert.ToInt64(property.GetValue(part), null));
                        break;
                    case int[] numbers: Add(name, numbers.Sum()); break;
                    case IEnumerable<int> numbers: Add(name, numbers.Count()); break;
                    case IEnumerable<object> items:
                        Add(name, items.Count());
                        foreach (object item in items.Where(item => item is not string)) AddAll(item, name + ".");
                        break;
                    case { } deeper when deeper.GetType() is { IsClass: true, IsGenericType: false }:
                        AddAll(deeper, unnamed.Contains(property.Name) ? "" : name + ".");
                        break;
                }
            }
        }

        void Add(string name, long number) => all[name] = all.GetValueOrDefault(name) + number;
    }

    /// <returns>Changed numbers and their differences in alphabetical order, such as "BallOpen 1 Exp 2".</returns>
    public static string DescribeChanges(SortedDictionary<string, long> before, SortedDictionary<string, long> after) =>
        string.Join(' ',
            after.Where(pair => pair.Value != before.GetValueOrDefault(pair.Key))
                .Select(pair => $"{pair.Key} {pair.Value - before.GetValueOrDefault(pair.Key)}"));
}
