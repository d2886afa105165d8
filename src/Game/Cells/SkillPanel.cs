namespace Fablemarch.Game;

/// <summary>
/// Card that shows a skill of a hero. Its colours tell what the skill does, and a dark cover shows how much charge is
/// missing until it can be used.
/// </summary>
public sealed class SkillPanel : Component
{
    // Seconds until the dark cover has moved to its new height, after the hero has gained or spent battle points.
    const float CoverSeconds = 0.5f;

    float from, to, t = 1;

    /// <summary>Frame image of the card. Active and passive skills have different frames.</summary>
    public Image? Frame { get; set; }

    public Sprite? Active { get; set; }
    public Sprite? Passive { get; set; }

    /// <summary>Icon for the effect of the skill's first buff.</summary>
    public Image? BuffOrder0 { get; set; }

    /// <summary>
    /// Image whose colour stands for the effect of the skill's second buff. The image for the third is BuffOrder2.
    /// </summary>
    public Image? BuffOrder1 { get; set; }

    /// <inheritdoc cref="BuffOrder1"/>
    public Image? BuffOrder2 { get; set; }

    /// <summary>Dark cover over the card. It shrinks while the skill is charged.</summary>
    public Image? BlackPanel { get; set; }

    public SceneObject? Lock { get; set; }

    /// <summary>Visual effect that is shown while the skill is ready to use.</summary>
    public SceneObject? Effects { get; set; }

    /// <summary>Icon sprites by <see cref="BuffScript.DIVISION"/>, the kind of a buff.</summary>
    public Sprite[] Divisions { get; set; } = [];

    /// <inheritdoc cref="Divisions"/>
    public Color[] DivisionColors { get; set; } = [];

    /// <summary>
    /// Frame colours by the division (kind) of the skill's main buff; empty if the frame keeps its colour.
    /// </summary>
    public Color[] FrameColors { get; set; } = [];

    /// <summary>Charge at which the skill is ready to use.</summary>
    [NotCopied]
    public int maxBattlePoint { get; set; }

    public bool IsReady => Effects!.Active;

    bool IsCovered => BlackPanel!.Object.ActiveInScene;

    /// <summary>Shows a skill with the icons of its buffs.</summary>
    /// <param name="withBattlePoint">Whether the charge is shown.</param>
    public void SetData(HeroSkill skill, bool withBattlePoint)
    {
        Frame!.Sprite = skill.isActiveSkill() ? Active : Passive;
        var (main, second, third) = skill.MyBuff != null
            ? (skill.MyBuff, skill.Buff1, skill.Buff2)
            : (skill.Buff1, skill.Buff2, null);
        var division = main?.Division ?? BuffScript.DIVISION.NONE;
        if (division == BuffScript.DIVISION.NONE && skill.Damage > 0) division = BuffScript.DIVISION.ATTACK;
        BuffOrder0!.Sprite = Divisions[(int)division];
        if (FrameColors.Length > 0) Frame.Color = FrameColors[(int)division];
        BuffOrder1!.Color = ColorOf(second);
        BuffOrder2!.Color = ColorOf(third);
        BlackPanel!.Object.Active = withBattlePoint;
        maxBattlePoint = skill.BattlePoint;
    }

    public void SetDisable() => ShowCover(true, isLocked: false);

    public void SetEnable() => ShowCover(false, isLocked: false);

    public void SetLock() => ShowCover(true, isLocked: true);

    public void SetUnlock() => ShowCover(false, isLocked: false);

    public void SetMaxBattlePoint(int maximum) => maxBattlePoint = maximum;

    public void SetBattlePoint(int points)
    {
        if (points >= maxBattlePoint)
        {
            if (!IsCovered) return;
            Effects!.Active = true;
            SetEnable();
            return;
        }
        if (!IsCovered)
        {
            Effects!.Active = false;
            SetDisable();
        }
        if (Object.ActiveInScene)
        {
            from = BlackPanel!.Amount;
            to = 1 - (float)points / maxBattlePoint;
            t = 0;
        }
    }

    /// <summary>Greys the card out, because its hero has fallen in battle.</summary>
    public void SetBlackAndWhite()
    {
        SetGrey(true);
        Effects!.Active = BlackPanel!.Object.Active = false;
    }

    /// <summary>
    /// Shows the card in colour again, because its hero has been revived. The dark cover is updated with the hero's
    /// next charge.
    /// </summary>
    public void SetNormal()
    {
        SetGrey(false);
        BlackPanel!.Object.Active = true;
    }

    protected override void OnFrame()
    {
        if (t >= 1) return;
        t = MathF.Min(1, t + Clock.Delta / CoverSeconds);
        BlackPanel!.Amount = from + (to - from) * t;
    }

    Color ColorOf(BuffScript? buff) => buff == null ? Color.None : DivisionColors[(int)buff.Division];

    void ShowCover(bool isCovered, bool isLocked)
    {
        (BlackPanel!.Object.Active, Lock!.Active) = (isCovered, isLocked);
        // A skill that the hero has not learnt yet shows no icons.
        foreach (var icon in (ReadOnlySpan<Image>)[BuffOrder0!, BuffOrder1!, BuffOrder2!])
            icon.Object.Active = !isLocked;
    }

    void SetGrey(bool isGrey)
    {
        foreach (var image in (ReadOnlySpan<Image>)[Frame!, BuffOrder0!, BuffOrder1!, BuffOrder2!]) image.Grey = isGrey;
        Lock!.Get<Image>()!.Grey = isGrey;
    }
}
