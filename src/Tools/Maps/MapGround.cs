namespace Fablemarch.Tools;

/// <summary>
/// Shows the ground of a battle in the map tool. Only the visible part of the battle's scene is copied, so that no
/// battle starts.
/// </summary>
public sealed class MapGround(SceneObject place)
{
    readonly Loop loop = place.Loop;
    SceneObject? shown;

    /// <summary>Names of all scenes that have a ground.</summary>
    public static IReadOnlyList<string> Scenes(Loop loop) =>
    [
        .. from file in loop.Assets.Files.In("scenes")
           let name = file[..^".xml".Length]
           where HasGround(loop, name)
           orderby name.Length, name
           select name,
    ];

    static bool HasGround(Loop loop, string scene)
    {
        if (scene is "battle" or "TutorialFlow" or "showroom") return false;
        return loop.Assets.Text($"scenes/{scene}.xml")!.Contains("use=\"scenes/battle\"", StringComparison.Ordinal);
    }

    /// <summary>Shows the ground of a scene. Returns false if there is none.</summary>
    /// <param name="section">Section of a stage, from 1. Other scenes have only one.</param>
    /// <param name="map">Name of the map. Each monster of the summon mode has a ground of its own.</param>
    /// <returns>False if there is no such ground. The old one then stays.</returns>
    public bool Show(string scene, int section, string map = "")
    {
        if (scene == "") // A formation belongs to no place.
        {
            if (shown != null) shown.DestroyNow();
            return true;
        }
        if (loop.Assets.Load<SceneObject>($"scenes/{scene}") is not { } template
            || GroundOf(template, map) is not { } ground)
        {
            return false;
        }
        var view = new SceneObject("Ground", place).Add<StageView>();
        view.Transform.Position = ground.Transform.LocalPosition;
        view.Stage = ground.Get<StageView>()!.Stage;
        if (ground.Get<StageSectionStreamer>() != null && view.Stage is { } road)
        {
            view.Stage = loop.Assets.Load<Stage>($"{road.Name.Split(':')[0]}:{section}");
            view.Transform.Position = new((section - 0.5f) * Stage.SectionLength, 0, ground.Transform.LocalPosition.Z);
        }
        else if (RuinsOf(map) is > 0 and var ruins) view.Stage = loop.Assets.Load<Stage>($"ruins:{ruins}");
        if (shown != null) shown.DestroyNow();
        shown = view.Object;
        return true;
    }

    /// <summary>Number of the ruins in which the super monster of a map is fought; 0 for maps without one.</summary>
    static int RuinsOf(string map)
    {
        string monster = MapName.SuperMonsterOf(map);
        if (monster == "") return 0;
        return SummonScript.KEY_LIST.ToList().FindIndex(id => StageUnitScript.GET(id)?.template == monster) + 1;
    }

    static SceneObject? GroundOf(SceneObject scene, string map)
    {
        const string Garden = "friendly"; // Ground for friendly matches. It is hidden in the scene of the league.
        bool isGarden = map.StartsWith(Garden, StringComparison.Ordinal);
        foreach (var child in scene.Children)
            if (child.Get<StageView>() is { Stage: { } stage } && (isGarden ? stage.Name == Garden : child.Active))
                return child;
        return null;
    }
}
