namespace Fablemarch.Battle;

/// <summary>Panel with the face, name and health of a boss, at the upper right while the boss is fighting.</summary>
public sealed class BossBar : Component
{
    const int RedBarStyle = 2; // Index of the red pictures, see HPBar.SetHPBar.

    StageUnitStatus? boss;
    int shownHP;

    public HPBar Bar { get; set; } = null!;
    public Label Title { get; set; } = null!;
    public Label Share { get; set; } = null!;
    public Image Frame { get; set; } = null!;
    public Image Face { get; set; } = null!;

    static BattleLabelLayout? LabelLayout =>
        BattleContext.IsOpen ? BattleContext.Field.Object.Get<BattleLabelLayout>() : null;

    /// <summary>
    /// Shows a unit's face in a frame with the colour of its race. A super monster is shown as a whole instead.
    /// </summary>
    public static void Portray(StageUnitScript unit, Image frame, Image face)
    {
        frame.Sprite = Resources.Load<Sprite>($"cell/portrait_{(int)unit.race}");
        face.Sprite = unit.kind == Unit.KIND.SUPERMONSTER
            ? Resources.Load<Sprite>($"hero/{unit.template}")
            : HeroFace.GET_FACE_SPRITE(unit.template);
    }

    /// <summary>Shows the name, face and health of a boss.</summary>
    /// <param name="below">Height of everything that hangs below the bar. Labels of the battle avoid this area,
    /// too.</param>
    public void Show(StageUnitStatus status, float below = 0)
    {
        boss = status;
        Object.Active = true;
        Title.Text = status.getUnit().name;
        Portray(status.getUnit(), Frame, Face);
        Bar.SetBigSizeHpBar();
        Bar.SetHPBar(RedBarStyle);
        ShowHP(status);
        var corner = Transform.Position.AsVector2();
        var size = Object.Get<Rect>()!.Size;
        LabelLayout.OrNull()?.Taken = new(corner.X - size.X, corner.Y - size.Y - below, corner.X, corner.Y);
    }

    /// <summary>Whether the bar shows a unit with this figure now.</summary>
    internal bool Shows(string figure) => Object.Active && boss.OrNull()?.getUnit().template == figure;

    protected override void OnLate()
    {
        if (boss == null || boss.isEnd()) Object.Active = false;
        else if (boss.GetCurrentHP() != shownHP) ShowHP(boss);
    }

    protected override void OnHide() => LabelLayout.OrNull()?.Taken = default;

    void ShowHP(StageUnitStatus status)
    {
        Bar.UpdateHP(shownHP = status.GetCurrentHP(), status.GetBaseHP());
        Share.Show(GameMaster.Instance.GetSummonHPRate(shownHP, status.GetBaseHP()), Lang.Notation.PercentFormat);
    }
}
