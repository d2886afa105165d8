namespace Fablemarch.Game;

/// <summary>One side of the talk box: who stands there, and his name.</summary>
sealed class TalkSpeaker(Group stand, Image picture, Label name)
{
    const float FadeTime = 0.5f;

    static readonly Color Listening = new(64, 64, 64);

    readonly TalkFade fade = new(stand);

    public bool IsShown => fade.IsShown;

    /// <summary>Who comes next: a name and a face that are not his go at once.</summary>
    public void Expect(string next)
    {
        if (name.Text.Length == 0 || name.Text == next) return;
        SetName("");
        picture.Object.Active = false;
    }

    /// <summary>Somebody who only listens stays in the shade, and does not come in for it.</summary>
    public void Show(string figure, bool isListening)
    {
        picture.Object.Active = true;
        picture.Object.GetOrAdd<Portrait>().Figure = figure;
        if (!isListening) fade.Come(FadeTime);
        picture.FadeTo(isListening ? Listening : Color.White, FadeTime);
    }

    public void Leave() => fade.Go(FadeTime);

    public void Settle() => fade.Settle();

    public void Clear()
    {
        SetName("");
        fade.Hide();
    }

    public void SetName(string text)
    {
        if (name.Text == text) return;
        name.Text = text;
        name.Object.Active = text.Length > 0;
        if (text.Length == 0) return;
        var color = name.Color with { A = 255 };
        name.Color = color.Fade(0);
        name.FadeTo(color, FadeTime);
    }
}
