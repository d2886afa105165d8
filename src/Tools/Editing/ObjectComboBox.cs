namespace Fablemarch.Tools;

/// <summary>A drop-down list of objects.</summary>
/// <param name="word">Returns the text for an object. No two objects may have the same one.</param>
public class ObjectComboBox<T>(DropDown box, Func<T, string> word)
{
    IReadOnlyList<T> list = [];

    /// <summary>Called when the user has chosen, not when code sets the list or the choice.</summary>
    public Action<T>? Chosen { get; set; }

    public T? SelectedItem => SelectedItemIndex < 0 ? default : list[SelectedItemIndex];

    /// <summary>Index of the chosen object; -1 if the list is empty.</summary>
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
        SelectedItemIndex = -1; // So the text is written anew, even if the index stays the same.
        SelectedItemIndex = 0;
    }
}
