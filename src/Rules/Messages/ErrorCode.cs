using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>
/// Reason for the failure of a request, sent as the text of its number. Each code from 1 has a text for players with
/// the key "ERROR_" + number.
/// </summary>
[JsonConverter(typeof(ErrorCodeConverter))]
public enum ErrorCode
{
    /// <summary>The player closed the sign-in window of a platform. The server never sends this code.</summary>
    Cancelled = -3,

    /// <summary>
    /// The game didn't send the request, because it sent another one of the same kind too recently. The server never
    /// sends this code.
    /// </summary>
    TooSoon = -1,

    /// <summary>The request succeeded.</summary>
    None = 0,

    /// <summary>The request is invalid.</summary>
    Unclear = 1,

    /// <summary>The nickname has an invalid length or character.</summary>
    BadName = 2,

    NameTaken = 3,

    /// <summary>The requested object doesn't exist.</summary>
    NotThere = 4,

    NobodyFound = 5,
    SessionLost = 6,

    /// <summary>The account doesn't exist. In replies about notices: the notice was removed.</summary>
    NoAccount = 7,

    TooFewChips = 11,
    TooLittleGold = 12,

    /// <summary>The reward was already collected.</summary>
    Taken = 13,

    /// <summary>A condition for the request isn't met.</summary>
    Missing = 14,

    /// <summary>The player has used up today's battles of this kind.</summary>
    NoTriesLeft = 16,

    /// <summary>An earlier stage must be completed first.</summary>
    StageLocked = 17,

    /// <summary>The league is closed for an hour each day. This server never sends it.</summary>
    LeagueClosed = 19,

    NoRoom = 22,
    HeroNotHere = 24,

    /// <summary>The hero is on an exploration.</summary>
    HeroAway = 25,

    HeroFullyGrown = 26,
    TooFewBalls = 27,
    TooFewMods = 28,
    TooFewItems = 29,
    TooFewSprays = 30,

    /// <summary>The player hasn't unlocked the requested feature yet.</summary>
    Locked = 31,

    CostumeOfAnother = 32,
    BannerNotYours = 33,
    OfferChanged = 34,

    /// <summary>The player has already used the current trade offer of the treasure ship.</summary>
    DealDone = 35,

    TooFewBallSuper = 36,
    ClanNameTaken = 37,
    BadClanName = 38,
    ClanFull = 39,
    NoClan = 40,
    HasClan = 41,

    /// <summary>Only the master and the managers of a clan can send this request.</summary>
    NotYourOffice = 42,

    /// <summary>The master of a clan must make another member the master before leaving.</summary>
    CaptainStays = 43,

    /// <summary>The player left a clan less than a day ago.</summary>
    JustLeft = 44,

    ConquestHasStarted = 45,
    ConquestIsFull = 46,

    /// <summary>The event is over.</summary>
    Over = 48,

    TooFewPoints = 49,

    /// <summary>The player repeats an action too quickly, such as sending chat messages.</summary>
    TooFast = 51,

    LetterGone = 53,

    /// <summary>The battle has already ended, so the server rejects its result.</summary>
    BattleOver = 54,

    /// <summary>The player is already in another conquest party.</summary>
    AtAnotherFire = 55,

    /// <summary>The invited player isn't connected to the conquest server.</summary>
    OutOfEarshot = 56,

    /// <summary>
    /// The player has fought other enemies than those of the server. His game has another version than the server.
    /// </summary>
    OtherVersion = 57,

    HeroOwned = 121,
    WrittenToday = 162,

    /// <summary>The player hasn't signed in on this connection.</summary>
    NotConnected = 168,

    /// <summary>The account has signed in on another device.</summary>
    OtherDevice = 999,

    /// <summary>The platform's account already belongs to another account of the game.</summary>
    ProofOfAnother = 1003,

    /// <summary>The sign-in at the platform failed.</summary>
    NoService = 1008,

    /// <summary>The server can't read its accounts.</summary>
    AccountsUnavailable = 1009,

    /// <summary>
    /// The server accepts no new account, either never or because too many were created in the last minute.
    /// </summary>
    NoNewAccounts = 1010,
}

/// <summary>
/// JSON converter that writes an <see cref="ErrorCode"/> as the text of its number. When reading, any other text
/// becomes <see cref="ErrorCode.Unclear"/>.
/// </summary>
public sealed class ErrorCodeConverter : JsonConverter<ErrorCode>
{
    public override bool HandleNull => true;

    public override ErrorCode Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType == JsonTokenType.Null) return ErrorCode.None;
        bool isNumber = int.TryParse(reader.GetString(), CultureInfo.InvariantCulture, out int code);
        return isNumber ? (ErrorCode)code : ErrorCode.Unclear;
    }

    public override void Write(Utf8JsonWriter writer, ErrorCode value, JsonSerializerOptions options) =>
        writer.WriteStringValue($"{value:D}");
}
