namespace Fablemarch.Server;

/// <summary>Why a request is refused. The game has a text for each number.</summary>
enum ErrorCode
{
    Unclear = 1,
    BadName = 2,
    NameTaken = 3,
    NotThere = 4,
    NobodyFound = 5,
    SessionLost = 6,
    NoAccount = 7,
    TooFewButtons = 11,
    TooLittleGold = 12,
    Taken = 13,
    Missing = 14,
    HeroNotHere = 24,
    HeroAway = 25,
    HeroFullyGrown = 26,
    TooFewBookmarks = 28,
    TooFewWeapons = 29,
    TooLittleDye = 30,
    Locked = 31,
    CostumeOfAnother = 32,
    BannerNotYours = 33,
    TooLittleGoldenYarn = 36,
    TooFast = 51,
    NotConnected = 168,
    OtherDevice = 999,
    ProofOfAnother = 1003,
    NoService = 1008,
}
