namespace Fablemarch.Battle;

/// <summary>
/// Moments at the end of a battle, in their order. Some are left out, such as <see cref="Speech"/> if no boss gets up.
/// </summary>
enum EndingPhase
{
    Fight,

    /// <summary>
    /// The last hero falls beside the winner. The battle isn't lost until the hero lies there. Left out without a
    /// window.
    /// </summary>
    LastHero,

    /// <summary>The battle is over. The last enemy falls, or the last hero lies there.</summary>
    Fall,

    /// <summary>The heroes run to their places beside the fallen boss, or into a row.</summary>
    Gathering,

    /// <summary>The boss has got up to speak in the last story scene.</summary>
    Speech,

    /// <summary>The heroes have won. They complete their row, and cheer until the field is left.</summary>
    Cheering,
}

/// <summary>The end of a battle: its present moment, and the boss that the pictures of the end show.</summary>
sealed class BattleEnding(StagePlayController controller)
{
    /// <summary>Present moment of the battle's end.</summary>
    public EndingPhase Phase { get; private set; }

    /// <summary>
    /// The boss that died most recently in this section, or the last enemy of the battle if no boss of a tale lies
    /// there. Its body lies beside the heroes while they cheer, and stays until the result page covers it. The body is
    /// removed as soon as this property no longer refers to it, for example because the boss gets up to speak. Always
    /// null without a window.
    /// </summary>
    [NullIfDestroyed] public SceneObject? Boss { get => field.OrNull(); set; }

    /// <summary>
    /// The lesser boss that has died in this section before the last enemy, if no boss of a tale lies there. It lies
    /// beside the last enemy while the heroes cheer. Always null without a window.
    /// </summary>
    [NullIfDestroyed] public SceneObject? LesserBoss { get => field.OrNull(); set; }

    /// <summary>
    /// Actors who have got up in the last story scene in place of the fallen boss: the boss itself, or a small person
    /// who was the giant, and who joins them. They stay between the heroes for the picture of the victory.
    /// </summary>
    public List<SceneObject> Guests { get; } = [];

    /// <summary>
    /// Heroes and allies who cheer under the banner until the result page covers them. Always empty without a window.
    /// </summary>
    public List<SceneObject> Winners { get; } = [];

    /// <summary>
    /// Height of the picture that the winner needs for cheering beside the last hero. 0 if there is no such picture.
    /// </summary>
    public float VictorHeight { get; set; }

    /// <summary>
    /// The enemy who stands for all winners in the pictures of a defeat. Null as long as none is chosen.
    /// </summary>
    [NullIfDestroyed] public SceneObject? Victor { get => field.OrNull(); set; }

    /// <summary>Other enemies who cheer with the victor behind the defeated heroes.</summary>
    public List<SceneObject> Friends { get; } = [];

    /// <summary>
    /// The hero who has fallen last in a lost battle, beside whom the victor is drawn. Null if none is shown.
    /// </summary>
    [NullIfDestroyed] public SceneObject? LastHero { get => field.OrNull(); private set; }

    /// <summary>
    /// Place beside the last hero at which the victor is drawn until the battle is over. Null if the victor stays where
    /// it is.
    /// </summary>
    public Vector3? VictorPlace { get; set; }

    /// <summary>
    /// Distance to the right of this place at which the victor is drawn while its blow touches the hero.
    /// </summary>
    public float VictorStep { get; set; }

    /// <summary>
    /// Whether the last hero of one side of a match has fallen, and all heroes stand where they are drawn, see
    /// <see cref="MatchSpacing"/>.
    /// </summary>
    public bool IsMatchDecided { get; set; }

    /// <summary>Places to which the heroes run, or at which they have arrived, when they gather.</summary>
    public Dictionary<SceneObject, Vector3> Places { get; } = [];

    /// <summary>Whether the heroes have begun to run to their places beside the fallen boss, or into a row.</summary>
    public bool HaveGathered => Phase >= EndingPhase.Gathering;

    /// <summary>Those whom the picture of the victory shows between the heroes.</summary>
    public List<SceneObject> Centre
    {
        get
        {
            List<SceneObject> centre = [.. Guests];
            if (Boss is { } boss) centre.Insert(0, boss);
            if (LesserBoss is { } lesser) centre.Add(lesser);
            return centre;
        }
    }

    /// <summary>
    /// The fallen boss, if no other boss can follow. Its last monsters may still fight. Null if there is none.
    /// </summary>
    [NullIfDestroyed] public SceneObject? LastBoss => controller.isOver || controller.IsLastBossDown ? Boss : null;

    /// <summary>The visible body of the last boss. Null if there is none.</summary>
    [NullIfDestroyed] public Figure? LastBody => LastBoss?.Get<Figure>() is { Enabled: true } figure ? figure : null;

    /// <summary>
    /// The body of the last boss, which must stay visible while the heroes fight its last monsters, and until they
    /// gather around it. Null if there is none.
    /// </summary>
    [NullIfDestroyed] public Figure? BodyOnView => HaveGathered ? null : LastBody;

    /// <summary>Whether the results of a chain attack cover the field, during the fight or at its end.</summary>
    public static bool IsBehindChainResults => BattleContext.Display?.IsChainAttackResultShown == true;

    /// <summary>Starts the picture of the last hero who falls.</summary>
    public void ShowLastHero(SceneObject hero) => (LastHero, Phase) = (hero, EndingPhase.LastHero);

    /// <summary>Starts the end of the battle, or returns to the fight.</summary>
    public void SetOver(bool isOver)
    {
        if (isOver != Phase >= EndingPhase.Fall) Phase = isOver ? EndingPhase.Fall : EndingPhase.Fight;
    }

    /// <summary>Moves on to a later moment. Does nothing if it has passed, or if the battle isn't over.</summary>
    public void MoveOn(EndingPhase phase)
    {
        if (Phase >= EndingPhase.Fall && Phase < phase) Phase = phase;
    }
}
