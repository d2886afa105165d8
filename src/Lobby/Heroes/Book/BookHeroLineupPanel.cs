namespace Fablemarch.Lobby;

/// <summary>
/// Left page of the hero book: a hero with his values, his skins, and icons for his role and way of attack. For a
/// lineup, this is the hero in front.
/// </summary>
public sealed class BookHeroLineupPanel : Screen
{
    HeroData? hero;
    HeroFace? selectedHeroFace;

    public required Label HeroName { get; set; }
    public required SceneObject Numbers { get; set; }
    public required SceneObject Marks { get; set; }
    public required Layout SkinScrollContent { get; set; }
    public required Image Wash { get; set; }

    public void SetData(HeroData shown)
    {
        // Keeps the skin if only the equipment has changed.
        int worn = hero?.ID == shown.ID ? hero.GetPreviewSkinID() : 0;
        hero = shown;
        var unit = shown.UNIT_SCRIPT;
        Wash.Sprite = Resources.Load<Sprite>($"book/wash_{(int)unit.race}");
        unit.GetAbilityForUI(shown.Rank, out float hp, out float atk, out float def, out float atkSpeed,
            out float moveSpeed);
        ShowNumber("Rank", shown.Rank);
        ShowNumber("Tech", shown.Tech);
        ShowNumber("Hp", hp);
        ShowNumber("Atk", atk);
        ShowNumber("Def", def);
        ShowNumber("AtkSpeed", atkSpeed);
        ShowNumber("MoveSpeed", moveSpeed);
        Mark("Feature", $"feature/feature_{(int)unit.feature}", unit.GetFeatureString());
        Mark("ChainKind", $"mark/chain_{(int)unit.chain_kind}", Lang.MSG($"HERO_CHAIN_{(int)unit.chain_kind}"));
        Mark("Attack", unit.IsMelee() ? "mark/melee" : "mark/range", unit.GetAtkTypeString());
        int[] skins = [0, .. SkinScript.GET_LIST_FROM_HERO(shown.ID).Select(skin => skin.ID)];
        SkinScrollContent.Show(skins, (cell, skin) =>
        {
            var face = cell.Get<HeroFace>()!;
            face.SetData(unit.race, SkinScript.GET(skin)?.GetFace() ?? unit.template);
            face.SetClickAction(() => Choose(face, skin));
            face.Deselected();
        });
        selectedHeroFace = null;
        SetHeroSkin(worn);
        Object.Get<Hero3DViewer>()!.SetData(shown);
    }

    /// <summary>Shows the hero in a skin, or in his own clothes if he has no such skin.</summary>
    public void SetHeroSkin(int skin_id)
    {
        int place = SkinScript.GET_LIST_FROM_HERO(hero!.ID).FindIndex(skin => skin.ID == skin_id) + 1;
        SkinScrollContent.Object.Children[place].Get<HeroFace>()!.OnClick();
    }

    void Choose(HeroFace face, int skin)
    {
        if (selectedHeroFace != face) selectedHeroFace.OrNull()?.Deselected();
        selectedHeroFace = face;
        hero!.ApplyPreviewSkin(skin);
        HeroName.Text = UIColor.OnPaper(hero.GetPreviewSkinName());
    }

    void ShowNumber(string name, float value) => Numbers.Part<Label>($"{name}/Value").Show(value, "#,##0");

    /// <summary>Shows a mark beside the hero.</summary>
    void Mark(string name, string sprite, string words)
    {
        var mark = Marks.Find(name)!;
        mark.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(sprite);
        mark.Get<Label>("Name").OrNull()?.Text = words;
    }
}
