namespace Fablemarch.Game;

/// <summary>A skill as a card: what it does, and under a dark cover how much charge is still missing.</summary>
public sealed class SkillPanel : Component
{
    const float CoverTime = 0.5f;

    float from, to, t = 1;

    /// <summary>Round the card; a passive skill has another one.</summary>
    public Image? Frame { get; set; }

    public Sprite? Active { get; set; }
    public Sprite? Passive { get; set; }

    /// <summary>What its first buff does.</summary>
    public Image? BuffOrder0 { get; set; }

    /// <summary>Tinted by what a further buff does.</summary>
    public Image? BuffOrder1 { get; set; }

    /// <inheritdoc cref="BuffOrder1"/>
    public Image? BuffOrder2 { get; set; }

    /// <summary>The charge cover.</summary>
    public Image? BlackPanel { get; set; }

    public SceneObject? Lock { get; set; }

    /// <summary>Round a skill that is ready.</summary>
    public SceneObject? Effects { get; set; }

    /// <summary>By <see cref="BuffScript.DIVISION"/>.</summary>
    public Sprite[] Divisions { get; set; } = [];

    /// <inheritdoc cref="Divisions"/>
    public Color[] DivisionColors { get; set; } = [];

    /// <summary>By division, where the whole card takes its colour: in a fight it must be known from the corner of an eye.</summary>
    public Color[] FrameColors { get; set; } = [];

    /// <summary>How much charge the skill takes.</summary>
    [NotCopied]
    public int maxBattlePoint { get; set; }

    public bool IsReady => Effects!.Active;

    bool IsCovered => BlackPanel!.Object.ActiveInScene;

    /// <param name="withBattlePoint">Whether its charge shows.</param>
    public void SetData(HeroSkill skill, bool withBattlePoint)
    {
        Frame!.Sprite = skill.isActiveSkill() ? Active : Passive;
        var (main, second, third) = skill.MyBuff != null ? (skill.MyBuff, skill.Buff1, skill.Buff2) : (skill.Buff1, skill.Buff2, null);
        var division = main?.Division ?? BuffScript.DIVISION.NONE;
        if (division == BuffScript.DIVISION.NONE && skill.Damage > 0) division = BuffScript.DIVISION.ATTACK;
        BuffOrder0!.Sprite = Divisions[(int)division];
        if (FrameColors.Length > 0) Frame.Color = FrameColors[(int)division];
        BuffOrder1!.Color = ColorOf(second);
        BuffOrder2!.Color = ColorOf(third);
        BlackPanel!.Object.Active = withBattlePoint;
        maxBattlePoint = skill.BattlePoint;
    }

    public void SetDisable() => Cover(true, isLocked: false);

    public void SetEnable() => Cover(false, isLocked: false);

    public void SetLock() => Cover(true, isLocked: true);

    public void SetUnlock() => Cover(false, isLocked: false);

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
        if (Object.ActiveInScene) (from, to, t) = (BlackPanel!.Amount, 1 - (float)points / maxBattlePoint, 0);
    }

    /// <summary>Its hero has fallen.</summary>
    public void SetBlackAndWhite()
    {
        SetGrey(true);
        Effects!.Active = BlackPanel!.Object.Active = false;
    }

    /// <summary>Its hero is back; his next charge settles the cover.</summary>
    public void SetNormal()
    {
        SetGrey(false);
        BlackPanel!.Object.Active = true;
    }

    protected override void OnFrame()
    {
        if (t >= 1) return;
        t = MathF.Min(1, t + Clock.Delta / CoverTime);
        BlackPanel!.Amount = from + (to - from) * t;
    }

    Color ColorOf(BuffScript? buff) => buff == null ? Color.None : DivisionColors[(int)buff.Division];

    void Cover(bool isCovered, bool isLocked)
    {
        (BlackPanel!.Object.Active, Lock!.Active) = (isCovered, isLocked);
        // What nobody has learnt yet is no news.
        foreach (var icon in (ReadOnlySpan<Image>)[BuffOrder0!, BuffOrder1!, BuffOrder2!]) icon.Object.Active = !isLocked;
    }

    void SetGrey(bool isGrey)
    {
        foreach (var image in (ReadOnlySpan<Image>)[Frame!, BuffOrder0!, BuffOrder1!, BuffOrder2!]) image.Grey = isGrey;
        Lock!.Get<Image>()!.Grey = isGrey;
    }
}
