/*
 * Lets tests read and edit a player's letters and questions directly in the accounts file, without
 * a request to the server. The public methods all go through Change, which opens its own store and
 * does its work in one transaction. The readers pass an action that does nothing, so they write
 * nothing.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Reads and changes the letters and questions of players in the accounts file.</summary>
static class StoredEntries
{
    /// <summary>The letters of a player, oldest first.</summary>
    public static List<MessageData> ReadLetters(string path, string nickname) =>
        Change(path, nickname, static store => store.Letters, static _ => { });

    public static void ChangeLetters(string path, string nickname, Action<List<MessageData>> change) =>
        Change(path, nickname, static store => store.Letters, change);

    /// <summary>The questions of a player to customer service, oldest first.</summary>
    public static List<Question> ReadQuestions(string path, string nickname) =>
        Change(path, nickname, static store => store.Questions, static _ => { });

    public static void ChangeQuestions(string path, string nickname, Action<List<Question>> change) =>
        Change(path, nickname, static store => store.Questions, change);

    static List<T> Change<T>(string path, string nickname, Func<AccountStore, EntryTable<T>> choose,
        Action<List<T>> change) where T : class
    {
        using var store = new AccountStore(path);
        return store.RunTransaction(() =>
        {
            // The nickname must belong to a stored player, as the summary is used without a null
            // check.
            var (table, id) = (choose(store), store.FindSummary(nickname)!.Id);
            var entries = table.Newest(id, int.MaxValue);
            // Callers get the oldest entry first, and the entries are added again in that order.
            entries.Reverse();
            // Changes are detected by the text of the entries. If it is the same afterwards, the
            // table isn't touched; otherwise all entries of the player are replaced.
            string before = string.Join('\n', entries);
            change(entries);
            if (string.Join('\n', entries) == before) return entries;
            table.Clear(id);
            entries.ForEach(entry => table.Add(id, entry));
            return entries;
        });
    }
}
