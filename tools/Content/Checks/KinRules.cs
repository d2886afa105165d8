/*
 * Compares rows of the world's tables through the IDs, names and numbers by which they refer to
 * each other, and reports each mismatch with Need at the node concerned. Check runs the groups of
 * rules one after another; none needs the result of another. Several rules work out an owner by
 * dividing an ID, so the constants must match the way in which IDs are given out. Belongs, Same
 * and NumbersIn are the steps that are used in more than one place.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Fablemarch.Content.Languages;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that rows which belong together agree: a unit and its effects, figure and voice, a weapon and its picture, a
/// tale and its monsters, a lesson and its text. Otherwise an ID is usually that of a neighbouring row.
/// </summary>
public sealed partial class KinRules(World world, Faults faults) : RuleBook(world, faults)
{
    // IDs of buffs
    const int OfMods = 2000, OfCards = 4000, OfDrops = 5000, OfHeroes = 10000, OfMonsters = 100000, BuffsOfMod = 3,
        BuffsOfUnit = 20;
    /// <summary>
    /// The ID of a tale's monster divided by this gives the stage: 3012 / 1000 = 3.
    /// </summary>
    const int UnitsOfStage = 1000;
    const int FirstTale = 1000, LastTale = 16000; // IDs of monsters that belong to a tale, by thousands.

    /// <summary>Kinds of units that speak: heroes, monsters, both kinds of bosses, colossals and companions.</summary>
    static readonly int[] Speaking = [1, 2, 3, 4, 8, 10];

    /// <summary>Numbers that English texts write as words.</summary>
    static readonly Dictionary<int, string> Numerals = new()
    {
        [2] = "two", [3] = "three", [4] = "four", [5] = "five", [6] = "six", [7] = "seven", [8] = "eight", [9] = "nine",
        [10] = "ten", [12] = "twelve",
        [14] = "fourteen", [15] = "fifteen", [20] = "twenty", [30] = "thirty", [40] = "forty", [50] = "fifty",
        [100] = "hundred",
    };

    /// <summary>
    /// Thousands with a separator are one match, as in 1,500, but 2.5 gives 2 and 5.
    /// </summary>
    [GeneratedRegex(@"\d+([.,]\d{3})*")]
    private static partial Regex Digits();

    /// <summary>
    /// A bookmark with a parent must show the parent's picture, so its image_id equals parent_id.
    /// If parent_id is 0, image_id must be the bookmark's own ID.
    /// </summary>
    public override void Check()
    {
        Effects();
        foreach (var unit in World.Units) Figure(unit);
        Sounds(World.Look("sounds/sounds"));
        Weapons();
        foreach (var mod in Rows.Mods.Values)
            Need(mod["image_id"].Whole == (mod["parent_id"].Whole is > 0 and var parent ? parent : mod["id"].Whole),
                mod["image_id"], $"bookmark {mod["id"].Value} has the picture of bookmark {mod["image_id"].Value}");
        Tales();
        foreach (var lesson in World["goals"]["click_school"].Items) Lesson(lesson);
        foreach (var card in World["stages"]["defence_cards"].Items) Card(card);
    }

    /// <summary>
    /// Each hero has his own voice, every monster has one, and no piece of music is played for two things.
    /// </summary>
    void Sounds(Node sounds)
    {
        if (!sounds.Exists) return;
        foreach (var unit in World.Units.Where(unit => Speaking.Contains(unit["kind"].Whole)))
        {
            // The key of an entry is the unit's template, its value the voice that is used. A hero
            // has his own voice if both are equal; monsters may share one.
            var voice = sounds["voices"][unit["template"].Value];
            Need(voice.Exists, sounds["voices"], $"voices has no entry for {unit["template"].Value}");
            Need(!Rows.Heroes.ContainsKey(unit["id"].Whole) || voice.Value == voice.Name, voice,
                $"{voice.Name} has the voice of {voice.Value}, but each hero needs a voice of their own");
        }
        // Of several equal pieces only the last is reported, against the first.
        foreach (var same in sounds["music"].Inside.GroupBy(piece => piece.Value).Where(same => same.Count() > 1))
            Need(false, same.Last(), $"{same.Last().Name} plays {same.Key}, which {same.First().Name} plays already");
    }

    /// <summary>Reports effects of units, bookmarks and cards that no row gives.</summary>
    void Effects()
    {
        // Collects the IDs of all buffs that a skill, bookmark or defence card gives, so that the
        // loop below sees only those that are left over.
        var given = World.Units.SelectMany(unit => unit["skills"].Items)
            .SelectMany(skill => new[] { skill["buff1"].Whole, skill["buff2"].Whole, skill["own_buff"].Whole })
            .Concat(
                Rows.Mods.Values.Concat(World["stages"]["defence_cards"].Items)
                    .SelectMany(thing => Numbers(thing["buffs"]))).ToHashSet();
        foreach (var (id, buff) in Rows.Buffs.Where(buff => !given.Contains(buff.Key)))
        {
            // The ranges are tested from the top, so the order of the first two cases matters.
            // Each unit has 20 IDs in a row and each bookmark 3: buff 10065 belongs to unit 65 /
            // 20 = 3, buff 2007 to bookmark 7 / 3 = 2. A card's buff stands for its own owner and
            // is therefore reported whenever no row gives it.
            var owner = id switch
            {
                >= OfMonsters => World.Unit((id - OfMonsters) / BuffsOfUnit),
                >= OfHeroes => World.Unit((id - OfHeroes) / BuffsOfUnit),
                >= OfCards and < OfDrops => buff,
                >= OfMods and < OfCards => Rows.Mods.GetValueOrDefault((id - OfMods) / BuffsOfMod, Node.None),
                _ => Node.None, // Given by the game's code, or dropped by a monster.
            };
            // A buff is reported only if its owner exists, because the message is placed at the
            // owner's row. IDs below 2000 and from 5000 to 9999 have no owner here and pass.
            Need(!owner.Exists, owner,
                $"no skill of this row gives buff {id} ({buff.Place}): add it to a skill, or delete it");
        }
    }

    void Figure(Node unit)
    {
        // A figure without a name passes. Its straight apostrophes are replaced first, because the
        // unit's name is expected to have curved ones.
        var name = World.Look($"figures/{unit["template"].Value}")["name"];
        Need(!name.Exists || name.Value.Replace('\'', '’') == unit["name"]["eng"].Value, name,
            $"this is the figure of {unit["name"]["eng"].Value}");
    }

    /// <summary>All grades of a weapon have one picture and one name, and there is one of each.</summary>
    void Weapons()
    {
        // Picture, rank and grade together must be unique: the first item with them is added, and
        // each later one is reported.
        var grades = new HashSet<(int, int, int)>();
        foreach (var item in Rows.Items.Values)
            Need(grades.Add((item["image_id"].Whole, item["rank"].Whole, item["grade"].Whole)), item,
                $"another {item["name"]["eng"].Value} of this rank has grade {item["grade"].Value}");
        var made = new Dictionary<string, Node>();
        foreach (var item in Rows.Items.Values)
            Same(made, item["image_id"].Value, item["kind_id"], $"the kind of weapon {item["name"]["eng"].Value} is");
        foreach (string language in Texts.Languages)
        {
            // Both directions are needed: one name must not have two pictures, nor one picture two
            // names. The dictionaries are new for each language, so that equal names in two
            // languages don't meet.
            var (pictures, names) = (new Dictionary<string, Node>(), new Dictionary<string, Node>());
            foreach (var item in Rows.Items.Values)
            {
                string picture = item["image_id"].Value, name = item["name"][language].Value;
                Same(pictures, name, item["image_id"], $"weapon {name} has picture");
                Same(names, picture, item["name"][language], $"the weapon with picture {picture} is called");
            }
        }
    }

    /// <summary>
    /// The first value seen for a key is the measure for all later ones. If the first is the
    /// mistake, the others are reported, which is why the message names its line too.
    /// </summary>
    void Same(Dictionary<string, Node> known, string key, Node value, string what)
    {
        if (!known.TryAdd(key, value))
            Need(known[key].Value == value.Value, value,
                $"{what} {value.Value} here, but {known[key].Value} in line {known[key].Line}");
    }

    void Tales()
    {
        foreach (var stage in Rows.Stages.Values)
        {
            foreach (string member in (string[])["boss", "middle_boss", "foes"])
                Belongs(stage[member], stage["id"].Whole);
            foreach (var part in stage["challenge"].Items.SelectMany(level =>
                level["sections"].Items.Concat(level["waves"].Items)))
                foreach (var unit in part["units"].Items) Belongs(unit, stage["id"].Whole);
        }
        foreach (var monster in Rows.Monsters.Values.Where(monster =>
            monster["stage"].Whole > 0 && monster["id"].Whole is > FirstTale and < LastTale))
        {
            // Monster 3012 must have stage 3, and its hero_dec_group must be 3 as well or lie
            // above the number of stages, where it can't mean a stage.
            int tale = monster["id"].Whole / UnitsOfStage, words = monster["hero_dec_group"].Whole;
            Need(monster["stage"].Whole == tale, monster["stage"],
                $"stage of {monster["template"].Value} must be {tale}, because the monster appears there");
            Need(words > Rows.Stages.Count || words == tale, monster["hero_dec_group"],
                $"{monster["template"].Value} has the lines of stage {words} (hero_dec_group), but belongs to another");
        }
        // The stage of a wave is taken from its first unit: if that is 3012, the others must lie
        // between 3000 and 3999 too, unless their IDs are outside the range of tales.
        foreach (var wave in World["stages"]["defence_waves"].Items)
            foreach (var unit in wave["units"].Items) Belongs(unit, wave["units.0"].Whole / UnitsOfStage);
    }

    /// <summary>
    /// Units outside the range of tales may appear in any stage; both limits still belong to the
    /// range.
    /// </summary>
    void Belongs(Node unit, int stage) =>
        Need(unit.Whole is < FirstTale or > LastTale || unit.Whole / UnitsOfStage == stage, unit,
            $"unit {unit.Value} belongs to another stage than {stage}");

    /// <summary>
    /// Commas are removed so that 1,500 in a text equals the value 1500.
    /// </summary>
    static HashSet<string> NumbersIn(string text) =>
        [.. Digits().Matches(text).Select(number => number.Value.Replace(",", "", StringComparison.Ordinal))];

    /// <summary>A card's text names the values of its effects.</summary>
    void Card(Node card)
    {
        string said = card["desc"]["eng"].Value;
        // Signs are dropped, since a text says 20 for an effect of -20.
        var values = Numbers(card["buffs"])
            .Select(buff => MathF.Abs(Rows.Buffs.GetValueOrDefault(buff, Node.None)["value"].Number)).ToHashSet();
        // Only numbers in the text are looked up among the effects. An effect that the text leaves
        // out is not reported, and a text without digits passes.
        Need(NumbersIn(said).All(number => values.Contains(int.Parse(number, CultureInfo.InvariantCulture))), card,
            $"the card's effects have the values {string.Join(", ", values)}, but its text says: {said}");
    }

    /// <summary>A lesson's text says what it asks for: the number, or the name of the tale or monster.</summary>
    void Lesson(Node lesson)
    {
        var goals = lesson["goal"];
        string said = lesson["desc"]["eng"].Value;
        var numbers = NumbersIn(said);
        // A goal of 1 or less needs no mention in the text.
        foreach (var goal in goals.Inside.Where(goal => goal.Kind == NodeKind.Number && goal.Whole > 1))
        {
            string number = goal.Value, word = Numerals.GetValueOrDefault(goal.Whole, "");
            // For these two goals the number is an ID, so the text must contain the name that
            // belongs to it. If no name is found, the number itself is looked for.
            string name = goal.Name switch
            {
                "clear_world" => Rows.Stages.GetValueOrDefault(goal.Whole, Node.None)["name"]["eng"].Value,
                "clear_summon_id" => World.Unit(goal.Whole)["name"]["eng"].Value,
                _ => "",
            };
            // A goal of 10 is met by "10" or "Ten". The word must stand alone, or "ten" would be
            // found in "often".
            Need(name != "" ? said.Contains(name, StringComparison.Ordinal)
                    : numbers.Contains(number)
                        || word != "" && Regex.IsMatch(said, $@"\b{word}\b", RegexOptions.IgnoreCase),
                goal, $"the lesson asks for {goal.Name} {goal.Value}, but its text says: {said}");
        }
    }
}
