using static Fablemarch.Battle.ConquestGameManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Button for a stage on the map of a conquest. Shows the stage's progress, and whether a party member calls the others
/// to attack it or asks for help there.
/// </summary>
public sealed class ConquestStage : Component
{
    /// <summary>
    /// Progress from which a stage is marked yellow or blue: for NORMAL and RANDOM stages (steps), for CONTROL stages
    /// (waves), and for stages with a single boss (life, in percent of health lost).
    /// </summary>
    static readonly (int Yellow, int Blue) steps = (3, 5), waves = (5, 10), life = (41, 81);

    /// <summary>
    /// Size (famous) and offset (inFrame) of a super monster's portrait within its diamond-shaped frame.
    /// </summary>
    static readonly Vector2 famous = new(38, 38), inFrame = new(0, -18);

    public int id { get; private set; }

    ConquestScript Script => ConquestScript.GET(id)!;

    public void init(int _id)
    {
        id = _id;
        Object.Part<Label>("Name/Label").Text = Script.name;
        ShowPlayers();
        if (Script.stage_kind == ConquestScript.StageKind.NAMED && Object.Part<Rect>("Icon") is var face)
            (face.Size, face.Offset) = (famous, inFrame);
        OnChangeStage();
    }

    /// <summary>Updates the picture, the progress and the calls of party members after the stage has changed.</summary>
    public void OnChangeStage()
    {
        if (ConquestGameManager.Instance.GetStageData(id) is not { } place) return;
        Object.Part<Image>("Icon").Sprite = IconOf(Script.stage_kind, place.named_id);
        setProgress(place.progress);
        var signal = place.IsComplete ? SignalKind.None : place.signal; // A completed stage needs no help.
        Object.Part("AttackSignal").Active = signal == SignalKind.Battle;
        Object.Part("HelpSignal").Active = signal == SignalKind.Help;
        if (signal == SignalKind.None) Object.Part("Caller").Active = false;
    }

    /// <summary>Shows one pawn for each party member whose most recent known fight was at this stage.</summary>
    public void ShowPlayers()
    {
        int there = ConquestPartyManager.Instance.UserList.Count(member =>
            ConquestGameManager.Instance.Records.FindLast(record => record.nickname == member.nickname)?.id == id);
        var pawns = Object.Part("Players").Children;
        for (int i = 0; i < pawns.Count; i++) pawns[i].Active = i < there;
    }

    /// <summary>Shows who has sent a signal for this stage.</summary>
    /// <param name="face">Portrait of the player who sent the signal. Null to show none.</param>
    public void ShowCaller(string? face)
    {
        Object.Part("Caller").Active = face != null
            && ConquestGameManager.Instance.GetStageData(id) is { IsComplete: false };
        Object.Part<Portrait>("Caller/Face").Figure = face ?? "";
    }

    /// <summary>Shows the stage's progress as a colour.</summary>
    public void setProgress(int progress)
    {
        var (yellow, blue) = Script.stage_kind switch
        {
            ConquestScript.StageKind.NORMAL or ConquestScript.StageKind.RANDOM => steps,
            ConquestScript.StageKind.CONTROL => waves,
            _ => life,
        };
        Object.Part<Image>("Progress").Color = Interface.Get(Loop).Palette[ColorName()];

        string ColorName()
        {
            if (progress == 0) return "night";
            if (progress < yellow) return "red";
            return progress < blue ? "amberL" : "blue";
        }
    }

    /// <summary>Returns the icon for a kind of stage.</summary>
    /// <param name="named">Unit ID of the super monster at a NAMED stage.</param>
    internal static Sprite? IconOf(ConquestScript.StageKind kind, int named) => Resources.Load<Sprite>(kind switch
    {
        ConquestScript.StageKind.NAMED when StageUnitScript.GET(named) is { } monster =>
            $"summon/{monster.template}_bt",
        _ => $"conquest/stage_{kind.ToString().ToLowerInvariant()}",
    });
}
