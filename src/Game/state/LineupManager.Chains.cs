using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

// Who strikes together: what a lineup can do, and what it does until the player chooses.
public sealed partial class LineupManager
{
    const string NoChain = "0,0,0";

    /// <summary>All chains that these heroes can make, with nobody in a place that stays empty.</summary>
    public static List<HeroData?[]> ChainAttackSets(HeroData?[]? heroes) =>
        [.. Chains.Of(Strikers(heroes)).Select(chain => Array.ConvertAll(chain, id => Array.Find(heroes!, hero => hero?.ID == id)))];

    /// <summary>What a lineup should do after its heroes grew: a place that was empty is taken, nobody loses his.</summary>
    public string NewChainAttackSet(KIND kind)
    {
        int[] chain = GetChainAttack(kind), first = FirstChain(GetLineup(kind, completed: true));
        return Text(chain.Zip(first).Any(place => place is { First: 0, Second: not 0 }) ? first : chain);
    }

    /// <summary>Heroes may chain who could not before.</summary>
    public void SetAllChainAttackers()
    {
        KIND[] kinds = [KIND.WORLD, KIND.LEAGUE, KIND.DEFENCE, KIND.SUMMON, KIND.FRIENDLY];
        string[] chains = Array.ConvertAll(kinds, NewChainAttackSet);
        if (kinds.Zip(chains).All(one => Text(GetChainAttack(one.First)) == one.Second)) return;
        HeroSetAllChainAttack.Request(new()
        {
            WORLD_ = chains[0], LEAGUE_ = chains[1], DEFENCE_ = chains[2], SUMMON_ = chains[3], FRIENDLY_ = chains[4],
            CONQUEST_ = NoChain, COMPETITION_ = NoChain, PLUG_ = NoChain,
        }, callback: null);
    }

    public static int[] FirstChain(HeroData?[]? heroes) => Chains.First(Strikers(heroes));

    static IEnumerable<(int Id, int Rank, int Place)> Strikers(HeroData?[]? heroes) =>
        (heroes ?? []).OfType<HeroData>().Select(hero => (hero.ID, hero.Rank, (int)hero.UNIT_SCRIPT.chain_kind));

    static string Text(int[] numbers) => UIDefine.CONVERT_INT_ARR_TO_STRING(numbers);
}
