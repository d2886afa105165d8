using System.Globalization;
using System.Text;

namespace Fablemarch.Game;

/// <summary>
/// Names of the files that are stored for an account, in this version and in older versions of the game.
/// </summary>
sealed class RecordFiles(string userCode, string server, string nickname, int language)
{
    const int FirstVersion = 1; // Version of the oldest files, which can still be read.
    // Last version of the game that stored all data in a common file. It can still be read.
    const int LastCommonVersion = 7;

    RecordData.FileData? common;

    /// <summary>Returns the name of a file.</summary>
    public string NameOf(RecordData.Kind kind, int version) =>
        string.Create(CultureInfo.InvariantCulture, $"RC{version}{userCode}{(int)kind}");

    /// <summary>Name of the file with the operators' notices. There is one file for each language.</summary>
    public string NameOfNotices(int version) =>
        string.Create(CultureInfo.InvariantCulture, $"{NameOf(RecordData.Kind.Notice, version)}{language}");

    /// <summary>
    /// Loads data from its file, or else from the newest file of an older version. Nothing is written yet.
    /// </summary>
    public T Open<T>(T store, bool hadOlderFiles) where T : RecordData
    {
        if (BackedUpTextFile.Read(store.path, store.dataLoading) || !hadOlderFiles) return store;
        string first =
            $"RC{FirstVersion}{server}{Convert.ToBase64String(Encoding.UTF8.GetBytes(nickname))}{(int)store.kind}";
        if (!BackedUpTextFile.Read(first, store.oldDataLoading)) store.Take(common ??= ReadCommon());
        return store;
    }

    RecordData.FileData ReadCommon()
    {
        RecordData.FileData? read = null;
        BackedUpTextFile.Read($"RC{LastCommonVersion}{userCode}",
            text => read = LocalJson.Read<RecordData.FileData>(text));
        return read ?? new();
    }
}
