namespace Fablemarch.Lobby;

public sealed partial class PopupReward
{
    public enum ResourceType { gold, chip, ball, ball_Super, mod, item, skin, hero, spray, hero_upgrade }

    /// <summary>Source of the rewards.</summary>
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

        /// <summary>The player opens the next reward or leaves.</summary>
        NormalOpen,

        /// <summary>
        /// The next reward opens by itself until the player presses the stop button or the back key. After a new hero,
        /// the series waits for a touch.
        /// </summary>
        AutoOpen,

        /// <summary>Many balls (reward containers) are opened at once, and only a progress bar is shown.</summary>
        SpeedOpen,

        /// <summary>The next reward opens by itself, and the player can't leave before the last.</summary>
        CantClose,
    }
}
