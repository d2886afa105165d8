/*
 * Checks that no static state survives a restart of the game. It finds the static fields by
 * reflection, puts a different value into each one that it can change, calls Start and lists those
 * that still hold that value. Readonly fields, fields of the singleton base class and types for
 * which Another finds no value are left out.
 */
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

public sealed class StartupTests : GameBed
{
    [Test]
    public void Start_resets_every_static_field()
    {
        // The loop skips singletons, so this one is compared by reference to see that Start
        // replaces it.
        var user = UserData.Instance;
        var changed = new List<(FieldInfo Field, object Value)>();
        foreach (var field in StaticFields.All)
            if (!field.IsInitOnly && !IsSingleton(field) && Another(field.FieldType, field.GetValue(null)) is { } value)
            {
                field.SetValue(null, value);
                changed.Add((field, value));
            }
        // Guards against a search that finds too few fields, with which the test would pass
        // without proving much.
        Assert.That(changed, Has.Count.GreaterThan(150));

        Start();
        Assert.That(
            from one in changed where Equals(one.Field.GetValue(null), one.Value)
                select $"{one.Field.DeclaringType}.{one.Field.Name}", Is.Empty,
                "add ResetStatics to the type, and call it in the Startup class of its project");
        Assert.That(UserData.Instance, Is.Not.SameAs(user));
    }

    static bool IsSingleton(FieldInfo field) =>
        field.DeclaringType is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(Singleton<>);

    /// <summary>A value that differs from the current one. It may be unusable.</summary>
    static object? Another(Type type, object? now)
    {
        // A nullable field accepts a boxed value of its underlying type, so int? is treated as int
        // and gets 77.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return "another";
        if (type == typeof(bool)) return now is not true;
        if (type.IsEnum) return Enum.ToObject(type, 77);
        if (type.IsPrimitive) return Convert.ChangeType(77, type);
        if (type.IsArray) return Array.CreateInstance(type.GetElementType()!, 77);
        // Builds a delegate with the right parameters that does nothing but return the default of
        // its return type.
        if (type.IsSubclassOf(typeof(Delegate)))
        {
            var method = type.GetMethod("Invoke")!;
            return Expression.Lambda(type, Expression.Default(method.ReturnType),
                method.GetParameters().Select(one => Expression.Parameter(one.ParameterType)))
                .Compile(preferInterpretation: true);
        }
        // Takes the first concrete, non-generic type of the same assembly that fits. If there is
        // none, the result is null and the caller skips the field.
        if (type.IsInterface || type.IsAbstract)
            return type.Assembly.GetTypes()
                .FirstOrDefault(one =>
                    !one.IsAbstract && !one.ContainsGenericParameters && type.IsAssignableFrom(one)) is { } kind
                ? RuntimeHelpers.GetUninitializedObject(kind) : null;
        // No constructor runs, so this works for types without a parameterless one and has no side
        // effects.
        object made = RuntimeHelpers.GetUninitializedObject(type);
        // An uninitialized struct equals its default, which may be the current value, so its first
        // field is changed as well.
        if (type.IsValueType
            && type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .FirstOrDefault() is { } first)
        {
            first.SetValue(made, Another(first.FieldType, null));
        }
        return made;
    }
}
