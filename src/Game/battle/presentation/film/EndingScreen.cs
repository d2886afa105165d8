using System.Globalization;

namespace Fablemarch.Game;

/// <summary>What is written upon the film of an ending: who strikes, his last words, and what each has done.</summary>
public sealed class EndingScreen : Screen
{
    public SceneObject? Who { get; set; }

    public SceneObject? Words { get; set; }

    public SceneObject? Cards { get; set; }

    public void ShowName(Ending.Part part)
    {
        var who = Who!;
        who.Get<Label>("Name")!.Text = part.Name;
        who.Get<Label>("Line")!.Text = part.Line;
        who.Active = false;
        who.Active = true;
    }

    public void HideName() => Who!.Get<TweenPlayer>()!.Play("off");

    /// <summary>Letter by letter, as fast as a good pen.</summary>
    public void Write(string words)
    {
        Words!.Active = true;
        foreach (var layer in Words.Children)
        {
            var label = layer.Get<Label>()!;
            label.Text = words;
            label.Type(MathF.Max(22, label.Length / 0.7f));
        }
    }

    public void ShowCards(IReadOnlyList<Ending.Part> parts)
    {
        for (int i = 0; i < Cards!.Children.Count; i++)
        {
            var card = Cards.Children[i];
            card.Active = i < parts.Count;
            if (i >= parts.Count) continue;
            card.Get<Image>("Face")!.Sprite = parts[i].Face;
            card.Get<Label>("Sort")!.Text = parts[i].Name;
            card.Get<Label>("Damage")!.Text = parts[i].Damage.ToString("n0", CultureInfo.InvariantCulture);
        }
        Cards.Active = true;
    }
}
