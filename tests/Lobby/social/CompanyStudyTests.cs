/*
 * Gives a clan one study at a time and compares its effect in the game with its effect on the
 * server. The test founds the clan and reads the game's prices and battles in a row as a baseline.
 * For each row of the table, OnServer then stores the study and computes its effects, a clan
 * request brings it to the game, and InGame reads the same values again. The order matters,
 * because the baseline holds only before the first study is stored.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using Fablemarch.Server;
using SceneType = Fablemarch.Game.GameMaster.SceneType;

namespace Fablemarch.Lobby.Tests;

/// <summary>What a company has studied holds for the game and for its server.</summary>
public sealed partial class CompanyStudyTests : KeptBed
{
    /// <summary>
    /// Despite its name, All leaves out Tales, so the price studies that use it must not change the
    /// price there.
    /// </summary>
    const MarchKind Drumrock = MarchKind.Bridge | MarchKind.Colossals, All = Drumrock | MarchKind.Green | MarchKind.Stones,
        Walks = MarchKind.Tales | MarchKind.Green;

    static readonly World world = World.Find();

    /// <summary>
    /// What selects the value that must change, Where the marches on which it does. On all others
    /// the baseline must stay. Study 101 has None, as its effect is checked once and not for a
    /// march.
    /// </summary>
    static readonly (int Study, string What, MarchKind Where)[] studies =
    [
        (101, "gold in yarn", MarchKind.None), (102, "yarn", Drumrock), (103, "yarn", Walks | MarchKind.Stones), (104, "yarn", Drumrock),
        (105, "yarn", Walks | MarchKind.Stones),
        (111, "price", All), (112, "price", MarchKind.Green), (113, "price", Drumrock | MarchKind.Stones), (114, "price", All), (115, "price", All),
        (201, "gold", Walks), (202, "in a row", MarchKind.Tales), (203, "in a row", MarchKind.Green), (204, "in a row", Walks), (205, "in a row", Walks),
    ];

    [Test]
    public async Task Each_of_fifteen_studies_changes_on_both_sides_what_it_says()
    {
        await Begin();
        Give("'$.Gold', 9000");
        ClanCreate.Request("OddSocks", true, _ => ClanData.Instance.setClanData("OddSocks", "Ada", false));
        Until(() => ClanData.Instance.state == ClanData.State.Join, "the flag");
        UserRecord.Instance.LeagueTry = UserRecord.Instance.SummonTry = UserRecord.Instance.TombstoneTry = 5;
        UserRecord.Instance.SummonRank = 1;
        var plain = InGame();
        // The order is free, but a study that is missing here or in the script fails the test.
        Assert.That(studies.Select(one => one.Study), Is.EquivalentTo(ClanResearchScript.GET_LIST().Select(one => one.ID)));
        foreach (var (id, what, where) in studies)
        {
            var study = ClanResearchScript.GET(id)!;
            // Takes the first run of digits in the description, so the text shown to the player is
            // tested too.
            int value = int.Parse(Number().Match(study.GetDesc()).Value, CultureInfo.InvariantCulture);
            var effects = OnServer(id, study.Study);
            Assert.That(value, Is.EqualTo(study.RewardValue), $"{id} says so");
            Assert.That(effects.GoldInYarn, Is.EqualTo(what == "gold in yarn" ? value : 0), $"{id}: gold in yarn");
            bool asked = false;
            ClanInfo.Request(_ => asked = true);
            // The game is read only after the reply, or it could still show the study before.
            Until(() => asked, $"study {id}");
            foreach (var (march, now) in InGame())
            {
                bool isHere = where.HasFlag(march);
                var (price, inARow) = plain[march];
                // Integer division rounds down: a price of 20 with a value of 10 gives 20 * 90 /
                // 100 = 18.
                Assert.That(now,
                    Is.EqualTo((what == "price" && isHere ? price * (100 - value) / 100 : price, what == "in a row" && isHere ? inARow + value : inARow)),
                    $"{id} in the game: {march}");
                // The server's price is rounded up, and its battles in a row are only the extra
                // ones, hence the subtraction.
                Assert.That(((int)MathF.Ceiling(price * effects.PriceOf(march)), effects.InARow(march)), Is.EqualTo((now.Price, now.InARow - inARow)),
                    $"{id} on both sides: {march}");
                // Gold grows by percent, yarn by pieces: with a value of 10, 200 gold become 220
                // and 3 yarn become 13.
                Assert.That((effects.Gold(march, 200), effects.Yarn(march, 3)),
                    Is.EqualTo((what == "gold" && isHere ? 200 + 2 * value : 200, what == "yarn" && isHere ? 3 + value : 3)), $"{id} pays: {march}");
            }
        }
    }

    /// <summary>As the server keeps it, once it was begun.</summary>
    static StudyEffects OnServer(int id, CompanyStudy study)
    {
        var now = Loop.Current.Clock.Utc;
        // Done holds this study alone, so those of earlier rounds don't add up. Unless its grade
        // is 0, it also runs from now on, and the effects are computed for that same moment.
        var studies = new CompanyStudies { Done = [id], Working = study.Grade == 0 ? [] : [new(id, now, now + study.Lasts)] };
        Change($"'$.Studies', json('{JsonSerializer.Serialize(studies)}')", "company");
        return studies.Effects(world, now);
    }

    static Dictionary<MarchKind, (int Price, int InARow)> InGame()
    {
        var master = GameMaster.Instance;
        var all = new Dictionary<MarchKind, (int, int)>();
        foreach (var (march, scene, lineup) in new[]
        {
            (MarchKind.Tales, SceneType.STAGE, LineupManager.KIND.WORLD), (MarchKind.Stones, SceneType.STAGE, LineupManager.KIND.WORLD),
            (MarchKind.Green, SceneType.LEAGUE, LineupManager.KIND.LEAGUE), (MarchKind.Bridge, SceneType.WARISLAND_DEFENCE, LineupManager.KIND.DEFENCE),
            (MarchKind.Colossals, SceneType.WARISLAND_SUMMON, LineupManager.KIND.SUMMON),
        })
        {
            // Tales and Stones share scene and lineup, so only this flag tells them apart. It must
            // be set before both reads.
            master.IsTombstone = march == MarchKind.Stones; // As the map does.
            all[march] = (master.GetBattleCost(scene, 1), master.GetMaxRetryCount(lineup, master.IsTombstone));
        }
        master.IsTombstone = false;
        return all;
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Number();
}
