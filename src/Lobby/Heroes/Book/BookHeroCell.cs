namespace Fablemarch.Lobby;

/// <summary>
/// Cell for one hero in the album of the hero book. Heroes whom the player doesn't own yet are shown as pencil
/// drawings.
/// </summary>
public sealed class BookHeroCell : Screen
{
    static readonly Color pencil = new(255, 255, 255, 140);

    public required HeroFace HeroFace { get; set; }

    public void SetData(HeroData hero, Action<HeroFace> open)
    {
        (Object.Name, HeroFace.heroData) = (hero.UNIT_SCRIPT.template, hero);
        HeroFace.SetData(hero.UNIT_SCRIPT.race, hero.UNIT_SCRIPT.template);
        HeroFace.SetGrayscale(!hero.IsOwn);
        HeroFace.SetClickAction(() => open(HeroFace));
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(hero.IsOwn ? "book/stamp" : "book/stamp_missing");
        HeroFace.Object.Get<Image>()!.Color = hero.IsOwn ? Color.White : Color.None;
        HeroFace.Object.Part<Image>("Face").Color = hero.IsOwn ? Color.White : pencil;
        Object.Part<Label>("Name").Text = hero.UNIT_SCRIPT.name;
    }

    public void OnClick() => HeroFace.OnClick();

    /// <summary>Disables the button of the face, because the whole cell is one button.</summary>
    protected override void OnCreate() => HeroFace.Object.Get<Button>()!.Enabled = false;
}
