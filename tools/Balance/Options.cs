/*
 * Turns the command line into the settings of one run. Read takes the stages from the first
 * argument if it doesn't begin with a hyphen, then goes through the rest once, so a repeated
 * option overwrites its earlier value. A word that it can't use ends in a FormatException, which
 * the main program answers with the message and Help. The setters are private, so other classes
 * can't replace a value afterwards.
 */
using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>Command line options: the stages to simulate, the heroes, and the number of battles.</summary>
sealed class Options
{
    /// <summary>
    /// Printed below the message when Read refuses the command line. The defaults in it are written
    /// by hand, so they have to be changed together with the initial values of the properties
    /// below.
    /// </summary>
    public const string Help = """
        tools/simulate [STAGES] [--seeds 20] [--rank N] [--tech N] [--gear 0..6] [--lineup ID,ID,ID,ID,ID] [--below N] [--first SEED]
                       [--endings never,once,well,late] [--things never,first,kept,all] [--vanish SECONDS] [--jobs 3] [--heroes] [--skills]
          Plays stages many times without a window. Reports who wins, how long it takes and how much each hero contributes.
          STAGES   1-1,1-c3: these sub-stages; 4: all sub-stages of a stage; pages (all sub-stages), challenges or all;
                   green, or green-14: league matches after that number of days (--seeds 200);
                   bridge, or bridge-21: the defence mode, from that round on;
                   colossals, or colossal-9420-3: the summon mode at all ranks, or one monster at one rank;
                   march, or march-5-E: the conquest, or one place and class of it;
                   evening, or evening-E: the gold that each mode pays in twenty minutes (--seeds 12 evenings), compared with economy.md;
                   months, or months-120: how far players of a quarter, a half and one and a half hours a day get in so many
                   days, computed from averages; fails if a day of the first month brings nothing new;
                   people, or people-OwlAtNoon: points of invented players in battles, compared with the rankings;
                   records: lets all invented players play for a week, and writes how well they do into people.json
                   (--seeds 2);
                   rankings, or rankings-OwlAtNoon: places of players who play like an invented one for a week (--seeds 2);
                   limits: the shortest battles in each mode, with the strongest and with the weakest heroes, and how many of
                   their results the server would refuse (--seeds 500 takes five minutes);
                   decisions, or decisions-4-1: what good decisions are worth to a player of half an hour a day;
                   odds, or odds-4-1: the rank at which a player's first five win half of their battles, and how often
                   they win at the rank that the map shows (--seeds 100 for each of three ranks)
          --rank, --tech, --gear and --lineup are by default those of a usual player at that point: in the first stage
          each of the 32 lineups that a new player can have, later six lineups that contain each hero once.
          In a challenge with --rank, tech and gear are those of a player with that rank.
          --lineup starters always uses the lineups of new players.
          --below N      N ranks below the recommended one; with --endings at least 30, from which on chain attacks are possible
          --first N      the first seed, 1 by default: numbers that were tuned with some seeds are checked with others
          --endings      use of chain attacks: never, once (as soon as possible), well (kept for the boss) or late
          --things       use of objects on the field: never; first (one hero to the healing one); kept (healing only when
                         needed); all. With several values the same battles are played with each, and a table compares them.
          --vanish N     removes a random unit every N seconds, to check that no battle hangs
          --heroes       prints the results of each hero
          --skills       prints how often each blow and skill reached a target. ./play --scene battle repeats one battle.
        """;

    public const string Starters = "starters";

    public required string[] Stages { get; init; }

    public int Seeds { get; private set; } = 20;

    public int First { get; private set; } = 1;

    /// <summary>
    /// Consecutive numbers from First on: --first 5 --seeds 3 gives 5, 6 and 7, and --seeds 0 gives
    /// none.
    /// </summary>
    public IEnumerable<int> SeedsInOrder => Enumerable.Range(First, Seeds);

    public int Jobs { get; private set; } = 3;

    /// <summary>
    /// Null means that the option wasn't given, which differs from --rank 0. The same holds for
    /// Tech, Gear and Below.
    /// </summary>
    public int? Rank { get; private set; }

    public int? Tech { get; private set; }

    public int? Gear { get; private set; }

    public string Lineup { get; private set; } = "";

    public int Vanish { get; private set; }

    public int? Below { get; private set; }

    /// <summary>
    /// One empty text, not an empty array: Hands pairs each entry with those of Things, so without
    /// an entry there would be no battles.
    /// </summary>
    public string[] Endings { get; private set; } = [""];

    /// <summary>
    /// These vary more slowly than Endings in Hands: never,all with once,late gives never/once,
    /// never/late, all/once, all/late.
    /// </summary>
    public string[] Things { get; private set; } = [""];

    /// <summary>All combinations of ways in which the player is to act.</summary>
    public IEnumerable<(string Things, string Endings)> Hands =>
        from things in Things from endings in Endings select (things, endings);

    public bool Heroes { get; private set; }

    public bool Skills { get; private set; }

    /// <summary>
    /// The values of --lineup, --endings and --things are taken over unchecked; only numbers are
    /// tested here.
    /// </summary>
    public static Options Read(string[] args)
    {
        // With "4 --seeds 5" the options begin at index 1. With "--seeds 5" alone they begin at 0,
        // and the stages are those named by "1".
        bool named = args.Length > 0 && !args[0].StartsWith('-');
        var options = new Options { Stages = Balance.Stages.Named(named ? args[0] : "1") };
        for (int i = named ? 1 : 0; i < args.Length; i++)
        {
            // Moves the loop's own i on to the value, so that the loop doesn't take the value for
            // an option. If nothing follows, i has reached args.Length, and args[i - 1] is the
            // option that the message names.
            string Next() =>
                ++i < args.Length
                    ? args[i]
                    : throw new FormatException($"{args[i - 1]}: something is missing after it");
            // NumberStyles.None accepts digits only, so a sign or a space is refused, as is a
            // number above int.MaxValue. Next has already moved i, so the message names the value
            // and not the option.
            int Number() => int.TryParse(Next(), NumberStyles.None, CultureInfo.InvariantCulture, out int number)
                ? number
                : throw new FormatException($"{args[i]}: it should be a number");
            switch (args[i])
            {
                case "--seeds": options.Seeds = Number(); break;
                case "--first": options.First = Number(); break;
                // 0 becomes 1, since Rankings.Play starts one task for each job and would play
                // nothing without any.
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
