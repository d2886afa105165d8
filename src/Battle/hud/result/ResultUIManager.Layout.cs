namespace Fablemarch.Battle;

// What the template brings.
public sealed partial class ResultUIManager
{
    /// <summary>Seconds before each hero appears.</summary>
    public float UnitsAnimationTime { get; set; } = 0.06f;

    /// <summary>The boss of the stage, whose face is on the button to fight again.</summary>
    public string bossTemplateName { get; set; } = "";

    public Sprite? winSprite { get; set; }

    public Sprite? loseSprite { get; set; }

    /// <summary>For a defence that was not held to the last round.</summary>
    public Sprite? completeSprite { get; set; }

    public Image resultImage { get; set; } = null!;

    public Label resultWord { get; set; } = null!;

    public Label resultTitle { get; set; } = null!;

    public SceneObject resultWinEffect { get; set; } = null!;

    public SceneObject resultDefeatEffect { get; set; } = null!;

    /// <summary>Whoever struck hardest, and whoever stood it best, cheer beside the page.</summary>
    public List<Portrait> winners { get; set; } = [];

    public SceneObject unitPanel { get; set; } = null!;

    public List<ResultUnit> units { get; set; } = [];

    public ResultRewards RewardsPanel { get; set; } = null!;

    public SceneObject DefeatPanel { get; set; } = null!;

    /// <summary>What even a lost battle brings.</summary>
    public Label defeatGold { get; set; } = null!;

    public SceneObject DecryptionPanel { get; set; } = null!;

    public ModPanel DecryptionMod { get; set; } = null!;

    public SceneObject GradePanel { get; set; } = null!;

    public Image Grade { get; set; } = null!;

    public Image BeforeGrade { get; set; } = null!;

    /// <summary>Takes all touches until whoever explains it does.</summary>
    public SceneObject TutorialMask { get; set; } = null!;

    /// <summary>Takes all touches until the page is complete.</summary>
    public SceneObject Unfinished { get; set; } = null!;

    public SceneObject toGuideButton { get; set; } = null!;

    public Button startButton { get; set; } = null!;

    public Image startButtonIconImage { get; set; } = null!;

    public Image startButtonFaceImage { get; set; } = null!;

    /// <summary>The same page once more, where the start button leads elsewhere.</summary>
    public SceneObject repeatButton { get; set; } = null!;

    public Button exitButton { get; set; } = null!;

    public Button homeButton { get; set; } = null!;

    public Button occupyButton { get; set; } = null!;

    public Button batteryModButton { get; set; } = null!;

    public Label autoRetryText { get; set; } = null!;
}
