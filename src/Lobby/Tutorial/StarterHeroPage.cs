namespace Fablemarch.Lobby;

/// <summary>
/// Page for one of the two heroes that <see cref="TutorialHeroSelectView"/> offers. Its parts are named after the page:
/// LeftHero has a LeftHeroImage.
/// </summary>
public sealed class StarterHeroPage : Screen
{
    const float GrowSeconds = 0.3f; // Seconds in which the picture of a hero grows or becomes smaller.
    const float ChosenSize = 1.13f; // Size of the selected hero's picture, relative to the other one.

    Coroutine fade;

    public required SceneObject Speech { get; set; }
    public required Image Race { get; set; }
    public required Label HeroName { get; set; }
    public required Label SelectDesc { get; set; }

    /// <summary>Labels for the hero's keywords; unused ones are hidden.</summary>
    public required SceneObject KeyWords { get; set; }

    /// <summary>The offered hero.</summary>
    public StageUnitScript Unit { get; private set; } = null!;

    public bool IsChosen => Effect.Active;

    public Button Touch => Part<Button>(Object.Name + "Image");

    Portrait Picture => Part<Portrait>(Object.Name + "Image");

    SceneObject Effect => Object.Find(Object.Name + "SelectEffect")!;

    public void ShowHero(StageUnitScript unit, string about, string[] words)
    {
        Unit = unit;
        // Otherwise the previous hero would stand beside the new name until the new figure is built.
        Picture.Figure = "";
        Picture.Figure = unit.template;
        Race.Sprite = Resources.Load<Sprite>($"race/race_{(int)unit.race}");
        (HeroName.Text, SelectDesc.Text) = (unit.name, about);
        Speech.Part<Label>("Words").Text = Lang.MSG($"unit_hero_speech3_{unit.id}");
        KeyWords.Active = true;
        for (int i = 0; i < KeyWords.Children.Count; i++)
        {
            KeyWords.Children[i].Active = i < words.Length;
            if (i < words.Length) KeyWords.Children[i].Part<Label>("Label").Text = words[i];
        }
        ShowPicture(isPencil: false);
        fade.Stop();
        Picture.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Shows the hero as chosen: he grows and speaks.</summary>
    public void StepOut()
    {
        ShowPicture(isPencil: false);
        (Effect.Active, Speech.Active) = (true, true);
        Grow(ChosenSize);
    }

    /// <summary>Shows the hero's picture without effects and speech.</summary>
    /// <param name="isPencil">Whether the hero turns into a pencil drawing, because the other one was chosen.</param>
    public void ShowPicture(bool isPencil)
    {
        (Effect.Active, Speech.Active) = (false, false);
        Picture.Object.GetOrAdd<PencilSketch>().Enabled = isPencil;
        Grow(1);
    }

    /// <summary>Lets the picture grow or become smaller from its present size.</summary>
    void Grow(float size)
    {
        fade.Stop();
        float from = Picture.Transform.LocalScale.X;
        if (from != size) fade = Start(Change());

        IEnumerator<Wait> Change()
        {
            yield return Wait.Over(GrowSeconds, share =>
            {
                float now = float.Lerp(from, size, share);
                Picture.Transform.LocalScale = new(now, now, 1);
            });
        }
    }
}
