using System.Reflection;
using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Net.Http;

/// <summary>Who asks the server may be gone before the answer comes: then nobody is told.</summary>
static class CallbackGuard
{
    /// <summary>Lambdas nest, and may even hold themselves.</summary>
    const int Deepest = 8;

    public static Action<T>? WhileAlive<T>(Action<T>? tell)
    {
        var owner = OwnerOf(tell) ?? Loop.Current.Scenes.Current;
        return tell == null ? null : answer => { if (owner != null) tell(answer); };
    }

    public static Action? WhileAlive(Action? tell)
    {
        var owner = OwnerOf(tell) ?? Loop.Current.Scenes.Current;
        return tell == null ? null : () => { if (owner != null) tell(); };
    }

    /// <summary>The component whose method it is, or to whom a plain object's lambda passes the answer on. Without any, it is the scene's.</summary>
    static Destroyable? OwnerOf(object? one, int depth = 0) => one switch
    {
        Destroyable owner => owner,
        Delegate tell => OwnerOf(tell.Target, depth),
        not null when depth < Deepest && one.GetType().IsDefined(typeof(CompilerGeneratedAttribute), false) => OwnerOfCaught(one, depth + 1),
        _ => null,
    };

    /// <summary>What a lambda has caught lies in an object of the compiler's own; the names that it makes up
    /// itself come first: "this", then what is caught further out.</summary>
    static Destroyable? OwnerOfCaught(object caught, int depth) =>
        (from field in caught.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
         // A mere local may go before its time.
         where field.Name.EndsWith("__this", StringComparison.Ordinal) || !typeof(Destroyable).IsAssignableFrom(field.FieldType)
         orderby !field.Name.Contains("__", StringComparison.Ordinal), field.Name.Length
         select OwnerOf(field.GetValue(caught), depth)).OfType<Destroyable>().FirstOrDefault();
}
