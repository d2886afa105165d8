/*
 * Shows the talk box of the lessons on an otherwise idle battlefield. Open creates the box below
 * the field's stageEvent object and starts Talk on the field, which shows the lines in turn and
 * then opens the panel with the spotlight.
 */
namespace Fablemarch.Tools;

public sealed class TalkExhibit : Exhibit
{
    /// <summary>Seconds for typing and reading one line of a dialogue.</summary>
    const float LineSeconds = 5;

    public override string About => "the texts of the first lessons, then the spotlight on a place of the battlefield";

    public override float Moment => 4;

    public override void Open(Loop loop, Settings settings)
    {
        var field = new TestBattle(loop).Field;
        field.battleManager!.Object.Get<Canvas>()!.Enabled = false; // Nobody fights, so it would show five empty slots.
        field.Start(Talk(Resources.Load<SceneObject>("TalkEvent")!.Copy(field.stageEvent!.Object).Get<TalkEvent>()!));
    }

    static IEnumerator<Wait> Talk(TalkEvent box)
    {
        box.SetKind(TalkEvent.KIND.TUTORIAL);
        // Steps without a description are left out before counting, so three lines with text
        // appear if the list has that many.
        foreach (var step in TutorialScript.GET_LIST().Where(step => step.description != "").Take(3))
        {
            box.StartTalk(step.character_left, step.character_right, (int)step.character_left_alpha,
                (int)step.character_right_alpha, step.character_left_name, step.character_right_name,
                step.description_type, step.description);
            // The time alone brings up the next line; no tap is needed.
            yield return Wait.Seconds(LineSeconds);
        }
        box.clear();
        box.OpenAlphaPanel();
    }
}
