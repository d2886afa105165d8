namespace Fablemarch.Lobby;

/// <summary>One word of an event, hung on a line letter by letter: what is not found yet stays a shadow.</summary>
public sealed class EventWordLine : Component
{
    /// <summary>The text that holds all words, a blank between two.</summary>
    public string Words { get; set; } = "";

    public int Word { get; set; }

    public Sprite? Letter { get; set; }

    public Sprite? Shadow { get; set; }

    public void Show(int found)
    {
        string word = Lang.MSG(Words).Split(' ')[Word];
        int place = 0;
        Object.Get<Row>()!.Show([.. word], (tile, letter) =>
        {
            bool isFound = place++ < found;
            tile.Get<Image>()!.Sprite = isFound ? Letter : Shadow;
            tile.Part<Label>("Text").Text = isFound ? letter.ToString() : "";
        });
    }
}
