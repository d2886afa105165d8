namespace Fablemarch.Lobby;

/// <summary>
/// Shows one word of the letter-collecting event. Letters that the player hasn't found yet are shown as shadows.
/// </summary>
public sealed class EventWordLine : Component
{
    /// <summary>Key of the text that contains all words, separated by spaces.</summary>
    public string Words { get; set; } = "";

    /// <summary>Position of the word in the text, from 0.</summary>
    public int Word { get; set; }

    /// <summary>Background of a letter that the player has found.</summary>
    public Sprite? Letter { get; set; }

    /// <summary>Background of a letter that is still missing.</summary>
    public Sprite? Shadow { get; set; }

    /// <summary>Shows the word with the given number of letters found.</summary>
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
