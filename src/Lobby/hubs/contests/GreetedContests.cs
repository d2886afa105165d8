namespace Fablemarch.Lobby;

/// <summary>Which contests Marigold has introduced already. The device remembers it, for each account.</summary>
sealed class GreetedContests
{
    readonly string fileName = $"WeeklyReward{SettingManager.Instance.GetUserCode()}.json";
    SpeechData speechData = new();

    public GreetedContests() => KeptText.Read(fileName, text => speechData = KeptJson.Read<SpeechData>(text));

    /// <summary>Whether this is the first time.</summary>
    public bool Add(int contest)
    {
        if (speechData.IDList.Contains(contest)) return false;
        speechData.IDList.Add(contest);
        KeptText.Write(fileName, KeptJson.Write(speechData) + "\n");
        return true;
    }

    public sealed class SpeechData
    {
        public List<int> IDList { get; set; } = [];
    }
}
