namespace Fablemarch.Rules;

/// <summary>
/// What has happened in a clan. The members' games receive the number, and the clan's history stores it. Its text has
/// the key CLAN_HISTORY_ with this number.
/// </summary>
public enum ClanNewsKind
{
    Captain = 1,
    Joined = 2,
    SentOff = 3,
    Left = 4,
    Sync = 5,
    Points = 6,
    League = 7,
    Defence = 8,
    Hero = 9,
    Summon = 10,
    Leads = 11,
    ResearchStarted = 12,
    ResearchReady = 13,
    ResearchOver = 14,
    NewMission = 15,
    MissionDone = 16,
    RollCall = 17,

    // These are only sent to the connected members. They have no text.
    ManagerDismissed = 18,
    ClanChanged = 19,
    ManagerAppointed = 20,
}
