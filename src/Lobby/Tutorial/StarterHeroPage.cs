namespace Fablemarch.Lobby;

/// <summary>
/// Page for one of the two heroes that <see cref="TutorialHeroSelectView"/> offers. Its parts are named after the page:
/// LeftHero has a LeftHeroImage.
/// </summary>
public sealed class StarterHeroPage : Screen
{
    const float GrowSeconds = 0.3f; // Seconds in which the picture of the selected hero grows.

    Coroutine fade;

    public required SceneObject Speech { get; set; }
    public required Image Race { get; set; }
    public required Label HeroName { get; set; }
    public required Label SelectDesc { get; set; }

    /// <summary>Labels for the hero's keywords; unused ones are hidden.</summary>
    public required SceneObject KeyWords { get; set; }

    /// <summary>The offered hero.</summary>
    public StageUnitScript Unit { get; private set; } = null!;

    /// <summary>Whether the hero is still growing after he was chosen.</summary>
    public bool IsFading => !fade.Ended;

    public bool IsChosen => Effect.Active;

    public Button Touch => Part<Button>(Object.Name + "Image");

    Portrait Picture => Part<Portrait>(Object.Name + "Image");

    SceneObject Effect => Object.Find(Object.Name + "SelectEffect")!;

    public void ShowHero(StageUnitScript unit, string about, string[] words)
    {
        Unit = unit;
        fade.Stop();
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
    }

    /// <summary>Shows the hero as chosen: he grows and speaks.</summary>
    public void StepOut()
    {
        ShowPicture(isPencil: false);
        (Effect.Active, Speech.Active) = (true, true);
        fade = Start(Brighten());
    }

    /// <summary>Shows the hero's picture without effects and speech.</summary>
    /// <param name="isPencil">Whether the hero turns into a pencil drawing, because the other one was chosen.</param>
    public void ShowPicture(bool isPencil)
    {
        fade.Stop();
        (Effect.Active, Speech.Active) = (false, false);
        Picture.Object.GetOrAdd<PencilSketch>().Enabled = isPencil;
        Picture.Transform.LocalScale = Vector3.One;
    }

    IEnumerator<Wait> Brighten()
    {
        yield return Wait.Over(GrowSeconds,
            share => Picture.Transform.LocalScale = new(1 + 0.13f * share, 1 + 0.13f * share, 1));
    }
}
