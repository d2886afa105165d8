/*
 * Checks that a completed stage pays its rewards once and that other requests for rewards are
 * refused. For each stage in event_stage.stages the test reads the stored account before and after
 * the request, so a reward counts only if it reached the account and not just the reply.
 */
namespace Fablemarch.Server.Tests;

public sealed class StageRewardTests : ServerBed
{
    [Test]
    public void Completed_stage_pays_three_rewards_once()
    {
        Assert.That((string?)Ask(1)["E"], Is.EqualTo("31"), "the stage isn't completed");
        Assert.That((string?)Ask(2)["E"], Is.EqualTo("1"), "this stage has no such reward");
        // Raises all stages at once, so that none in the loop is refused with 31.
        Change(account => account.Stages.ForEach(stage => stage.stage_now = 20));
        foreach (int stage in Content.Economy.world.event_stage.stages)
        {
            var before = ReadAccount();
            var reply = Ask(stage);
            string[] kinds = [.. reply["kind"]!.AsArray().Select(node => (string)node!)];
            int[] values = [.. reply["value"]!.AsArray().Select(node => (int)node!)];
            Assert.That((kinds.Distinct().Count(), kinds.Contains("r_hero_id"), (int)reply["w_w_m_1"]!["i"]! > 0),
                Is.EqualTo((3, Content.Economy.world.event_stage.heroes.Contains(stage), true)));
            // For stage 5, gold must lie from 5000 to 10000 in steps of 100, and chips from 50 to
            // 100. Other kinds pass here and are checked below.
            Assert.That(kinds.Zip(values).All(one => one.First switch
            {
                "r_gold" =>
                    one.Second >= 1000 * stage / 100 * 100 && one.Second <= 2000 * stage && one.Second % 100 == 0,
                "r_chip" => one.Second >= 10 * stage && one.Second <= 20 * stage,
                _ => true,
            }), "gold and chips grow with the stage");
            var after = ReadAccount();
            // Each case yields the number that must equal values[i]: the gain for gold and chips,
            // the id for the rest. A hero must be the last in the list. A mod or item of another
            // rank, or one missing from the account, yields 0 instead of its id.
            for (int i = 0; i < kinds.Length; i++)
                Assert.That(kinds[i] switch
                {
                    "r_gold" => after.Gold - before.Gold,
                    "r_chip" => after.Chip - before.Chip,
                    "r_hero_id" => after.Heroes[^1].id,
                    "r_mod_id" => Content.ModRanks[values[i]] == 2 && after.Mods.ContainsKey(values[i]) ? values[i] : 0,
                    "r_item_id" =>
                        Content.Items[values[i]] is { Rank: 2, Grade: 1 } && after.Items.ContainsKey(values[i])
                            ? values[i]
                            : 0,
                    _ => after.Sprays.ContainsKey(values[i]) ? values[i] : 0,
                }, Is.EqualTo(values[i]), kinds[i]);
            Assert.That((string?)Ask(stage)["E"], Is.EqualTo("13"));
        }
    }

    System.Text.Json.Nodes.JsonNode Ask(int stage_id) => Player.Ask("Game/StageReward", ("stage_id", stage_id));
}
