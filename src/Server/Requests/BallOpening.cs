/*
 * Heroes and skins go into the account as soon as they are drawn, while mods, items, sprays, gold
 * and chips pile up in fields until `Keep` credits them and builds the reply. One instance
 * therefore serves one request: call `OpenBall` or `OpenBallSuper` once per ball, then `Keep` once
 * at the end, since a second call would credit the same gains again. Later draws see the heroes,
 * skins and items of earlier ones.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>
/// Draws the contents of all balls (loot boxes) that a request opens, and adds them to the account together.
/// </summary>
sealed class BallOpening(RequestContext context, Random dice)
{
    const int HighestLevel = 50; // Highest rank and tech level that balls can give.

    readonly Account account = context.Account;
    readonly GameContent content = context.Content;
    readonly ClanResearchEffects researches = Clans.Effects(context);
    /// <summary>
    /// Number drawn of each kind and ID; nothing in it reaches the account's stocks before `Keep`.
    /// </summary>
    readonly Dictionary<(DropKind Kind, int Id), int> things = [];
    /// <summary>
    /// Gold and chips have one entry per drawn amount, and `Keep` earns their sums. Heroes and
    /// skins are listed only for the reply.
    /// </summary>
    readonly List<int> gold = [], chip = [], heroes = [], skins = [];
    readonly List<object> grown = [];

    public void OpenBall()
    {
        // Stays true for each ball until an item has been drawn in this opening, not just for the
        // first ball.
        bool isFirstWeapon = !things.Keys.Any(thing => thing.Kind == DropKind.Item);
        var chance = isFirstWeapon
            ? FirstWeapon.Pick(content, account, content.BallDrops.BallOdds, dice)
            : content.BallDrops.DrawFromBall(dice);
        // A default chance means that the ball holds no content, so it gives either gold or chips.
        // The clan's research raises only this gold.
        if (chance != default) AddContent(chance);
        else if (content.BallDrops.IsGold(dice)) gold.Add(Amount("gold") + researches.GoldInBalls);
        else chip.Add(Amount("chip"));

        int Amount(string kind) => Between(content.Economy.ball.odds.First(row => row.kind == kind).amount!);
    }

    /// <summary>Draws the content of one BallSuper.</summary>
    /// <param name="holdsNewcomer">Whether the ball contains a hero that the player doesn't have.</param>
    public void OpenBallSuper(bool holdsNewcomer)
    {
        if (holdsNewcomer) AddHero(isNew: true);
        else AddContent(content.BallDrops.DrawFromBallSuper(dice));
        gold.Add(Between(content.Economy.ball_super.second_card.amount!));
        chip.Add(Between(content.Economy.ball_super.third_card.amount!));
    }

    /// <summary>
    /// Adds the drawn contents to the account, or sends them by mail if there is no space, and creates the reply.
    /// </summary>
    public object Keep(RewardSource source, bool is_super, int count)
    {
        account.Earn(gold.Sum(), chip.Sum());
        return context.WithTotals(new
        {
            r_mod = Put(DropKind.Mod, "mod", account.Mods),
            r_item = Put(DropKind.Item, "item", account.Items),
            r_spray = Put(DropKind.Spray, "spray", account.Sprays),
            r_hero_upgrade = grown,
            r_hero = heroes,
            r_skin = skins,
            r_gold = gold,
            r_chip = chip,
            is_super,
            ball = account.Ball,
            ball_super = account.BallSuper,
            open_ball_super = account.GuaranteedHeroCount,
            count,
        });

        // Runs while the reply object is being built, so the stocks are filled before `WithTotals`
        // is called.
        object[] Put(DropKind kind, string name, ItemCounts stock) =>
            [.. things.Where(pair => pair.Key.Kind == kind).SelectMany(pair =>
            {
                int left = stock.Fill(pair.Key.Id, pair.Value);
                if (left > 0) context.Give(name, pair.Key.Id, source, left);
                // If 5 were drawn and 2 don't fit, this yields an entry of 3 without a message and
                // one of 2 with it; entries of zero are dropped.
                return new[] { new { id = pair.Key.Id, count = pair.Value - left, message = false },
                    new { id = pair.Key.Id, count = left, message = true } }.Where(entry => entry.count > 0);
            })];
    }

    void AddContent(DropChance chance)
    {
        switch (chance.Kind)
        {
            case DropKind.Hero: AddHero(isNew: false); break;
            case DropKind.Skin: AddSkin(Rare); break;
            case DropKind.LegendarySkin: AddSkin(Legendary); break;
            default: Add(chance.Kind, chance.Id); break;
        }
    }

    void AddHero(bool isNew)
    {
        int[] all = [.. content.Heroes.Where(pair => !pair.Value.IsSpecial).Select(pair => pair.Key)];
        // Read afresh for each draw, because a hero from an earlier ball is already in the
        // account.
        int[] missing = [.. all.Where(id => !account.Heroes.Exists(hero => hero.id == id))];
        // Heroes that no research unlocks come first: the research for a hero that the player already owns would give
        // nothing.
        int[] unresearched = [.. missing.Except(content.ResearchedHeroes)];
        int[] preferred = unresearched.Length > 0 ? unresearched : missing;
        // Without a missing hero, even a promised new one is drawn from all, and so raises levels
        // or becomes a mod.
        int id = Pick(isNew && missing.Length > 0 ? preferred : all);
        if (missing.Contains(id))
        {
            account.AddHero(id, content);
            heroes.Add(id);
            Clans.FindByMember(context, account.Id)?.AddNews(context, context.Now, ClanNewsKind.Hero,
                account.Nickname, $"{id}");
            return;
        }
        var known = account.GetHero(id);
        // Kept because the reply needs the levels from before the increase too.
        var (rank, tech) = (known.r, known.t);
        if (rank >= HighestLevel && tech >= HighestLevel)
        {
            Add(DropKind.Mod, content.BallDrops.DrawLegendaryMod(dice));
            return;
        }
        // Each level grows separately up to the limit: 48 plus 4 gives 50, and a level already
        // above 50 stays as it is.
        var gain = content.Economy.ball_super.hero_again;
        (known.r, known.t) = (Grown(rank, gain.rank), Grown(tech, gain.tech));
        grown.Add(new { id, new_rank = known.r, new_tech = known.t, rank, tech });
    }

    void AddSkin(int rank)
    {
        int[] missing = [.. content.Skins.Where(pair =>
            pair.Value.Rank == rank && !pair.Value.IsSpecial && !account.Skins.Contains(pair.Key))
            .Select(pair => pair.Key)];
        // `Pick` needs at least one ID, so a player who owns all skins of this rank gets a
        // legendary mod instead.
        if (missing.Length == 0)
        {
            Add(DropKind.Mod, content.BallDrops.DrawLegendaryMod(dice));
            return;
        }
        int id = Pick(missing);
        account.Skins.Add(id);
        skins.Add(id);
    }

    void Add(DropKind kind, int id) => things[(kind, id)] = things.GetValueOrDefault((kind, id)) + 1;

    /// <summary>Returns the level after a hero was drawn again.</summary>
    int Grown(int now, int[] by) => Math.Max(now, Math.Min(HighestLevel, now + Between(by)));

    /// <summary>
    /// Both bounds are included, as `Next` excludes its upper one: 10 and 20 give 10 to 20.
    /// </summary>
    int Between(int[] amount) => dice.Next(amount[0], amount[1] + 1);

    int Pick(int[] ids) => ids[dice.Next(ids.Length)];
}
