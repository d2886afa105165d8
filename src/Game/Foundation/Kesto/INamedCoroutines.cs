namespace Fablemarch.Game.Kesto;

/// <summary>Interface of components whose coroutines can be started by name.</summary>
public interface INamedCoroutines
{
    IReadOnlyDictionary<string, Func<object?, IEnumerator<Wait>>> Routines { get; }
}
