namespace Fablemarch.Battle;

public sealed partial class ActorFxEvent
{
    static readonly Color heroHit = new(255, 248, 226), monsterHit = new(240, 74, 48), red = new(255, 0, 0),
        yellow = new(255, 153, 0);

    readonly PooledCoroutine<(Color, float)> flashing;
    readonly PooledCoroutine<Color> blinking;
    Coroutine? flash, coSetHPBlinkShader;
    double flashed = double.MinValue;

    public ActorFxEvent()
    {
        flashing = new(Flash);
        blinking = new(Blink);
    }

    [FixedName] public void SetShader() => ReturnShader();

    /// <summary>Resets the unit's colour after a flash, such as that of a hit.</summary>
    public void ReturnShader() => Paint(Color.None);

    /// <summary>Ends the flash of the last hit. The next one may follow at once.</summary>
    public void EndFlash()
    {
        flash?.Stop();
        flashed = double.MinValue;
        ReturnShader();
    }

    /// <summary>Lets the figure flash after a hit.</summary>
    /// <param name="isHero">Whether the attacker is a hero.</param>
    /// <param name="color">Colour of the attacker's skill. Null for the usual one.</param>
    /// <param name="isStrong">Whether the hit is that of a skill. Others make the figure flash weakly.</param>
    public void SetDamageShader(bool isHero, Color? color = null, bool isStrong = true)
    {
        // Least real seconds between two flashes. Without them, a unit hit by five others at once would stay white.
        const float FlashInterval = 0.4f;
        if (!Object.ActiveInScene || Clock.RealNow < flashed + FlashInterval) return;
        flashed = Clock.RealNow;
        flash?.Stop();
        // The player should see the faces of heroes and bosses.
        float bright = isHero ? 0.8f : 0.55f;
        if (IsGreat) bright = isHero ? 0.27f : 0.55f;
        if (!isStrong) bright /= 2;
        var usual = isHero ? heroHit : monsterHit;
        flash = Start(flashing.With((color?.Towards(usual, 0.5f) ?? usual, bright)));
    }

    /// <summary>Colours a part of a super monster according to the health that the part has left.</summary>
    public void SetHPShader(int cur, int max)
    {
        const float TintOpacity = 0.17f; // Opacity of the yellow or red colour on a damaged part.
        float ratio = (float)cur / max;
        if (ratio > 0.7f) return;
        coSetHPBlinkShader?.Stop();
        coSetHPBlinkShader = null;
        var color = ratio switch { <= 0 => Color.None, <= 0.3f => red, _ => yellow };
        Paint(color.Fade(TintOpacity));
        if (ratio is > 0 and <= 0.1f or > 0.3f and <= 0.5f && Object.ActiveInScene)
            coSetHPBlinkShader = Start(blinking.With(color));
    }

    /// <summary>
    /// Whether the unit is a boss or a super monster. Such large units flash more weakly when they are hit.
    /// </summary>
    bool IsGreat => Object.Get<StageUnitStatus>()?.getUnit() is { } unit
        && (unit.IsBossTypeHPGauge() || unit.kind is Unit.KIND.SUPERMONSTER or Unit.KIND.SUPERMONSTER_PARTS);

    IEnumerable<Wait> Flash(CoroutineArguments<(Color, float)> arguments)
    {
        const float FullSeconds = 0.06f; // Real seconds for which the flash has its full brightness.
        const float FlashSeconds = 0.15f; // Real seconds for the whole flash. After FullSeconds, it fades.
        var (color, bright) = arguments.Value;
        // Real time: the last blow slows the battle down, but shouldn't leave the unit white for a second.
        for (float passed = 0; passed < FlashSeconds; passed += Clock.RealDelta)
        {
            float left = 1 - (passed - FullSeconds) / (FlashSeconds - FullSeconds);
            Paint(color.Fade(passed < FullSeconds ? bright : bright / 2 * left));
            yield return Wait.Frame;
        }
        ReturnShader();
    }

    IEnumerable<Wait> Blink(CoroutineArguments<Color> color)
    {
        for (float passed = 0; ; passed += Clock.Delta)
        {
            Paint(color.Value.Fade(0.5f * (1 - MathF.Abs(passed * 2 % 2 - 1))));
            yield return Wait.Frame;
        }
    }

    void Paint(Color color)
    {
        if (Object.Get<PartsAnimationHandler>() is { core: { Destroyed: false } core } part
            && core.Get<Figure>() is { Model: { } model } monster)
        {
            if (part.partsIndex + 1 < model.Pieces.Length && model.Pieces[part.partsIndex + 1].Name is var piece)
                monster.Paint(piece, monster.MaterialOf(piece) with { Flash = color });
            return;
        }
        foreach (var figure in charRenderer) figure.Material = figure.Material with { Flash = color };
    }
}
