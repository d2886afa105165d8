namespace Fablemarch.Server;

/// <summary>Daily and weekly goals of content/world/goals.json, by the names in the file.</summary>
sealed record Goals(Goals.Mission[] missions, Goals.WorldMission[] world_missions, Goals.ClickSchoolGoal[] click_school,
    Goals.ClanMissionGoal[] clan_missions)
{
    /// <summary>Table row: a daily mission.</summary>
    /// <param name="from_stage">The stage that a player must have cleared to get the mission.</param>
    public sealed record Mission(int id, int slot, int kind, int goal, int gold, int from_stage = 0);

    /// <summary>Additional reward of a lesson.</summary>
    /// <param name="super_pass_days">Days of the pass that a lesson brings. The game's table doesn't have them.</param>
    public sealed record ClickSchoolGoal(int id, int super_pass_days = 0);

    /// <summary>How many battles of each mode the members of a clan have to fight together.</summary>
    public sealed record ClanMissionGoal(int id, int total_world, int total_league, int total_defence,
        int total_summon);

    /// <summary>Table row: a weekly mission.</summary>
    /// <param name="type">The action that the goal counts. <paramref name="type_value"/> limits it to one kind.</param>
    public sealed record WorldMission(int id, int npc, int count, int type, string type_value);
}
