namespace Fablemarch.Lobby;

public sealed partial class PopupReward
{
    public enum ResourceType { gold, chip, ball, ball_Super, mod, item, skin, hero, spray, hero_upgrade }

    /// <summary>What is being opened.</summary>
    public enum OpenKind
    {
        ball,
        ball_super,
        leagueBox,
        clan_attendance,
        clan_mission,
        exploration,
        fellowship,
        world_event_ball,
        AprilFool,
        JoeTreasureShip,
        package_box,
        package_superpass_box,
        DazoPresent,
    }

    public enum OpenType
    {
        None,

        /// <summary>The player opens the next or leaves.</summary>
        NormalOpen,

        /// <summary>One after the other by itself, until a touch.</summary>
        AutoOpen,

        /// <summary>So many at once that only a gauge tells of them.</summary>
        SpeedOpen,

        /// <summary>One after the other by itself, and nobody leaves before the last.</summary>
        CantClose,
    }
}
