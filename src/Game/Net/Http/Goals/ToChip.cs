/*
 * Books the reply to a request that a subclass has sent for its kind of equipment. Succeed adds
 * the chips, then removes each entry of the list from the inventory while it sums the counts by
 * rank for the split statistics.
 */
using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests that take equipment apart, for which the player gets chips (a currency).</summary>
public abstract class ToChip(Kind kind) : HttpHandler
{
    public int r_chip { get; set; }

    public ToChipInfo[] list { get; set; } = [];

    protected override string[] Needed => ["list"];

    public override void Succeed()
    {
        var user = UserData.Instance;
        string what = kind switch
        {
            Kind.Spray => "Spray",
            Kind.Mod => "mod",
            _ => "item",
        };
        user.IncResouce(RewardPlace.ToChips, new AddResourceData().AddChip(r_chip), what, true);
        int[] gone = new int[3];
        // The rank is the index, so it must be 0 to 2. Two entries of rank 0 with counts 2 and 3
        // make gone[0] 5.
        foreach (var piece in list) gone[Take(piece)] += piece.c;
        int normal = gone[0], rare = gone[1], legendary = gone[2];
        if (kind == Kind.Item) UserRecord.Instance.UpdateSplitCount(normal, rare, 0, 0, 0, 0, 0);
        else if (kind == Kind.Mod) UserRecord.Instance.UpdateSplitCount(0, 0, normal, rare, legendary, 0, 0);
        else UserRecord.Instance.UpdateSplitCount(0, 0, 0, 0, 0, normal, rare);

        int Take(ToChipInfo piece)
        {
            if (kind == Kind.Item) user.DecItem(piece.i, piece.c);
            else if (kind == Kind.Mod) user.DecMod(piece.m, piece.c);
            else user.DecSpray(piece.s, piece.c);
            // The first script that knows its id gives the rank, whatever the kind.
            return (int)(ItemScript.GET(piece.i)?.Rank ?? ModScript.GET(piece.m)?.Rank
                ?? SprayScript.GET(piece.s)!.Rank);
        }
    }
}
