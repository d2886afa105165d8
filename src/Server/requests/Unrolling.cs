/*
 * Gathers what the balls of one request hold and books it. The caller makes one object, calls
 * Plain or Golden for each ball and then Keep once, since a second Keep would add everything
 * again. Heroes and costumes join the account as soon as they are drawn, so later balls of the
 * same request know of them. Gold, chips, bookmarks, weapons and dyes wait in the lists and in
 * things until Keep.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>Balls that one request unrolls. Each builds on those before it, and all that they hold goes to the account at once.</summary>
sealed class Unrolling(Call call, Random dice)
{
    /// <summary>
    /// Drawing a known hero raises rank and tech no further than this.
    /// </summary>
    const int Best = 50;

    readonly Account account = call.Account;
    readonly World world = call.World;
    readonly StudyEffects studies = Companies.Effects(call);
    /// <summary>
    /// Equal finds are counted under one key, so Keep fills the stock once per kind and id, even
    /// after a thousand balls.
    /// </summary>
    readonly Dictionary<(FindKind Kind, int Id), int> things = [];
    readonly List<int> gold = [], chip = [], heroes = [], skins = [];
    readonly List<object> grown = [];

    public void Plain()
    {
        var find = world.Yarn.FromPlain(dice);
        // A default find means that the ball holds no thing, and only then is it decided between
        // gold and chips. The bonus from the studies goes to gold alone.
        if (find != default) Take(find);
        else if (world.Yarn.IsGold(dice)) gold.Add(Amount("gold") + studies.GoldInYarn);
        else chip.Add(Amount("chip"));

        int Amount(string kind) => Between(world.Economy.ball.odds.First(row => row.kind == kind).amount!);
    }

    /// <param name="holdsNewcomer">Somebody who is still missing, whatever the dice say.</param>
    public void Golden(bool holdsNewcomer)
    {
        // The promised newcomer takes the place of the drawn find. Gold and chips come with the
        // ball either way.
        if (holdsNewcomer) Meet(isNew: true);
        else Take(world.Yarn.FromGolden(dice));
        gold.Add(Between(world.Economy.ball_super.second_card.amount!));
        chip.Add(Between(world.Economy.ball_super.third_card.amount!));
    }

    /// <summary>What the game is told, when all is in the bag or in letters.</summary>
    public object Keep(Origin origin, bool is_super, int count)
    {
        account.Gold += gold.Sum();
        account.Chip += chip.Sum();
        // The object is built before WithTotals is called, so by then each Put has already moved
        // its finds into the stock or into letters. The gold and chip lists go out ball by ball,
        // while the account got their sums.
        return call.WithTotals(new
        {
            r_mod = Put(FindKind.Mod, "mod", account.Mods),
            r_item = Put(FindKind.Item, "item", account.Items),
            r_spray = Put(FindKind.Spray, "spray", account.Sprays),
            r_hero_upgrade = grown,
            r_hero = heroes,
            r_skin = skins,
            r_gold = gold,
            r_chip = chip,
            is_super,
            ball = account.Ball,
            ball_super = account.BallSuper,
            open_ball_super = account.Scraps,
            count,
        });

        object[] Put(FindKind kind, string name, Stock shelf) => [.. things.Where(one => one.Key.Kind == kind).SelectMany(one =>
        {
            // Fill returns what did not fit, and that part is sent by letter. Of 5 equal dyes with
            // room for 3, left is 2, and the answer has one entry of 3 without a message and one
            // of 2 with it. An entry that counts 0 is dropped.
            int left = shelf.Fill(one.Key.Id, one.Value);
            if (left > 0) call.Give(name, one.Key.Id, origin, left);
            return new[] { new { id = one.Key.Id, count = one.Value - left, message = false },
                new { id = one.Key.Id, count = left, message = true } }.Where(entry => entry.count > 0);
        })];
    }

    void Take(Find find)
    {
        switch (find.Kind)
        {
            // For heroes and costumes the find names only the sort. Which one it is gets drawn in
            // Meet or Dress, so find.Id is not used there.
            case FindKind.Hero: Meet(isNew: false); break;
            case FindKind.Skin: Dress(Rare); break;
            case FindKind.LegendarySkin: Dress(Legendary); break;
            default: Add(find.Kind, find.Id); break;
        }
    }

    void Meet(bool isNew)
    {
        int[] all = [.. world.Heroes.Where(one => !one.Value.IsSpecial).Select(one => one.Key)],
            missing = [.. all.Where(id => !account.Heroes.Exists(hero => hero.id == id))];
        // With isNew the draw is among those still missing. When nobody is missing it falls back
        // to all, and the hero drawn grows instead. Special heroes are in neither list.
        int id = Any(isNew && missing.Length > 0 ? missing : all);
        if (missing.Contains(id))
        {
            account.Join(id, world);
            heroes.Add(id);
            Companies.Of(call, account.Id)?.Tell(call, call.Now, News.Of.Hero, account.Nickname, $"{id}");
            return;
        }
        var known = account.Hero(id);
        var (rank, tech) = (known.r, known.t);
        // Only a hero with both values at the top is exchanged for a bookmark. If just one is
        // there, the other still grows and Grown leaves the full one as it is.
        if (rank >= Best && tech >= Best)
        {
            Add(FindKind.Mod, world.Yarn.LegendaryMod(dice));
            return;
        }
        var again = world.Economy.ball_super.hero_again;
        (known.r, known.t) = (Grown(rank, again.rank), Grown(tech, again.tech));
        grown.Add(new { id, new_rank = known.r, new_tech = known.t, rank, tech });
    }

    void Dress(int rank)
    {
        // Drawing only from what the account lacks rules out a costume it already has. When none
        // of this rank is left, a legendary bookmark takes its place, which also keeps Any from
        // getting an empty list.
        int[] missing = [.. world.Skins.Where(one => one.Value.Rank == rank && !one.Value.IsSpecial && !account.Skins.Contains(one.Key))
            .Select(one => one.Key)];
        if (missing.Length == 0)
        {
            Add(FindKind.Mod, world.Yarn.LegendaryMod(dice));
            return;
        }
        int id = Any(missing);
        account.Skins.Add(id);
        skins.Add(id);
    }

    void Add(FindKind kind, int id) => things[(kind, id)] = things.GetValueOrDefault((kind, id)) + 1;

    /// <summary>
    /// From 48, a throw of 4 gives 52, cut to 50. The outer Max keeps a value that already stands
    /// above Best, so 53 stays 53 and does not fall to 50.
    /// </summary>
    int Grown(int now, int[] by) => Math.Max(now, Math.Min(Best, now + Between(by)));

    /// <summary>
    /// Next leaves out its upper bound, hence the plus one: [2, 5] can give 2, 3, 4 or 5.
    /// </summary>
    int Between(int[] amount) => dice.Next(amount[0], amount[1] + 1);

    /// <summary>
    /// The list must not be empty: Next(0) gives 0, and there would be no element at that index.
    /// </summary>
    int Any(int[] ids) => ids[dice.Next(ids.Length)];
}
