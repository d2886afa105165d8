namespace Fablemarch.Game.Kesto;

/// <summary>A component whose routines are started by name: only those that it lists.</summary>
public interface INamedCoroutines
{
    IReadOnlyDictionary<string, Func<object?, IEnumerator<Wait>>> Routines { get; }
}
