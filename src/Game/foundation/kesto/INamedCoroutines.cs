namespace Fablemarch.Game.Kesto;

/// <summary>Component with routines that can be started by name.</summary>
public interface INamedCoroutines
{
    IReadOnlyDictionary<string, Func<object?, IEnumerator<Wait>>> Routines { get; }
}
