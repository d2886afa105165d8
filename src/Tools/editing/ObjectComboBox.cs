namespace Fablemarch.Tools;

/// <summary>A drop-down that knows what its words stand for.</summary>
/// <param name="word">What an object is called in the list; no two may be called alike.</param>
public class ObjectComboBox<T>(DropDown box, Func<T, string> word)
{
    IReadOnlyList<T> list = [];

    /// <summary>Told when the maker has chosen, not when the list or the choice was set.</summary>
    public Action<T>? Chosen { get; set; }

    public T? SelectedItem => SelectedItemIndex < 0 ? default : list[SelectedItemIndex];

    /// <summary>-1 as long as there is nothing to choose from.</summary>
    public int SelectedItemIndex
    {
        get => box.Chosen < list.Count ? box.Chosen : -1;
        set
        {
            box.Changed = null;
            box.Chosen = value;
            box.Changed = index => Chosen?.Invoke(list[index]);
        }
    }

    public void setList(IReadOnlyList<T> choices)
    {
        (list, box.Options) = (choices, [.. choices.Select(word)]);
        SelectedItemIndex = -1; // So that the word is written anew, even if the place is the same.
        SelectedItemIndex = 0;
    }
}
