namespace Fablemarch.Battle;

// Finds the units that the camera leaves out, and those that need more room in the picture.
public partial class DynamicCameraManager
{
    readonly List<SceneObject> fallen = new(32);
    SceneObject? straggler; // Ally far from all other units, whom the camera leaves out.

    /// <summary>
    /// Finds an ally who is far from all other units. The camera leaves it out until it has caught up, so that the
    /// others don't become small. Heroes are never left out.
    /// </summary>
    void UpdateStraggler()
    {
        const float Leave = 9, Return = 5.5f; // Metres to the next unit.
        resourcemanager!.unitController.GetCast(all);
        SceneObject? found = null;
        foreach (var unit in all)
        {
            if (BattleContext.IsOver || !IsHelper(unit)) continue;
            float next = FindNearest(unit);
            if (next < float.MaxValue && next > (unit == straggler ? Return : Leave)) found = unit;
        }
        if (straggler != null && straggler != found) known.Remove(straggler); // The camera returns to it softly.
        straggler = found;
    }

    /// <summary>
    /// Returns the units that have died and are still clearly visible. The camera keeps them in the picture, so that
    /// they don't fall behind the hero cards. The next call reuses the returned list.
    /// </summary>
    List<SceneObject> FindFallen()
    {
        const float Gone = 0.9f; // Share of a figure that has burnt away when the camera no longer shows it.
        resourcemanager!.unitController.GetFallen(fallen);
        for (int i = fallen.Count - 1; i >= 0; i--)
            if (fallen[i].Get<Figure>() is not { Enabled: true, Material.Burn: < Gone }) fallen.RemoveAt(i);
        return fallen;
    }

    /// <summary>Returns the distance from a unit to the next one. The largest number if it is alone.</summary>
    float FindNearest(SceneObject unit)
    {
        float least = float.MaxValue;
        foreach (var other in all)
            if (other != unit)
                least = MathF.Min(least, Vector3.Distance(other.Transform.Position, unit.Transform.Position));
        return least;
    }

    /// <summary>
    /// Returns the number of metres by which a unit may stand nearer to the edge of the picture than others. The edge
    /// never cuts it.
    /// </summary>
    float FindRoomAtEdge(SceneObject unit, float fieldOfView)
    {
        const float Free = 0.98f - CameraFraming.UsableHalfWidth; // Share of half the width of the picture.
        if (!IsLoneShooter(unit)) return 0;
        var view = View with { FieldOfView = fieldOfView };
        return MathF.Min(AtEdge, Free * FindHalfWidth(view, unit.Transform.Position - Transform.Position));
    }

    /// <summary>Whether the unit is an enemy who shoots from far away, without a companion.</summary>
    bool IsLoneShooter(SceneObject unit)
    {
        const float Far = 4; // Metres to the next unit.
        return unit.Get<StageAIHandler>()?.IsRedTeam() == true && unit.Get<HeroStateManager>()?.HasBossBar != true
            && FindNearest(unit) is > Far and < float.MaxValue;
    }

    /// <summary>
    /// Returns how far beside a unit the picture must reach, so that the button for interaction objects, at the lower
    /// right edge, doesn't cover the unit.
    /// </summary>
    Vector3 FindShiftAtButton(SceneObject unit)
    {
        const float Free = 2.2f; // Metres beside a unit at the height of the button.
        // Shares of the screen, from the left and from below, between which the distance grows or shrinks.
        const float Left = 0.6f, Right = 0.8f, Low = 0.36f, High = 0.44f;
        if (BattleContext.Display is not { IsInteractionButtonShown: true }) return Vector3.Zero;
        var place = ToScreen(unit.Transform.Position) / Interface.Get(Loop).Size;
        float across = Math.Clamp((place.X - Left) / (Right - Left), 0, 1);
        float up = Math.Clamp((High - place.Y) / (High - Low), 0, 1);
        return ViewRight * (Free * across * up);
    }

    /// <summary>Whether a boss in the picture falls or lies on the ground, and isn't dead.</summary>
    bool IsBossDown => all.Exists(static unit =>
        unit.Get<HeroStateManager>() is { HasBossBar: true } && unit.Get<StageAnimationHandler>() is { IsDown: true });

    /// <summary>Whether the unit is an ally who is no hero and need not be protected.</summary>
    static bool IsHelper(SceneObject unit) =>
        unit.Get<StageAIHandler>()?.IsRedTeam() == false
        && unit.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.MOB
        && unit.Get<HeroStateManager>()?.IsInDanger != true;

    /// <summary>Returns whether units have appeared since the last call, also at another place.</summary>
    bool NoteArrivals()
    {
        const float Jump = 3; // Metres in one frame.
        bool hasNew = false;
        foreach (var unit in resourcemanager!.unitController.GetCast(all))
        {
            var place = unit.Transform.Position;
            hasNew |= !known.TryGetValue(unit, out var before) || Vector3.Distance(place, before) > Jump;
            known[unit] = place;
        }
        return hasNew;
    }
}
