namespace Fablemarch.Server;

/// <summary>Where something comes from. Letter box and history tell it in the player's language, with two words in
/// their places: a tale and how far it is told, a hero and his hours.</summary>
sealed record RewardSource(RewardSource.Place From, string First = "", string Second = "")
{
    /// <summary>As the game numbers them. Whoever gives from another place adds it.</summary>
    public enum Place
    {
        World = 0,
        Summon = 2,
        Defence = 3,
        Ball = 4,
        BallSuper = 5,
        LeagueBox = 6,
        MessageAdmin = 7,
        Attendance = 8,
        Research = 10,
        ClanAttendance = 15,
        ClanMission = 16,
        Exploration = 18,
        Fellowship = 20,
        Combination = 21,
        StageRandomBall = 22,
        EventWordPoint = 27,
        EventWord = 28,
        EventAprilFoolDazo = 32,
        EventAprilFoolBox = 33,
        JoeTreasureShipDraw = 34,
        JoeTreasureShipTrade = 35,
        Tombstone = 36,
        TombstoneDecryption = 37,
        TimeBox = 39,
        EventJoeTrade = 40,
        EventTreasureHunt = 41,
        JpnEventWordPoint = 42,
        JpnEventWord = 43,
        JpnEventDazoPresent = 44,
        EventMonitoringRobot = 48,
        EventBingo = 49,
        EventBingoHorizontal = 50,
        EventBingoVertical = 51,
        ItemEquipOff = 52,
    }
}
