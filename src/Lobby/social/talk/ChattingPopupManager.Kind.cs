/*
 * Tells apart the lines of the chat, with each number written out so that a new name cannot shift
 * the others.
 */
namespace Fablemarch.Lobby;

public sealed partial class ChattingPopupManager
{
    /// <summary>What a line tells. The numbers travel.</summary>
    public enum Kind
    {
        /// <summary>
        /// Also the default of a ChatData whose kind is not set.
        /// </summary>
        Normal = 0,
        Macro = 1,
        Event = 2,
        Review = 3,
        WeekReward = 4,
        RankUp = 5,
        TechUp = 6,
        Looting = 7,
        Info = 8,
        TreasureShipDraw = 9,
        TreasureShipTrade = 10,
        TreasureShipListRefresh = 11,
        ClanEventChat = 12,
        TreasureShipSpecialList = 13,
    }
}
