namespace Fablemarch.Battle;

// Speed of the game.
public sealed partial class GameTimeManager
{
    public enum TIME_TYPE
    {
        DEFAULT = 0,
        PAUSE = 1,
        DEATH = 2,
        CHAIN_ATTACK = 3,
        BOSS_TIME = 4,
        INTERACTION = 5,
    }

    /// <summary>Normal speed of the game's clock.</summary>
    public const float DEFAULT_VALUE = 1;
    /// <summary>Speed of the game's clock during a pause, relative to the normal speed.</summary>
    public const float PAUSE_VALUE = 0;
    /// <summary>
    /// Speed of the game's clock when a death or a boss is shown in slow motion, relative to the normal speed.
    /// </summary>
    public const float DEATH_VALUE = 0.05f;
    /// <summary>Speed of the game's clock during a chain attack, relative to the normal speed.</summary>
    public const float CHAIN_VALUE = 0.001f;
    /// <summary>Not used. Scenes of a boss have the speed <see cref="DEATH_VALUE"/>.</summary>
    public const float BOSS_TIME_VALUE = 0.05f;
    /// <summary>
    /// Speed of the game's clock while the player chooses an interaction object, relative to the normal speed.
    /// </summary>
    public const float INTERACTION_VALUE = 0.66f;

    bool isLeft;

    public bool isPause { get; private set; }

    public bool isDeath { get; private set; }

    public bool isChain { get; private set; }

    public bool isBossTime { get; private set; }

    public bool isInteraction { get; private set; }

    public void SetTimeType(TIME_TYPE type, bool on)
    {
        switch (type)
        {
            case TIME_TYPE.PAUSE: isPause = on; break;
            case TIME_TYPE.DEATH: isDeath = on; break;
            case TIME_TYPE.CHAIN_ATTACK: isChain = on; break;
            case TIME_TYPE.BOSS_TIME: isBossTime = on; break;
            case TIME_TYPE.INTERACTION: isInteraction = on; break;
        }
        SetTimeScale();
    }

    /// <summary>
    /// Applies the speed of the battle to the game's clock. The game stands still while the player is asked whether to
    /// quit it.
    /// </summary>
    public void SetTimeScale()
    {
        if (!isLeft) Clock.Scale = FindTimeScale();
    }

    float FindTimeScale()
    {
        if (isPause || GameEnd.IsAsked) return PAUSE_VALUE;
        if (isChain) return CHAIN_VALUE;
        if (isDeath || isBossTime) return DEATH_VALUE;
        return isInteraction ? INTERACTION_VALUE : DEFAULT_VALUE;
    }

    /// <summary>Stops this battle from changing the speed of the game. Called when another scene is loaded.</summary>
    public void Leave()
    {
        isLeft = true;
        Clock.LeastShownSpeed = 0;
        SetDefaultTimeScale();
    }

    public bool IsDefaultTimeScale() => !(isPause || isDeath || isChain || isBossTime || isInteraction);

    public void SetDefaultTimeScale() => Clock.Scale = DEFAULT_VALUE;

    /// <summary>Ends slow motion, for example before the heroes walk on. A pause and a question go on.</summary>
    public void SetDefaultTimeScaleForBattle()
    {
        if (FindTimeScale() > PAUSE_VALUE) SetDefaultTimeScale();
    }

    public float GetTimeScale() => Clock.Scale;

    public static float GetChaindTimeScale() => CHAIN_VALUE;

    [FixedName] public bool GetChainTimeScaleOn() => isChain;

    /// <summary>
    /// Seconds by which animations advance in this frame that go on during a chain attack and a pause. These two don't
    /// slow them down, but all other kinds of slow motion do.
    /// </summary>
    public float GetUnscaledDeltaTime()
    {
        if (isChain) return Clock.Delta * (1 / CHAIN_VALUE);
        return isPause ? Clock.RealDelta : Clock.Delta;
    }

    /// <summary>Shows a death in slow motion.</summary>
    /// <param name="t">Duration in game time, in seconds.</param>
    public void playSlowCamera(float t)
    {
        Start(Slow());

        IEnumerator<Wait> Slow()
        {
            SetTimeType(TIME_TYPE.DEATH, true);
            yield return Wait.Seconds(t);
            SetTimeType(TIME_TYPE.DEATH, false);
        }
    }

    protected override void OnShow() => isPause = isDeath = isChain = isBossTime = isInteraction = false;
}
