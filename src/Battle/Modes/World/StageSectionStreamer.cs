namespace Fablemarch.Battle;

/// <summary>
/// Shows the ground of a world stage section by section, because the whole stage is too large to be drawn at once.
/// </summary>
public sealed class StageSectionStreamer : Component
{
    StageView ground = null!;
    string place = "";
    int shown = -1;

    /// <summary>
    /// Name of the lighting in which the ground is drawn, such as "tombstone" for evening. Empty for the stage's
    /// default.
    /// </summary>
    public string Hour { get; set; } = "";

    protected override void OnFirstFrame()
    {
        ground = Object.Get<StageView>()!;
        place = ground.Stage!.Name.Split(':')[0];
        Start(LoadSections());
    }

    protected override void OnLate()
    {
        if (!BattleContext.IsOpen) return;
        int section = Math.Max(0, (int)MathF.Round(BattleContext.Camera.Transform.Position.X / Stage.SectionLength));
        if (section == shown) return;
        var next = Section(section);
        // The former section stays visible until the next one can be drawn.
        if (shown >= 0 && next != null && !Loop.Meshes.Prepare(next)) return;
        shown = section;
        ground.Stage = next;
        Transform.Position = Transform.Position with { X = (section + 0.5f) * Stage.SectionLength };
        if (section + 1 < BattleContext.MapSettings.stage?.ES && Section(section + 1) is { } later)
            Loop.Meshes.Prepare(later);
    }

    /// <summary>Coroutine that loads the ground of all sections during the loading screen.</summary>
    IEnumerator<Wait> LoadSections()
    {
        yield return Wait.Until(() =>
            BattleContext.IsOpen && BattleContext.MapSettings is { Destroyed: false, stage: not null });
        var map = BattleContext.MapSettings.stage!;
        for (int section = map.SS - 1; section < map.ES; section++)
        {
            Section(section);
            yield return Wait.Frame;
        }
    }

    /// <summary>Loads a section of the stage.</summary>
    Stage? Section(int section) =>
        Loop.Assets.Load<Stage>(Hour == "" ? $"{place}:{section + 1}" : $"{place}:{section + 1}@{Hour}");
}
