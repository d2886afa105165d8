/*
 * Lists the kinds of battle, numbered from NONE as 0 to FORMATION as 5.
 */
namespace Fablemarch.Lobby;

public sealed partial class MapToolTileManager
{
    public enum BATTLE_TYPE { NONE, WORLD, LEAGUE, SUMMON, DEFENCE, FORMATION }
}
