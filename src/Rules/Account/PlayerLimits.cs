namespace Fablemarch.Rules;

/// <summary>Limits that the server checks and the game shows.</summary>
public static class PlayerLimits
{
    public const int LineupSize = 5; // Number of heroes in a complete lineup.
    public const int BoardCells = 35; // Number of cells of the board on which heroes can stand.
    public const int SuperMonsterCell = 17; // Cell of the board that belongs to the super monster in its battle.
    public const int BattleSeconds = 300; // Seconds after which a battle ends.
    public const int MostCopies = 99; // Highest number of pieces of one item, mod or spray that a player can own.
    public const int MostLeagueBoxes = 99; // Highest number of reward boxes of the league that a player can have.
    public const int HeroesForAdvisorMission = 5; // Number of heroes who must carry a mod of the mission's rank.
    public const int LongestChatLine = 128; // Longest chat message, in characters.
    public const int ChatLinesAtOnce = 5; // Number of chat lines that a player can send in ten seconds.
    public const int MailsPerPage = 20; // Number of mails that are sent at a time.
    public const int ClansPerPage = 10; // Number of clans that are sent at a time.
}
