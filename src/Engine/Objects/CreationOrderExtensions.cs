/*
 * Keeps component lists sorted by ascending Id; adding and removing share one binary search, which
 * needs a list that is already sorted.
 */
namespace Fablemarch.Engine;

/// <summary>Adds components to lists that are sorted by creation, and removes them from there.</summary>
static class CreationOrderExtensions
{
    public static void InsertByAge<T>(this List<T> list, T newcomer) where T : Component
    {
        int place = list.Count;
        if (place > 0 && list[^1].Id >= newcomer.Id) place = PlaceOf(list, newcomer.Id);
        // A component whose Id is already listed isn't added again.
        if (place == list.Count || list[place].Id != newcomer.Id) list.Insert(place, newcomer);
    }

    public static void RemoveByAge<T>(this List<T> list, T member) where T : Component
    {
        int place = PlaceOf(list, member.Id);
        if (place < list.Count && list[place].Id == member.Id) list.RemoveAt(place);
    }

    /// <summary>
    /// Index of the first Id not below the given one: among 2, 5, 9, 6 gives 2, and 10 gives 3, the
    /// count.
    /// </summary>
    static int PlaceOf<T>(List<T> list, int id) where T : Component
    {
        int from = 0, to = list.Count;
        while (from < to)
        {
            int middle = (from + to) / 2;
            if (list[middle].Id < id) from = middle + 1;
            else to = middle;
        }
        return from;
    }
}
