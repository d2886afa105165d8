using System.Collections;
using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Changes all values of managers that stay in memory between battles, as an earlier battle might have left them. The
/// next one must begin as if the managers were new.
/// </summary>
public sealed class ManagerResetTests : GameBed
{
    [Test]
    public void Defence_begins_without_values_of_the_last_one() =>
        Check(DefenceManager.Instance, () => DefenceManager.Instance.SetStartRound(9), "isMonsterLoadingComplete",
            "WAVE_MAX", "envKind");

    [Test]
    public void Conquest_begins_without_values_of_the_last_one() =>
        Check(ConquestGameManager.Instance, () => ConquestGameManager.Instance.ConquestStart(), "rank",
            "ClanMemberCount");

    /// <param name="kept">Values that are set at another time, or drawn.</param>
    static void Check(Component manager, Action begin, params string[] kept)
    {
        begin();
        var first = ComponentState.Read([manager]);
        Change(manager);
        begin();
        Assert.That(
            string.Join('\n',
                ComponentState.Differences(first, ComponentState.Read([manager]))
                    .Where(line => !kept.Any(line.Contains))), Is.Empty);
    }

    /// <summary>
    /// Changes the numbers, answers and texts of an object and of its parts, and adds an item to each list.
    /// </summary>
    static void Change(object owner)
    {
        foreach (var field in EventHandlers.FieldsOf(owner.GetType())
            .Where(field => field.DeclaringType!.Assembly == typeof(DefenceManager).Assembly))
            switch (field.GetValue(owner))
            {
                case int number: field.SetValue(owner, number + 7); break;
                case float number: field.SetValue(owner, number + 7); break;
                case bool answer: field.SetValue(owner, !answer); break;
                case string text: field.SetValue(owner, $"{text}!"); break;
                case Array or Delegate or Component: break;
                case ICollection items when items.GetType().GetGenericArguments() is [var type]:
                    items.GetType().GetMethod(items is IList ? "Add" : "Enqueue")!.Invoke(items,
                        [RuntimeHelpers.GetUninitializedObject(type)]);
                    break;
                case { } part
                    when part.GetType() is { IsClass: true } type && type.Assembly == typeof(DefenceManager).Assembly:
                    Change(part);
                    break;
            }
    }
}
