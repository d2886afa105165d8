namespace Fablemarch.Lobby;

/// <summary>Which contests Marigold has introduced already. The device remembers it, for each account.</summary>
sealed class IntroducedWeeklyRewards
{
    readonly string fileName = $"WeeklyReward{SettingManager.Instance.GetUserCode()}.json";
    SpeechData speechData = new();

    public IntroducedWeeklyRewards() => BackedUpTextFile.Read(fileName, text => speechData = LocalJson.Read<SpeechData>(text));

    /// <summary>Whether this is the first time.</summary>
    public bool Add(int weeklyReward)
    {
        if (speechData.IDList.Contains(weeklyReward)) return false;
        speechData.IDList.Add(weeklyReward);
        BackedUpTextFile.Write(fileName, LocalJson.Write(speechData) + "\n");
        return true;
    }

    public sealed class SpeechData
    {
        public List<int> IDList { get; set; } = [];
    }
}
