namespace Fablemarch.Battle;

/// <summary>A world stage is too long to be drawn at once: its ground is that of the section
/// where the camera is, with what is seen of its neighbours.</summary>
public sealed class StageSectionStreamer : Component
{
    const float SectionLength = 24;

    StageView ground = null!;
    string place = "";
    int shown = -1;

    /// <summary>Another stage in whose light it lies, such as "tombstone"; none for its own.</summary>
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

    /// <summary>While the loading screen is up, lest a frame of the battle wait for its ground.</summary>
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
