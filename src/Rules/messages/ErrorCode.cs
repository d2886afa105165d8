using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>Why a request failed. It is sent as the text of its number. Each code from 1 has a text for players with the key "ERROR_" + number.</summary>
[JsonConverter(typeof(ErrorCodeConverter))]
public enum ErrorCode
{
    /// <summary>The player closed the sign-in of a platform. Never sent.</summary>
    Cancelled = -3,

    /// <summary>No reply came. Never sent.</summary>
    Lost = -2,

    /// <summary>The game didn't send the request because the last one of its kind was a moment ago. Never sent.</summary>
    TooSoon = -1,

    /// <summary>Success.</summary>
    None = 0,
    Unclear = 1,
    BadName = 2,
    NameTaken = 3,
    NotThere = 4,
    NobodyFound = 5,
    SessionLost = 6,
    NoAccount = 7,
    TooFewChips = 11,
    TooLittleGold = 12,
    Taken = 13,
    Missing = 14,
    StageLocked = 17,
    LeagueClosed = 19,
    NoRoom = 22,
    HeroNotHere = 24,
    HeroAway = 25,
    HeroFullyGrown = 26,
    TooFewBalls = 27,
    TooFewMods = 28,
    TooFewItems = 29,
    TooFewSprays = 30,
    Locked = 31,
    CostumeOfAnother = 32,
    BannerNotYours = 33,
    OfferChanged = 34,
    DealDone = 35,
    TooFewBallSuper = 36,
    ClanNameTaken = 37,
    BadClanName = 38,
    ClanFull = 39,
    NoClan = 40,
    HasClan = 41,
    NotYourOffice = 42,
    CaptainStays = 43,
    JustLeft = 44,
    ConquestHasStarted = 45,
    ConquestIsFull = 46,
    Over = 48,
    TooFewPoints = 49,
    TooFast = 51,
    LetterGone = 53,
    BattleOver = 54,
    AtAnotherFire = 55,
    OutOfEarshot = 56,
    HeroOwned = 121,
    WrittenToday = 162,
    NotConnected = 168,
    OtherDevice = 999,
    ProofOfAnother = 1003,
    NoService = 1008,
    AccountsUnavailable = 1009,
}

/// <summary>Reads and writes an <see cref="ErrorCode"/> as the text of its number. Any other text counts as <see cref="ErrorCode.Unclear"/>.</summary>
public sealed class ErrorCodeConverter : JsonConverter<ErrorCode>
{
    public override bool HandleNull => true;

    public override ErrorCode Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        reader.TokenType == JsonTokenType.Null ? ErrorCode.None
        : int.TryParse(reader.GetString(), CultureInfo.InvariantCulture, out int code) ? (ErrorCode)code
        : ErrorCode.Unclear;

    public override void Write(Utf8JsonWriter writer, ErrorCode value, JsonSerializerOptions options) => writer.WriteStringValue($"{value:D}");
}
