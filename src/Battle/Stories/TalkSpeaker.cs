namespace Fablemarch.Battle;

/// <summary>One side of the talk box, with the picture and name of a speaker.</summary>
sealed class TalkSpeaker(Group stand, Image picture, Label name)
{
    const float FadeTime = 0.5f; // Seconds in which a speaker and the name fade in or out.
    const float ChangeTime = 0.2f; // Seconds in which a speaker fades in at the place of another one.
    const float NameMargin = 44; // Width of the name's plate in addition to the name, in interface units.

    static readonly Color Listening = new(64, 64, 64);

    readonly TalkFade fade = new(stand);

    bool isChanging; // Whether another speaker was removed for the next one.

    readonly float narrowest = name.Rect.Size.X;

    public bool IsShown => fade.IsShown;

    /// <summary>Width of the speaker's name on the screen. 0 without a name.</summary>
    public float NameWidth => name.Object.Active ? name.Rect.Size.X : 0;

    /// <summary>Hides the current speaker at once if the next one has another name. Returns whether it did.</summary>
    /// <returns>Whether a speaker was removed.</returns>
    public bool Expect(string next)
    {
        if (name.Text.Length == 0 || name.Text == next) return false;
        SetName("");
        picture.Object.Active = false;
        isChanging = true;
        return true;
    }

    /// <summary>Shows the speaker. A speaker who only listens is darkened, and appears without fading in.</summary>
    public void Show(string figure, bool isListening)
    {
        picture.Object.Active = true;
        picture.Object.GetOrAdd<Portrait>().Figure = figure;
        if (!isListening)
        {
            if (isChanging) fade.Hide();
            fade.Come(isChanging ? ChangeTime : FadeTime);
        }
        isChanging = false;
        picture.FadeTo(isListening ? Listening : Color.White, FadeTime);
    }

    /// <summary>Fades the speaker out.</summary>
    public void Leave() => fade.Go(FadeTime);

    /// <summary>Ends the fading at once.</summary>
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
        name.Rect.Size = name.Rect.Size with { X = MathF.Max(narrowest, name.Measure().X + NameMargin) };
        var color = name.Color with { A = 255 };
        name.Color = color.Fade(0);
        name.FadeTo(color, FadeTime);
    }
}
