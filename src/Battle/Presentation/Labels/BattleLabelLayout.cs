namespace Fablemarch.Battle;

/// <summary>
/// Arranges all labels above a fight, such as damage numbers and speech, so that they cover neither faces nor each
/// other.
/// </summary>
public sealed partial class BattleLabelLayout : Component
{
    /// <summary>Length in interface units of the pointer below a label that points at the unit.</summary>
    public const float TailLength = 10;

    /// <summary>Seconds after which a further number of the same unit can replace a number.</summary>
    const float NumberSeconds = 0.4f;

    /// <summary>Largest number of words that are visible at one time.</summary>
    const int MostWords = 2;

    /// <summary>Largest number of skill names that are visible at one time.</summary>
    const int MostSkillNames = 2;

    /// <summary>Seconds for which a label must be visible so that the player can read it.</summary>
    const float ReadingSeconds = 0.5f;

    /// <summary>Number of visible skill names from which speech bubbles are hidden.</summary>
    const int NamesThatHideSpeech = 2;

    /// <summary>Speed at which all labels fade out for a close-up, per second.</summary>
    const float FadeSpeed = 4;

    /// <summary>
    /// Largest number of numbers and words that are visible at one time. In matches, they would cover the faces of ten
    /// heroes.
    /// </summary>
    static int MostLabels => BattleMode.Current.IsDuel ? 4 : 6;

    readonly List<Sign> shown = new(64);
    Interface screen = null!;
    float loudness = 1, loudnessOfCalls = 1; // Opacities of all labels, and of skill names.

    /// <summary>All visible labels, oldest first.</summary>
    public IReadOnlyList<Sign> Shown => shown;

    /// <summary>Area of the screen for labels, between the hero cards and the title bar.</summary>
    public Box Room => new(6, 136, screen.Size.X - 6, screen.Size.Y - 86);

    /// <summary>Part of the area for labels that other parts of the interface cover now.</summary>
    [NotCopied]
    public Box Taken { get; set; }

    /// <summary>Whether all labels are hidden, as during a close-up.</summary>
    [NotCopied]
    public bool IsHushed { get; set; }

    /// <summary>
    /// Whether the labels of the fight are hidden: during a close-up, while a story waits for the button of a chain
    /// attack, between two rounds of a defence, and after the battle.
    /// </summary>
    bool IsFightHushed => IsHushed || BattleContext.IsOver
        || BattleMode.Current.IsDefence && DefenceManager.Instance.IsBetweenRounds
        || BattleContext.IsOpen && BattleContext.Field.chainAttackManager.OrNull()?.IsOfferedByStory == true;

    /// <summary>
    /// Adds a label. Replaces an older word or skill name of the same unit, and removes the least important label if
    /// there are too many.
    /// </summary>
    public void Add(Sign sign)
    {
        foreach (var other in shown)
            if (other.Kind == sign.Kind && WholeOf(other.Unit) == WholeOf(sign.Unit) && IsReplaced(other, sign))
                other.Replace();
        shown.Add(sign);
        if (sign.Kind == Sign.Kinds.Call) LeaveOut(Sign.Kinds.Call, Sign.Kinds.Call, MostSkillNames);
        if (sign.Kind == Sign.Kinds.Word) LeaveOut(Sign.Kinds.Word, Sign.Kinds.Word, MostWords);
        if (sign.Kind < Sign.Kinds.Speech) LeaveOut(Sign.Kinds.Number, Sign.Kinds.Word, MostLabels);
    }

    /// <summary>Whether a label of a unit disappears when another one of its kind is shown at this unit.</summary>
    static bool IsReplaced(Sign older, Sign newer) => older.Kind switch
    {
        Sign.Kinds.Word or Sign.Kinds.Call => true,
        Sign.Kinds.Number when FindColossal(older.Unit!) != null =>
            IsDecisiveNumber(newer) && !IsDecisiveNumber(older),
        Sign.Kinds.Number => older.Weight <= newer.Weight && older.Age >= NumberSeconds,
        _ => false,
    };

    public void Remove(Sign sign) => shown.Remove(sign);

    /// <summary>Ends all numbers, words and skill names. Speech stays until its time is over.</summary>
    public void EndAll()
    {
        foreach (var sign in shown)
            if (sign.Kind != Sign.Kinds.Speech && sign.Unit.OrNull()?.Get<StageUnitStatus>() != null) sign.Replace();
    }

    /// <summary>Ends the words about a unit, because they no longer matter when it dies.</summary>
    public void EndWords(SceneObject unit)
    {
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Word && sign.Unit == unit) sign.Replace();
    }

    /// <summary>
    /// Whether the label is a word about a hero. Such words appear above the hero's card instead of at the unit.
    /// </summary>
    internal static bool IsAtCard(Sign sign) =>
        sign.Kind == Sign.Kinds.Word && BattleContext.Display!.GetCardPosition(sign.Unit!) != null;

    /// <summary>Whether a speech bubble of a unit can be read now.</summary>
    public bool IsSpeaking(SceneObject unit)
    {
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Speech && sign.Unit == unit && sign.IsRead) return true;
        return false;
    }

    /// <summary>
    /// Whether speech must be hidden, because a boss enters, its speaker is outside of the picture, a skill name or the
    /// number of a decisive hit covers it, or there are too many skill names. Hidden speech also stays hidden while any
    /// number is at its place. Actors of a story scene are only hushed by close-ups.
    /// </summary>
    /// <param name="isHidden">Whether the speech is hidden already.</param>
    public bool IsDrowned(Sign speech, bool isHidden)
    {
        bool isHushed = IsFightHushed || BattleContext.Controller is { isPlayingBossDirection: true };
        if (IsHushed || isHushed && speech.Unit.OrNull()?.Get<StageUnitStatus>() != null) return true;
        if (Loop.View.HasWindow && speech.Unit is { Destroyed: false } speaker)
        {
            float x = BattleContext.Camera.ToScreen(speaker.Transform.Position).X;
            if (x < 0 || x > screen.Size.X) return true;
        }
        var box = speech.Covers;
        int calls = 0;
        foreach (var other in shown)
        {
            if (!other.IsRead) continue;
            if (other.Kind == Sign.Kinds.Call && ++calls >= NamesThatHideSpeech) return true;
            bool isLoud = isHidden && other.Kind == Sign.Kinds.Number || IsDecisiveNumber(other);
            if (other.Kind != Sign.Kinds.Call && !isLoud) continue;
            if (!other.Covers.Cut(box).Empty) return true;
        }
        return false;
    }

    protected override void OnCreate() => screen = Interface.Get(Loop);

    protected override void OnLate()
    {
        foreach (var sign in shown) sign.Move();
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Speech) sign.Hush();
        FadeWhileHushed();
    }

    void FadeWhileHushed()
    {
        float alpha = Math.Clamp(loudness + (IsFightHushed ? -FadeSpeed : FadeSpeed) * Clock.RealDelta, 0, 1);
        // Skill names wait until the camera rests after the entrance of a boss.
        bool isMoving = BattleContext.IsOpen
            && (BattleContext.Clock.isBossTime || BattleContext.Camera.IsReturningFromBoss);
        float ofCalls = EffectMath.Approach(loudnessOfCalls, isMoving ? 0 : 1, FadeSpeed * Clock.RealDelta);
        if (alpha == loudness && ofCalls == loudnessOfCalls) return;
        (loudness, loudnessOfCalls) = (alpha, ofCalls);
        var field = BattleContext.Field;
        foreach (var ui in (ReadOnlySpan<SceneObject>)[field.BuffTextUI, field.DamageHealUI, field.SkillImageUI,
            field.SkillRangeUI, field.HeroHPUI])
            ui.Get<Group>()!.Alpha = alpha;
        field.SkillImageUI.Get<Group>()!.Alpha = MathF.Min(alpha, ofCalls);
    }

    /// <summary>Returns the super monster to which a part belongs. For other units, returns the unit itself.</summary>
    internal static SceneObject? WholeOf(SceneObject? unit) =>
        unit != null && unit.Get<PartsAnimationHandler>() is { core: { Destroyed: false } core } ? core : unit;

    /// <summary>
    /// Returns the super monster if the unit is one, or a part of one. Its damage numbers appear side by side above its
    /// head, because many heroes hit it at the same time. Null for other units.
    /// </summary>
    internal static SceneObject? FindColossal(SceneObject unit) =>
        WholeOf(unit) is { } whole && whole.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.SUPERMONSTER
            ? whole
            : null;

    /// <summary>
    /// Removes the least important label of the given kinds if there are more than allowed. Among equally important
    /// ones, removes the oldest. If the player hasn't had time to read that one, the new label is removed instead.
    /// </summary>
    void LeaveOut(Sign.Kinds first, Sign.Kinds last, int most)
    {
        int readable = 0;
        Sign? lightest = null;
        bool isFlash = false; // Whether the lightest label has just appeared.
        foreach (var sign in shown)
        {
            if (sign.Kind < first || sign.Kind > last || !sign.IsRead) continue;
            readable++;
            if (lightest != null && sign.Weight > lightest.Weight) continue;
            if (lightest != null && sign.Weight == lightest.Weight && !isFlash) continue;
            lightest = sign;
            isFlash = sign.Age is > 0 and < ReadingSeconds;
        }
        if (readable > most) lightest!.Replace();
    }

    /// <summary>
    /// Whether the number of a decisive hit on another unit has just appeared. A skill can hit all heroes at once, and
    /// the large stars behind such numbers would cover them.
    /// </summary>
    internal bool HasNewStar(SceneObject unit)
    {
        const float Seconds = 0.3f;
        foreach (var sign in shown)
            if (IsDecisiveNumber(sign) && sign.IsRead && sign.Unit != unit && sign.Age < Seconds) return true;
        return false;
    }

    static bool IsDecisiveNumber(Sign sign) =>
        sign.Kind == Sign.Kinds.Number && sign.Weight == Sign.MostWeight;
}
