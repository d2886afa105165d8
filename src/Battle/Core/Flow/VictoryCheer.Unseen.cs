namespace Fablemarch.Battle;

// Places heroes whom the player doesn't see before they enter the picture.
sealed partial class VictoryCheer
{
    /// <summary>
    /// Moves heroes outside of the picture to the other side of a boss, so that those whom the player sees needn't run
    /// past it.
    /// </summary>
    void ChangeSidesUnseen((Vector3 Low, Vector3 High) box)
    {
        const float Farther = 2; // Distance that is added, because the boss may lie beside the middle of the picture.
        float middle = (box.Low.X + box.High.X) / 2;
        int left = cast.Count(hero => hero.Transform.Position.X < middle),
            wanted = arrangement.CountAtLeft([.. cast], box.Low.X, box.High.X);
        foreach (var hero in cast)
        {
            var place = hero.Transform.Position;
            bool isLeft = place.X < middle;
            if (left == wanted || isLeft != left > wanted || !IsOutside(hero)) continue;
            hero.Transform.Position = place with { X = 2 * middle - place.X + (isLeft ? Farther : -Farther) };
            if (IsOutside(hero)) left += isLeft ? -1 : 1;
            else hero.Transform.Position = place;
        }
    }

    /// <summary>
    /// Moves an unseen hero to the given depth, still beyond an edge of the screen. From the front, the hero would
    /// enter large and cut off.
    /// </summary>
    internal static Vector3 MoveToEntrance(SceneObject hero, float depth)
    {
        const float Step = 0.5f;
        int side = MathF.Sign(hero.Transform.Position.X - BattleContext.Camera.mainCamera.Transform.Position.X);
        hero.Transform.Position = hero.Transform.Position with { Z = depth };
        for (int i = 0; i < 20 && !IsOutside(hero); i++) hero.Transform.Position += new Vector3(side * Step, 0, 0);
        return hero.Transform.Position;
    }

    /// <summary>Whether a unit is drawn completely beyond the left or the right edge of the screen.</summary>
    internal static bool IsOutside(SceneObject unit)
    {
        var (left, right) = VisualSize.ReachOf(unit);
        var camera = BattleContext.Camera;
        var place = unit.Transform.Position;
        var room = new Vector3(MathF.Max(left, right), 0, 0);
        if (unit.Get<ReactionPose>() is { } pose) place.X += pose.SideOffset;
        return camera.ToScreen(place + room).X < 0
            || camera.ToScreen(place - room).X > Interface.Get(Controller.Loop).Size.X;
    }
}
