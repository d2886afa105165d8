namespace Fablemarch.Battle;

// Properties that the template sets.
public sealed partial class ResultUIManager
{
    /// <summary>Seconds between the appearances of two heroes.</summary>
    public float UnitsAnimationTime { get; set; } = 0.06f;

    /// <summary>
    /// Name of the template object for the stage's boss, whose face is shown on the button to fight again.
    /// </summary>
    public string bossTemplateName { get; set; } = "";

    public Sprite? winSprite { get; set; }

    public Sprite? loseSprite { get; set; }

    /// <summary>Picture shown for a defence that has ended before its last round.</summary>
    public Sprite? completeSprite { get; set; }

    public Image resultImage { get; set; } = null!;

    public Label resultWord { get; set; } = null!;

    public Label resultTitle { get; set; } = null!;

    public SceneObject resultWinEffect { get; set; } = null!;

    public SceneObject resultDefeatEffect { get; set; } = null!;

    /// <summary>
    /// Portraits of the cheering heroes beside the page. The first is the one who dealt the most damage, the second the
    /// one who took the most.
    /// </summary>
    public List<Portrait> winners { get; set; } = [];

    public SceneObject unitPanel { get; set; } = null!;

    public List<ResultUnit> units { get; set; } = [];

    public ResultRewards RewardsPanel { get; set; } = null!;

    public SceneObject DefeatPanel { get; set; } = null!;

    public DefeatGains defeatGains { get; set; } = null!;

    public SceneObject DecryptionPanel { get; set; } = null!;

    public ModPanel DecryptionMod { get; set; } = null!;

    public SceneObject GradePanel { get; set; } = null!;

    public Image Grade { get; set; } = null!;

    public Image BeforeGrade { get; set; } = null!;

    /// <summary>Invisible panel that blocks all touches until the tutorial handles them.</summary>
    public SceneObject TutorialMask { get; set; } = null!;

    /// <summary>Invisible panel that blocks all touches until the page has appeared completely.</summary>
    public SceneObject Unfinished { get; set; } = null!;

    public SceneObject toGuideButton { get; set; } = null!;

    public Button startButton { get; set; } = null!;

    public Image startButtonIconImage { get; set; } = null!;

    public Image startButtonFaceImage { get; set; } = null!;

    /// <summary>Button that repeats the same sub-stage. Shown if the start button leads to another battle.</summary>
    public SceneObject repeatButton { get; set; } = null!;

    public Button exitButton { get; set; } = null!;

    public Button homeButton { get; set; } = null!;

    public Button occupyButton { get; set; } = null!;

    public Button batteryModButton { get; set; } = null!;

    public Label autoRetryText { get; set; } = null!;
}
