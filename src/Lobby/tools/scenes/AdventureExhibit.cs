namespace Fablemarch.Lobby;

/// <summary>What a player does between the login and the square: he marches on.</summary>
public sealed class AdventureExhibit : Exhibit
{
    public override string About => "your own march: the next battle, and all that it brings is yours: stage=2";

    public override float Moment => 12;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => Visitor.Enter(() => March(settings));

    /// <summary>To the first tale that is not told to its end.</summary>
    static void March(Settings settings)
    {
        var stages = StageDataScript.GET_LIST();
        int next = (stages.FirstOrDefault(stage => !UserData.Instance.IsCompletedStage(stage.ID)) ?? stages[^1]).ID;
        GameMaster.Instance.SetSelectedStage((int)settings.Number("stage", next));
        GameMaster.Instance.SceneToWorldWithQuestion();
    }
}
