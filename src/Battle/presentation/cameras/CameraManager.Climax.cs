namespace Fablemarch.Game;

// What one would show a friend: a boss falls under the last blow, and those who have won turn to the spectator.
public partial class CameraManager
{
    /// <summary>How long the fall of the last one is seen, and of one whose friends still fight. In real seconds.</summary>
    const float LastFall = 2.8f, PassingFall = 1.2f;

    const float BowTime = 2;

    /// <summary>How long somebody is seen who does what only he does: until he has drawn breath.</summary>
    const float DeedTime = 0.7f;

    /// <summary>Shares of the closest view.</summary>
    const float FallView = 0.55f, BowView = 0.55f, DeedView = 0.7f;

    /// <summary>Who struck from further away is not worth a picture of the lawn between them.</summary>
    const float FarStriker = 9;

    readonly Steps<SceneObject> watching;
    Routine? fall, deed, bow;

    public CameraManager() => watching = new(Watch);

    bool IsWatchingFall => fall is { Ended: false };

    /// <summary>Whoever was the enemy until now has the picture to himself, with the one who struck him down.</summary>
    public void ShowFall(SceneObject boss, SceneObject? striker)
    {
        if (isFix || IsWatchingFall) return;
        deed?.Stop();
        bool isNear = striker is { Destroyed: false } && Vector3.Distance(striker.Transform.Position, boss.Transform.Position) < FarStriker;
        fall = Start(Fall(isNear ? [boss, striker!] : [boss]));
    }

    /// <summary>He alone, as large as when he came; what he does to the others is seen from where the fight is.</summary>
    public void ShowDeed(SceneObject doer)
    {
        if (!isFix && !IsWatchingFall) deed = Start(watching.With(doer));
    }

    /// <summary>The camera comes as close as it can, and they turn to it; a fall that is still seen comes first.</summary>
    public void ShowWinners(List<SceneObject> winners)
    {
        var heroes = winners.FindAll(winner => winner is { Destroyed: false, ActiveInScene: true });
        bow?.Stop();
        if (heroes.Count > 0) bow = Start(Bow(heroes));
    }

    IEnumerator<Wait> Fall(List<SceneObject> seen)
    {
        cameraNotUpdate = true;
        try
        {
            for (float t = 0; t < (Battle.IsOver ? LastFall : PassingFall); t += Clock.RealDelta)
            {
                seen.RemoveAll(static one => one is not { Destroyed: false, ActiveInScene: true });
                if (seen.Count > 0) ComeClose(seen, FallView, 0.14f);
                yield return Wait.Frame;
            }
        }
        finally
        {
            cameraNotUpdate = false;
        }
    }

    IEnumerable<Wait> Watch(Given<SceneObject> doer)
    {
        cameraNotUpdate = true;
        try
        {
            for (float t = 0; t < DeedTime && doer.Value != null; t += Clock.RealDelta)
            {
                var (place, view) = CloseUpOf(doer.Value);
                Approach(place with { Y = defaultCameraPos.Y }, MathF.Max(view * 1.15f, minHeroCameraFov * DeedView), Glide(0.2f));
                yield return Wait.Frame;
            }
        }
        finally
        {
            cameraNotUpdate = false;
        }
    }

    /// <summary>Goes with them while they run together, and has them turn where they stand.</summary>
    IEnumerator<Wait> Bow(List<SceneObject> heroes)
    {
        Vector3[] stood = [.. heroes.Select(hero => hero.Transform.Position)];
        try
        {
            for (float stand = 0; stand < BowTime && heroes.TrueForAll(static hero => hero != null);)
            {
                bool isOnTheWay = false;
                cameraNotUpdate = !isFix;
                if (!isFix && !IsWatchingFall) ComeClose(heroes, BowView, 0.1f);
                for (int i = 0; i < stood.Length; i++)
                {
                    var hero = heroes[i].Transform;
                    if (hero.Position == stood[i]) hero.Rotation = Quaternion.Slerp(hero.Rotation, Angles.Yaw(180), Glide(0.3f));
                    else isOnTheWay = true;
                    stood[i] = hero.Position;
                }
                if (!isOnTheWay) stand += Clock.Delta;
                yield return Wait.Frame;
            }
        }
        finally
        {
            cameraNotUpdate = false;
        }
    }

    void ComeClose(List<SceneObject> seen, float closeness, float step)
    {
        float view = minHeroCameraFov * closeness;
        var finder = Finder(view);
        foreach (var one in seen) Show(ref finder, one);
        var (ahead, least, most) = (Vector3.Transform(Vector3.UnitZ, defaultCameraRot), new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var one in seen) (least, most) = (Vector3.Min(least, one.Transform.Position), Vector3.Max(most, one.Transform.Position));
        var middle = new Vector3((least.X + most.X) / 2, 0, least.Z) - Transform.Position;
        Approach(finder.Nearest(middle + ahead * (defaultCameraPos.Y / ahead.Y)), view, Glide(step));
    }
}
