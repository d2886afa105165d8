/*
 * Listens to the static event Command.Sent from construction to Dispose and collects values by
 * name; Lines then prints them in a fixed order. Note takes the strength of a unit from its first
 * command, its buffs from an event of its handler, and blows and sums from the parameters of the
 * commands.
 */
namespace Fablemarch.Game.Tests;

/// <summary>
/// Notes the values from which the result of a battle follows: the strength of each kind of unit, the first blow
/// against it, and each kind of buff. If two battles differ, the first difference in these lines names the cause.
/// </summary>
sealed class BattleValues : IDisposable
{
    /// <summary>
    /// TryAdd keeps the first value of each key, and ordinal order makes the lines comparable
    /// between runs.
    /// </summary>
    readonly SortedDictionary<string, string> strengths = new(StringComparer.Ordinal),
        buffs = new(StringComparer.Ordinal), blows = new(StringComparer.Ordinal);
    readonly SortedDictionary<UnitStat, int> sums = [];
    /// <summary>
    /// Handlers that are already subscribed, so that each buff event is attached once per unit.
    /// </summary>
    readonly HashSet<StageBuffHandler> heard = [];

    public BattleValues() => Command.Sent += Note;

    public IEnumerable<string> Lines =>
        new[] { strengths, buffs, blows }.SelectMany(values => values.Select(one => $"{one.Key}: {one.Value}"))
            .Concat(sums.Select(one => Line($"{one.Key} of all units: {one.Value}")));

    /// <summary>
    /// The event is static and would otherwise keep this object noting later battles.
    /// </summary>
    public void Dispose() => Command.Sent -= Note;

    void Note(SceneObject unit, Command.Type type, CommandParameters parameters)
    {
        // Commands of objects that aren't fully set up units have no strength to read.
        if (unit.Get<StageUnitStatus>() is not { } status || status.herodata == null
            || unit.Get<StageBuffHandler>() is not { } handler)
        {
            return;
        }
        if (unit.Get<HeroBattleData>() is { } data && heard.Add(handler))
        {
            strengths.TryAdd(NameOf(unit),
                Line(
                    $"{status.GetBaseHP()} health, {data.GetBaseATKValue(null)} attack, {data.GetBaseDEFValue(null)} defence, ")
                    + Line($"{data.GetBaseATKSpeed():0.##} attack speed, {data.GetMovingSpeed():0.##} speed"));
            handler.onAddBuffEvent += buff => buffs.TryAdd(Line($"buff {buff.Script.ID} {buff.Script.Kind}"),
                Line($"{buff.Script.Value:0.###}, {buff.Script.Value2:0.###}, {buff.removeTime:0.##} s"));
        }
        if (type == Command.Type.commandUpdateStat)
            sums[(UnitStat)parameters.Int(0)] = sums.GetValueOrDefault((UnitStat)parameters.Int(0)) + parameters.Int(1);
        if (type != Command.Type.commandDoDamageEvent) return;
        var blow = DamageCommand.Read(parameters);
        // Critical blows are passed over, so the first ordinary one is noted.
        if (blow.IsCritical) return;
        string kind = blow.IsChain ? "chain attack" : blow.IsSkill ? "skill" : "blow";
        blows.TryAdd($"first {kind} against {NameOf(unit)}", Line($"{blow.Damage}"));
    }

    static string NameOf(SceneObject unit) => unit.Get<StageUnitStatus>()!.getUnit().template;

    /// <summary>
    /// The invariant culture keeps decimal points equal in each language.
    /// </summary>
    static string Line(FormattableString text) => FormattableString.Invariant(text);
}
