namespace Fablemarch.Lobby;

/// <summary>Writes what the first evening's table says about a pair of heroes onto their pages, to look at them.</summary>
public sealed class PairSample : Component
{
    /// <summary>The row that offers the pair.</summary>
    public int Row { get; set; } = 1010;

    protected override void OnCreate()
    {
        foreach (string side in (ReadOnlySpan<string>)["Left", "Right"])
        {
            string[] words = Lang.MSG($"tutorial_{side.ToLowerInvariant()}_hero_keyword_{Row}").Split(';');
            var slips = Object.Find($"{side}Words")!;
            for (int i = 0; i < slips.Children.Count; i++)
            {
                slips.Children[i].Active = i < words.Length;
                if (i < words.Length) slips.Children[i].Get<Label>("Label")!.Text = words[i];
            }
        }
    }
}
