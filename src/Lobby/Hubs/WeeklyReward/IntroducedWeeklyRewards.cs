namespace Fablemarch.Lobby;

/// <summary>
/// Stores on this device which weekly rewards have been explained to the player, separately for each account.
/// </summary>
sealed class IntroducedWeeklyRewards
{
    readonly string fileName = $"WeeklyReward{SettingManager.Instance.GetUserCode()}.json";
    SpeechData speechData = new();

    public IntroducedWeeklyRewards() =>
        BackedUpTextFile.Read(fileName, text => speechData = LocalJson.Read<SpeechData>(text));

    /// <summary>Adds a weekly reward. Returns false if it was explained before.</summary>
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
