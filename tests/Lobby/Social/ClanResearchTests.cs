/*
 * Checks each clan research by its effect on prices, battles in a row, gold and yarn. The test
 * first reads the plain values with InGame, then stores one research after another with OnServer,
 * lets the game load it through ClanInfo and reads the values again. The table of expectations,
 * the game and the effects computed by the server's rules must all agree. A new research needs a
 * row in the table, because the IDs are compared with the full list of scripts.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using Fablemarch.Server;
using SceneType = Fablemarch.Battle.GameMaster.SceneType;

namespace Fablemarch.Lobby.Tests;

/// <summary>The research of a clan has the same effect in the game and on the server.</summary>
public sealed partial class ClanResearchTests : AccountBed
{
    /// <summary>
    /// Sets of modes that several rows share. Despite its name, All doesn't contain World.
    /// </summary>
    const ClanBuffModes Drumrock = ClanBuffModes.Defence | ClanBuffModes.Summon,
        All = Drumrock | ClanBuffModes.League | ClanBuffModes.Tombstone,
        Walks = ClanBuffModes.World | ClanBuffModes.League;

    static readonly GameContent content = GameContent.Find();

    /// <summary>
    /// Where lists the modes in which the effect counts. "gold in yarn" has none, because it is
    /// checked once through GoldInBalls and not for each mode.
    /// </summary>
    static readonly (int Study, string What, ClanBuffModes Where)[] researches =
    [
        (101, "gold in yarn", ClanBuffModes.None), (102, "yarn", Drumrock),
        (103, "yarn", Walks | ClanBuffModes.Tombstone), (104, "yarn", Drumrock),
        (105, "yarn", Walks | ClanBuffModes.Tombstone),
        (111, "price", All), (112, "price", ClanBuffModes.League), (113, "price", Drumrock | ClanBuffModes.Tombstone),
        (114, "price", All), (115, "price", All),
        (201, "gold", Walks), (202, "in a row", ClanBuffModes.World), (203, "in a row", ClanBuffModes.League),
        (204, "in a row", Walks), (205, "in a row", Walks),
    ];

    [Test]
    public async Task Each_clan_research_has_its_effect_in_game_and_server()
    {
        await Begin();
        ChangeAndSignIn("'$.Gold', 9000");
        ClanCreate.Request("OddSocks", true, _ => ClanData.Instance.setClanData("OddSocks", "Ada", false));
        Until(() => ClanData.Instance.state == ClanData.State.Join, "the clan is joined");
        // Set before the plain values are read, so that prices with and without a research rest on
        // the same records.
        UserRecord.Instance.LeagueTry = UserRecord.Instance.SummonTry = UserRecord.Instance.TombstoneTry = 5;
        UserRecord.Instance.SummonRank = 1;
        var plain = InGame();
        Assert.That(researches.Select(one => one.Study),
            Is.EquivalentTo(ClanResearchScript.GET_LIST().Select(one => one.ID)));
        foreach (var (id, what, where) in researches)
        {
            var research = ClanResearchScript.GET(id)!;
            // The first number in the description, which must be the value that is really applied.
            int value = int.Parse(Number().Match(research.GetDesc()).Value, CultureInfo.InvariantCulture);
            var effects = OnServer(id, research.Research);
            Assert.That(value, Is.EqualTo(research.RewardValue), $"{id}: number in the description");
            Assert.That(effects.GoldInBalls, Is.EqualTo(what == "gold in yarn" ? value : 0), $"{id}: gold in balls");
            bool asked = false;
            // OnServer has changed only the stored clan. The game knows the research after this
            // reply, so its values can't be read earlier.
            ClanInfo.Request(_ => asked = true);
            Until(() => asked, $"clan research {id}");
            foreach (var (march, now) in InGame())
            {
                bool isHere = where.HasFlag(march);
                var (price, inARow) = plain[march];
                // The value is a percentage for prices and a plain number for battles in a row:
                // with 10, a price of 20 becomes 18, or a series gets 10 battles longer.
                Assert.That(now,
                    Is.EqualTo(
                        (what == "price" && isHere ? price * (100 - value) / 100 : price,
                            what == "in a row" && isHere ? inARow + value : inARow)),
                    $"{id} in the game: {march}");
                // The server's rules give a factor for the price and only the additional battles,
                // so the plain length is subtracted from the game's.
                Assert.That(((int)MathF.Ceiling(price * effects.PriceOf(march)), effects.ExtraSeriesLength(march)),
                    Is.EqualTo((now.Price, now.InARow - inARow)),
                    $"{id} in game and server: {march}");
                // Gold grows by a percentage and yarn by a number: with 10, 200 gold become 220,
                // and 3 balls become 13.
                Assert.That((effects.Gold(march, 200), effects.Balls(march, 3)),
                    Is.EqualTo(
                        (what == "gold" && isHere ? 200 + 2 * value : 200, what == "yarn" && isHere ? 3 + value : 3)),
                        $"{id}, reward: {march}");
            }
        }
    }

    /// <summary>Stores the research as completed or running, and returns its effects.</summary>
    static ClanResearchEffects OnServer(int id, ClanResearch research)
    {
        var now = Loop.Current.Clock.Utc;
        // A research of grade 0 is stored as done only. Any other is also entered as running, from
        // now until its duration has passed, and the effects are asked for at that same moment.
        var researches = new ClanResearchProgress { Done = [id],
            Working = research.Grade == 0 ? [] : [new(id, now, now + research.Lasts)] };
        Change($"'$.Studies', json('{JsonSerializer.Serialize(researches)}')", "company");
        return researches.Effects(content, now);
    }

    static Dictionary<ClanBuffModes, (int Price, int InARow)> InGame()
    {
        var master = GameMaster.Instance;
        var all = new Dictionary<ClanBuffModes, (int, int)>();
        // World and Tombstone share the scene and the lineup, so only the flag set in the loop
        // tells them apart.
        foreach (var (march, scene, lineup) in new[]
        {
            (ClanBuffModes.World, SceneType.STAGE, LineupManager.KIND.WORLD),
            (ClanBuffModes.Tombstone, SceneType.STAGE, LineupManager.KIND.WORLD),
            (ClanBuffModes.League, SceneType.LEAGUE, LineupManager.KIND.LEAGUE),
            (ClanBuffModes.Defence, SceneType.WARISLAND_DEFENCE, LineupManager.KIND.DEFENCE),
            (ClanBuffModes.Summon, SceneType.WARISLAND_SUMMON, LineupManager.KIND.SUMMON),
        })
        {
            master.IsTombstone = march == ClanBuffModes.Tombstone; // The map sets this before a tombstone battle.
            all[march] = (master.GetBattleCost(scene, 1), master.GetMaxRetryCount(lineup, master.IsTombstone));
        }
        // The game master outlives this call, and later prices would otherwise be those of a
        // tombstone battle.
        master.IsTombstone = false;
        return all;
    }

    /// <summary>
    /// Match takes the first run of digits. A description without any gives an empty text, on which
    /// int.Parse throws.
    /// </summary>
    [GeneratedRegex(@"\d+")]
    private static partial Regex Number();
}
