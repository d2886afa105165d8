/*
 * Sends requests about stage difficulty, world missions, lineups and explorations, and checks the
 * reply, the error code or the stored account. Most tests bring the account into the needed state
 * with Change, send their requests and read the account back with ReadAccount. Lineups are indexed
 * by kind, and each holds arrays with an entry per slot. The pos of a request counts slots from 1,
 * the arrays from 0.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Tests the requests of the world map and the lineup screen.</summary>
public sealed class StageTests : ServerBed
{
    [Test]
    public void Stage_difficulty_rises_only_after_completion_and_at_most_nine_times()
    {
        // Returns the new stage_now as text, or "refused" if the reply has an error code, so that
        // a row of moves can be compared as one tuple.
        string Move(string way) =>
            Player.Ask($"Game/Stage{way}", ("stage_id", 1)) is var reply && reply["E"] == null
                ? $"{reply["stage_now"]}"
                : "refused";
        Assert.That(Move("Upgrade"), Is.EqualTo("refused"));
        Change(account => account.Stages[0].stage_now = 4);
        // A tuple is evaluated from left to right, so the moves build on each other: 4 rises to 5
        // and 6, then falls to 5 and 4. The last downgrade stays at 4 without an error.
        Assert.That((Move("Upgrade"), Move("Upgrade"), Move("Downgrade"), Move("Downgrade"), Move("Downgrade")),
            Is.EqualTo(("5", "6", "5", "4", "4")));
        // Nine steps above the lowest value, 4, make 13. A further upgrade there isn't refused but
        // leaves the number as it is, in the reply and in the account.
        Change(account => account.Stages[0].stage_now = 13);
        Assert.That((Move("Upgrade"), ReadAccount().Stages[0].stage_now), Is.EqualTo(("13", 13)));
    }

    [Test]
    public void Reply_contains_only_the_world_mission_that_has_changed()
    {
        // All six missions are alike, so only the npc of the request can decide which key the
        // reply contains.
        Change(account =>
            account.Today.WorldMissions = [.. Enumerable.Range(0, 6).Select(_ => new WorldMission { i = 10, c = 10 })]);
        var reply = Player.Ask("Game/StageWeeklyMissionReward", ("npc", 2)).AsObject();
        Assert.That(reply.Select(part => part.Key).Where(name => name.StartsWith("w_w_m_", StringComparison.Ordinal)),
            Is.EqualTo(new[] { "w_w_m_2" }));
    }

    [Test]
    public void World_mission_pays_once_and_by_the_level_of_the_player()
    {
        Change(account =>
        {
            // The npc counts from 1, so npc 2 in the requests below means the second entry here.
            account.Today.WorldMissions = [new() { i = 1, c = 1 }, new() { i = 4, c = 999 }];
            foreach (var stage in account.Stages.Take(10)) (stage.s_f[0], stage.s_f[1]) = (1, 1);
        });
        int before = ReadAccount().Gold;
        var paid = Player.Ask("Game/StageWeeklyMissionReward", ("npc", 2));
        Assert.That(
            ((int)paid["r_gold"]!, (int)paid["r_chip"]!, (int)paid["t_gold"]! - before, (int)paid["mission_id"]!),
            Is.EqualTo((50_000, 500, 50_000, 4)));
        // Mission 2 has just been paid and now gives 14. Mission 1 gives 14 at its first request,
        // and npc 9 lies beyond the two missions and gives 1.
        Assert.That(
            (Player.Error("Game/StageWeeklyMissionReward", ("npc", 2)),
                Player.Error("Game/StageWeeklyMissionReward", ("npc", 1)),
                Player.Error("Game/StageWeeklyMissionReward", ("npc", 9))),
            Is.EqualTo(("14", "14", "1")));
    }

    [Test]
    public void Lineups_that_the_player_never_changed_follow_that_of_the_world_map()
    {
        string first = ReadAccount().Lineups[LineupKind.World].line_up[0],
            turned = string.Join(',', first.Split(',').Reverse());
        // Keeps the heroes and changes only the cells. That is enough to make this slot the
        // player's own, so the change of the world map below must pass it by.
        Set(LineupKind.League, first, "0,1,2,3,34");
        var reply = Set(LineupKind.World, turned, "1,2,3,4,5");
        var lineups = ReadAccount().Lineups;
        Assert.That(lineups.Select(lineup => lineup.line_up[0] == turned),
            Is.EqualTo([true, true, false, true, true, true, true, true]));
        // The defence takes over both heroes and cells. The summon lineup takes over the heroes
        // but keeps its own formation, because a place in it is reserved.
        Assert.That(
            (lineups[LineupKind.League].formation[0], lineups[LineupKind.Defence].formation[0],
                lineups[LineupKind.Summon].formation[0]),
                Is.EqualTo(("0,1,2,3,34", "1,2,3,4,5", LoginLineupInfo.SummonFormation)));
        Assert.That(lineups.Select(lineup => lineup.line_up[2]), Is.All.EqualTo(turned),
            "also those that aren't in use");
        // League slots 2 and 3 have followed, but slot 1 has not, hence two entries.
        Assert.That(reply["followers"]!.AsArray().Count(one => (int)one!["kind"]! == LineupKind.League), Is.EqualTo(2));
        Set(LineupKind.World, first, "1,2,3,4,5", pos: 2);
        Assert.That(ReadAccount().Lineups[LineupKind.Defence].line_up[0], Is.EqualTo(turned),
            "the second slot isn't in use yet");
        // Switching the slot in use passes its lineup on to the followers, as saving in that slot
        // does: the defence goes from turned back to first.
        Player.Ask("Game/HeroSetLineupPos", ("kind", LineupKind.World), ("pos", 2));
        Assert.That(ReadAccount().Lineups[LineupKind.Defence].line_up[0], Is.EqualTo(first));

        JsonNode Set(int kind, string lineup, string cells, int pos = 1) =>
            Player.Ask("Game/HeroSetLineup", ("kind", kind), ("lineup", lineup), ("chain_attack", "0,0,0"),
                ("formation", cells), ("pos", pos));
    }

    [Test]
    public void Hero_who_was_replaced_on_the_world_map_can_go_on_an_exploration()
    {
        Change(account =>
        {
            account.Gold = 100_000;
            // Adds a hero that the account lacks, so that the others still fill a lineup when
            // heroes[0] is left out.
            account.AddHero(Content.Heroes.Keys.First(id => account.Heroes.TrueForAll(hero => hero.id != id)), Content);
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (30, 30));
        });
        int[] heroes = [.. ReadAccount().Heroes.Select(hero => hero.id)];
        (string, object)[] leaving = [("hero_id", heroes[0]), ("distance", 1)];
        // The same request is sent before and after the world lineup changes, so only the lineup
        // can explain the different answers. Player.Error returns "0" for an accepted request.
        Assert.That(Player.Error("Game/HeroExplorationStart", leaving), Is.Not.EqualTo("0"),
            "the hero is needed in the lineup");
        Player.Ask("Game/HeroSetLineup", ("kind", LineupKind.World), ("lineup", string.Join(',', heroes.Skip(1))),
            ("chain_attack", "0,0,0"), ("formation", LoginLineupInfo.FirstFormation), ("pos", 1));
        Assert.That(Player.Error("Game/HeroExplorationStart", leaving), Is.EqualTo("0"));
    }

    [Test]
    public void Lineup_refuses_reserved_places_absent_heroes_and_impossible_chain_attacks()
    {
        int[] heroes = [.. ReadAccount().Heroes.Take(5).Select(hero => hero.id)];
        string lineup = string.Join(',', heroes);
        (string, object)[] Plan(int kind, string cells, string chain = "0,0,0") =>
            [("kind", kind), ("lineup", lineup), ("chain_attack", chain), ("formation", cells), ("pos", 1)];
        const int Summon = 4;
        Assert.That(ReadAccount().Lineups[Summon].formation, Is.All.EqualTo(LoginLineupInfo.SummonFormation));
        // The heroes and cells are the same in both requests. Since kind 1 accepts them, the
        // refusal is due to the kind alone.
        Assert.That(
            (Player.Error("Game/HeroSetLineup", Plan(Summon, "7,12,17,22,27")),
                Player.Error("Game/HeroSetLineup", Plan(1, "7,12,17,22,27"))), Is.EqualTo(("1", "0")),
                "the place in the middle is reserved");

        Change(account =>
        {
            foreach (var hero in account.Heroes) hero.r = 30;
        });
        // An impossible chain attack isn't refused but replaced: the reply must contain the choice
        // that ChainAttackRules.First makes for these heroes at 30.
        int[] first = ChainAttackRules.First(heroes.Select(id => (id, 30, Content.Heroes[id].Chain)));
        Assert.That(
            (string)Player.Ask("Game/HeroSetLineup", Plan(1, "7,12,17,22,27", $"0,{heroes[0]},0"))["chain_attack"]!,
            Is.EqualTo(string.Join(',', first)));

        // Sends a hero of the lineup away, so that a plan that was accepted above now fails with
        // 25.
        Change(account => account.Work.exploration_hero[0] = heroes[2]);
        Assert.That(Player.Error("Game/HeroSetLineup", Plan(1, "7,12,17,22,27")), Is.EqualTo("25"));
    }

    [Test]
    public void Lineup_is_stored_in_its_slot_and_chain_attacks_in_the_slot_in_use()
    {
        int[] heroes = [.. ReadAccount().Heroes.Take(5).Select(hero => hero.id)];
        string first = ReadAccount().Lineups[LineupKind.League].line_up[0], turned = string.Join(',', heroes.Reverse()),
            chain = string.Join(',', heroes.Take(3));
        Player.Ask("Game/HeroSetLineup", ("kind", LineupKind.League), ("lineup", turned), ("chain_attack", "0,0,0"),
            ("formation", "0,1,2,3,34"), ("pos", 2));
        // The order matters: the first request puts slot 2 in use. The second shows that 35 isn't
        // a cell, while 34 was accepted above.
        Assert.That(((int)Player.Ask("Game/HeroSetLineupPos", ("kind", LineupKind.League), ("pos", 2))["pos"]!,
            Player.Error("Game/HeroSetLineup", ("kind", 1), ("lineup", turned), ("chain_attack", "0,0,0"),
                ("formation", "0,1,2,3,35"), ("pos", 2))), Is.EqualTo((2, "1")));
        // This request names no slot, so the chain goes to the one in use, which is now slot 2.
        // Slot 1 must keep "0,0,0".
        Player.Ask("Game/HeroSetAllChainAttack", ("chain_attack", $$"""{"LEAGUE_":"{{chain}}","WORLD_":""}"""));
        var league = ReadAccount().Lineups[LineupKind.League];
        Assert.That((league.line_up[..2], league.formation[1], league.chain_attack[..2]),
            Is.EqualTo(((string[])[first, turned], "0,1,2,3,34", (string[])["0,0,0", chain])));
        // The second parameter of the filter is the index in the list, which is the kind of the
        // lineup.
        Assert.That(
            ReadAccount().Lineups.Where((_, kind) => kind != LineupKind.League)
                .SelectMany(lineup => lineup.chain_attack), Is.All.EqualTo("0,0,0"));
    }
}
