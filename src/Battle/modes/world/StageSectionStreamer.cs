namespace Fablemarch.Battle;

/// <summary>
/// Loads the ground of a world stage section by section, because the whole stage is too large to be drawn at once. The ground of a section includes
/// the visible part of its neighbours.
/// </summary>
public sealed class StageSectionStreamer : Component
{
    const float SectionLength = 24;

    StageView ground = null!;
    string place = "";
    int shown = -1;

    /// <summary>Name of the light in which the ground is drawn, such as "tombstone". Empty for the stage's own.</summary>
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
        int section = Math.Max(0, (int)MathF.Round(BattleContext.Camera.Transform.Position.X / SectionLength));
        if (section == shown) return;
        shown = section;
        ground.Stage = Section(section);
        Transform.Position = Transform.Position with { X = (section + 0.5f) * SectionLength };
    }

    /// <summary>Loads all sections during the loading screen, so that no frame of the battle waits for them.</summary>
    IEnumerator<Wait> LoadSections()
    {
        yield return Wait.Until(() => BattleContext.IsOpen && BattleContext.MapSettings is { Destroyed: false, stage: not null });
        var map = BattleContext.MapSettings.stage!;
        for (int section = map.SS - 1; section < map.ES; section++)
        {
            Section(section);
            yield return Wait.Frame;
        }
    }

    Stage? Section(int section) => Loop.Assets.Load<Stage>(Hour == "" ? $"{place}:{section + 1}" : $"{place}:{section + 1}@{Hour}");
}
