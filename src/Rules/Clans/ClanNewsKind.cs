namespace Fablemarch.Rules;

/// <summary>
/// The kinds of entries in a clan's history. The history stores the number, and the members' games receive it. The text
/// of kind N has the key CLAN_HISTORY_N.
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
