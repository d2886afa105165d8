using System.Globalization;
using System.Text;

namespace Fablemarch.Game;

/// <summary>Where the stores of one account lie, today and in older versions.</summary>
sealed class RecordFiles(string userCode, string server, string nickname, int language)
{
    const int FirstVersion = 1, LastCommonVersion = 7;

    RecordData.FileData? common;

    public string NameOf(RecordData.Kind kind, int version) => string.Create(CultureInfo.InvariantCulture, $"RC{version}{userCode}{(int)kind}");

    /// <summary>Notices are read in one language.</summary>
    public string NameOfNotices(int version) => string.Create(CultureInfo.InvariantCulture, $"{NameOf(RecordData.Kind.Notice, version)}{language}");

    /// <summary>Gives a store what its file holds, or the newest of what older versions have left. Nothing is written yet.</summary>
    public T Open<T>(T store, bool hadOlderFiles) where T : RecordData
    {
        if (BackedUpTextFile.Read(store.path, store.dataLoading) || !hadOlderFiles) return store;
        string first = $"RC{FirstVersion}{server}{Convert.ToBase64String(Encoding.UTF8.GetBytes(nickname))}{(int)store.kind}";
        if (!BackedUpTextFile.Read(first, store.oldDataLoading)) store.Take(common ??= ReadCommon());
        return store;
    }

    RecordData.FileData ReadCommon()
    {
        RecordData.FileData? read = null;
        BackedUpTextFile.Read($"RC{LastCommonVersion}{userCode}", text => read = LocalJson.Read<RecordData.FileData>(text));
        return read ?? new();
    }
}
