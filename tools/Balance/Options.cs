using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>What is to be played, by whom and how often.</summary>
sealed class Options
{
    public const string Help = """
        tools/simulate [STAGES] [--seeds 20] [--rank N] [--tech N] [--gear 0..6] [--lineup ID,ID,ID,ID,ID] [--below N] [--first SEED]
                       [--endings never,once,well,late] [--things never,first,kept,all] [--vanish SECONDS] [--jobs 3] [--heroes] [--skills]
          Plays stages many times without a window and tells who wins, how long it takes and what each hero adds.
          STAGES   1-1,1-c3: these; 4: all pages of a stage; pages, challenges or all;
                   green, or green-14: matches of somebody who has played for so many days (--seeds 200);
                   bridge, or bridge-21 from that round on; colossals at all ranks, or colossal-9420-3 alone;
                   march, or march-5-E: a place and a class of the march together;
                   evening, or evening-E: the gold of twenty minutes by each way to it (--seeds 6 evenings);
                   decisions, or decisions-4-1: what choosing heroes, sending them and chain attacks are worth to a player of half an hour a day
          Whoever is not told fights as a player would by then: in the first tale with all the teams that a new player
          can choose, in turn (there are 32), and later with six line-ups that hold each hero once.
          --lineup starters stays with those first teams.
          --below plays so many ranks under the advice; with --endings never under 30, where they begin.
          --first is the first of the seeds, 1 if it is left out: numbers that were tuned with some seeds are checked with others.
          --endings tells when the player has his ending told: never, once (on the first who lies), well (kept for the boss) or late.
          --things tells whom he sends to what stands on the field: nobody; first one to the cure; the cure kept for need; or all to all.
          Of several, each plays the same fights, and a table compares them with the first.
          --vanish lets somebody vanish every so many seconds: no battle may hang for it.
          --heroes tells what each hero did in all of these battles,
          --skills how often each blow and skill of anybody found somebody to reach. One battle again: ./play --scene battle
        """;

    public const string Starters = "starters";

    public required string[] Stages { get; init; }

    public int Seeds { get; private set; } = 20;

    /// <summary>The first seed.</summary>
    public int First { get; private set; } = 1;

    public IEnumerable<int> SeedsInOrder => Enumerable.Range(First, Seeds);

    public int Jobs { get; private set; } = 3;

    public int? Rank { get; private set; }

    public int? Tech { get; private set; }

    public int? Gear { get; private set; }

    public string Lineup { get; private set; } = "";

    public int Vanish { get; private set; }

    public int? Below { get; private set; }

    public string[] Endings { get; private set; } = [""];

    public string[] Things { get; private set; } = [""];

    /// <summary>All ways in which the player is to lead a fight.</summary>
    public IEnumerable<(string Things, string Endings)> Hands => from things in Things from endings in Endings select (things, endings);

    public bool Heroes { get; private set; }

    public bool Skills { get; private set; }

    public static Options Read(string[] args)
    {
        bool named = args.Length > 0 && !args[0].StartsWith('-');
        var options = new Options { Stages = Balance.Stages.Named(named ? args[0] : "1") };
        for (int i = named ? 1 : 0; i < args.Length; i++)
        {
            string Next() => ++i < args.Length ? args[i] : throw new FormatException($"{args[i - 1]}: something is missing after it");
            int Number() => int.TryParse(Next(), NumberStyles.None, CultureInfo.InvariantCulture, out int number)
                ? number
                : throw new FormatException($"{args[i]}: it should be a number");
            switch (args[i])
            {
                case "--seeds": options.Seeds = Number(); break;
                case "--first": options.First = Number(); break;
                case "--jobs": options.Jobs = Math.Max(1, Number()); break;
                case "--rank": options.Rank = Number(); break;
                case "--tech": options.Tech = Number(); break;
                case "--gear": options.Gear = Number(); break;
                case "--lineup": options.Lineup = Next(); break;
                case "--below": options.Below = Number(); break;
                case "--endings": options.Endings = Next().Split(','); break;
                case "--things": options.Things = Next().Split(','); break;
                case "--vanish": options.Vanish = Number(); break;
                case "--heroes": options.Heroes = true; break;
                case "--skills": options.Skills = true; break;
                default: throw new FormatException($"{args[i]}: there is no such option");
            }
        }
        return options;
    }
}
