namespace Fablemarch.Lobby;

/// <summary>
/// Base class of panels that show a reward, the heroes who can use it, and the character Rubadub, who explains it.
/// </summary>
public abstract class RewardEquipPanel : Screen
{
    [NotCopied]
    public ResultUIManager Result { get; set; } = null!;

    public required SceneObject Talks { get; set; }
    public required Label EquipDazoTitle { get; set; }
    public required Label EquipDazoDesc { get; set; }
    public required SceneObject EquipIconPanel { get; set; }
    public required SceneObject RewardEffects { get; set; }
    public required Image EquipDetailIcon { get; set; }
    public required Label EquipDetailIconText { get; set; }
    public required Label EquipDetailDesc { get; set; }
    public required Layout EquipHeroSelectButtons { get; set; }
    public required Button Go { get; set; }

    protected void Talk(string title, string words)
    {
        Talks.Active = words != "";
        EquipDazoTitle.Text = Lang.MSG(title);
        EquipDazoDesc.Text = Lang.MSG(words);
    }

    protected void ShowThing(Sprite? icon, string name, string about, bool isRare = false)
    {
        EquipIconPanel.Active = true;
        EquipDetailIcon.Sprite = icon;
        EquipDetailIcon.Color = Color.White;
        EquipDetailIconText.Text = UIColor.OnDark(name);
        EquipDetailDesc.Text = about;
        RewardEffects.Active = isRare;
    }

    /// <summary>Shows the faces of heroes who can use the reward.</summary>
    /// <param name="choose">Called when the player taps a hero. Null if the heroes are only shown.</param>
    protected void ShowHeroes(IReadOnlyList<HeroData> heroes, Action<HeroData, SceneObject>? choose) =>
        EquipHeroSelectButtons.Show(heroes, (cell, hero) =>
        {
            ShowLook(cell, hero);
            cell.Part<Label>("NameBack/Name").Text = UIColor.OnDark(hero.GetName());
            (cell.Part("Gain").Active, cell.Part("EquipEffect").Active) = (choose != null, false);
            var button = cell.Get<Button>()!;
            (button.Usable, button.Tapped) = (choose != null, () => choose?.Invoke(hero, cell));
        });

    /// <summary>Shows a hero with his current equipment. Call this again when it has changed.</summary>
    protected static void ShowLook(SceneObject cell, HeroData hero) =>
        cell.Part<Portrait>("Face").Outfit = Outfit.From(hero);

    /// <summary>Shows a button with a text and an action. Hides the button if there is no action.</summary>
    protected virtual void ShowWay(string key, Action? go)
    {
        Go.Object.Active = go != null;
        (Go.Tapped, Go.Object.GetBelow<Label>(hiddenToo: true)!.Text) = (go, Lang.MSG(key));
    }
}
