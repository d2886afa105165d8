namespace Fablemarch.Battle;

/// <summary>
/// Keeps heroes visible: large units in front of them become transparent, and overlapping units are drawn a little apart. The battle
/// itself isn't changed.
/// </summary>
public sealed partial class OcclusionFader : Component
{
    /// <summary>Height from which enemies can hide a hero from the camera, and up to which bosses are drawn nearer to the camera.</summary>
    const float Tall = 2.6f;

    /// <summary>Width of a unit's body without wings and tail, as a share of its whole width.</summary>
    const float Solid = 0.75f;

    const float Seen = 0.32f, FadeSpeed = 4; // Opacity of a unit that hides another one.

    /// <summary>
    /// Elbows: required distance between two units, as a share of their half widths. Farthest: largest offset at which a unit is
    /// drawn beside its real position. Broadest: largest half width that counts for this.
    /// </summary>
    const float Elbows = 0.85f, Farthest = 0.8f, Broadest = 0.9f;

    /// <summary>Addition to the half width of a boss, so that other units keep more distance from it.</summary>
    const float ForBosses = 0.4f;

    /// <summary>
    /// Knot: distance by which bosses up to the height <see cref="Tall"/> are drawn nearer to the camera, so that units in front don't hide them.
    /// BeforeAll: the same for a boss on view, whatever its height, so that effects don't hide it either. BeforeBoss: the same for the hero who has
    /// defeated it, whom the boss could hide with the things in its hands.
    /// </summary>
    const float Knot = 3.4f, BeforeAll = 6, BeforeBoss = 8;

    /// <summary>Factor for the width of a falling hero's outline, so that the player finds the hero in a crowd.</summary>
    const float FallingOutline = 1.8f;

    /// <summary>
    /// Weapon: distance by which weapons are nearer to the camera than the heroes who raise them. WeaponReach: largest distance to the side at which a
    /// raised weapon can cover another hero.
    /// </summary>
    const float Weapon = 0.6f, WeaponReach = 2.5f;

    /// <summary>
    /// Parting: speed at which units are drawn apart, per second and relative to the missing distance. Returning: the same for their
    /// return to the real position.
    /// </summary>
    const float Parting = 9, Returning = 2.5f;

    /// <summary>Distance between the real positions of two units that have passed each other from which they are drawn on their new sides.</summary>
    const float Passing = 0.3f;

    /// <summary>Largest half width of a boss that counts when heroes are drawn at its sides.</summary>
    const float BroadestBoss = 2;

    /// <summary>Largest offset at which a unit is drawn beside its real position, so that it doesn't cover a boss.</summary>
    const float FarthestFromBoss = 3.5f;

    /// <summary>Distance that units keep from the body of the last boss, if they would stand in front of it.</summary>
    const float BesideBody = 0.2f;

    /// <summary>
    /// How much nearer the other side of a boss must be before a unit changes to it during the fight. Without this, units would change sides again and
    /// again.
    /// </summary>
    const float SideChange = 1;

    /// <summary>
    /// InFront: distance in front of a super monster up to which heroes are drawn at their real positions. FarthestBack: largest
    /// distance by which heroes further in front are drawn nearer to it.
    /// </summary>
    const float InFront = 2, FarthestBack = 4;

    /// <summary>
    /// LeavingFall: speed at which units are drawn aside so that a boss on view is visible, in units of length per real second.
    /// LeavingBoss: the same for other bosses, per second of battle time.
    /// </summary>
    const float LeavingFall = 7, LeavingBoss = 3;

    /// <summary>Colour of the outline of the player's units.</summary>
    public Color OwnInk { get; set; }

    /// <summary>Colour of the outline of a hero who falls. It stands out from pale ground and from the dark outlines of others.</summary>
    public Color FallingInk { get; set; }

    /// <summary>Colour of the outline of enemies.</summary>
    public Color FoeInk { get; set; }

    readonly List<SceneObject> units = new(64);
    readonly List<VisibleUnit> visibleUnits = new(64);
    readonly List<Figure> hiding = new(8), thin = new(8);
    readonly List<(float Left, float Right)> covering = new(8); // Sideways offsets at which a unit would cover another one, or text would cover it.
    readonly List<Box> text = new(3); // Areas of the screen that the words of a boss cover during the fight.
    Figure? measured;
    (Vector3 Low, Vector3 High) lying;

    /// <summary>Box in which the last boss lies or will lie after its fall, while it must not be covered. Null if there is none.</summary>
    internal (Vector3 Low, Vector3 High)? LyingBoss => measured.OrNull() == null ? null : lying;

    protected override void OnLate()
    {
        // PERF: without a window, nothing needs to be visible.
        if (!Loop.View.HasWindow || !BattleContext.IsOpen || BattleContext.Camera.getMainCamera() is not { } camera) return;
        units.Clear();
        visibleUnits.Clear();
        var everybody = Object.Get<StageUnitController>()!;
        everybody.getAll(isIncludeSummon: true, units);
        units.AddRange(everybody.others);
        var body = BattleContext.Controller.OrNull()?.BodyOnView;
        // A dead unit soon leaves the lists.
        if (body != null && body.Object.Get<StageUnitStatus>() != null && !units.Contains(body.Object)) units.Add(body.Object);
        if (body != measured) (measured, lying) = (body, body == null ? default : VictoryCheer.MeasureLying(body));
        foreach (var unit in units)
            if (unit is { Destroyed: false, ActiveInScene: true } && unit.Get<Figure>() is { } figure) visibleUnits.Add(new(unit, figure));
        if (body != null && !BattleContext.Camera.Moments.IsWatchingFall) ShowLastEnemy();
        var labels = Object.Get<BattleLabelLayout>()!;
        foreach (var one in visibleUnits)
        {
            one.Figure.OutlineColor = one.IsThing ? Color.None : one.IsFallingHero ? FallingInk : one.IsOwn ? OwnInk : FoeInk;
            one.Figure.OutlineWidth = one.IsFallingHero ? FallingOutline : 1;
            one.Figure.DepthBias = one switch
            {
                { IsStriker: true } => BeforeBoss,
                { IsOnView: true } or { IsFallingHero: true } => BeforeAll,
                { IsBoss: true, VisualSize.Height: <= Tall } => Knot,
                _ when labels.IsSpeaking(one.Figure.Object) => Knot,
                _ => 0,
            };
        }
        if (BattleContext.Controller is { Destroyed: false, HaveGathered: true }) DrawFromRightToLeft(camera.Transform.Forward);
        LookThrough(camera.Transform);
        Part(camera.Transform.Right, camera.Transform.Up);
    }

    /// <summary>
    /// Draws the last living enemy in front of the heroes who fight against it, after the last boss has fallen. Isn't called while the camera still shows
    /// the fall of the boss, because the enemy would cover the boss.
    /// </summary>
    void ShowLastEnemy()
    {
        int last = -1, alive = 0;
        for (int i = 0; i < visibleUnits.Count; i++)
        {
            var one = visibleUnits[i];
            if (one.IsOwn || one.IsThing || one.Figure == measured) continue;
            bool isDead = one.Figure.Object.Get<StageUnitStatus>()!.isDie();
            if (isDead && alive > 0) continue;
            last = i;
            if (!isDead && ++alive > 1) return;
        }
        if (last >= 0) visibleUnits[last] = visibleUnits[last] with { IsBoss = true, IsOnView = true };
    }

    /// <summary>
    /// Draws each of the gathered heroes in front of the one at its right side. They raise their weapons in their right hands, which are at the left
    /// side of the picture, and would otherwise cover the faces of those who stand there.
    /// </summary>
    void DrawFromRightToLeft(Vector3 ahead)
    {
        visibleUnits.Sort(static (one, other) => other.Place.X.CompareTo(one.Place.X));
        float nearest = float.MaxValue, right = float.MaxValue;
        foreach (var one in visibleUnits)
        {
            if (!one.IsOwn) continue;
            if (right - one.Place.X > WeaponReach) nearest = float.MaxValue;
            right = one.Place.X;
            float depth = Vector3.Dot(one.Place, ahead);
            nearest = MathF.Min(depth, nearest - Weapon);
            one.Figure.DepthBias = depth - nearest;
        }
    }

    /// <summary>
    /// Makes units transparent that hide a hero or a boss on view from the camera, and all other units opaque again. Heroes always stay
    /// opaque, because two faces would be seen through each other: they are drawn aside instead. Creatures that they have summoned become
    /// transparent in front of a boss on view.
    /// </summary>
    void LookThrough(Transform eye)
    {
        hiding.Clear();
        // During the introduction of a boss, heroes may be hidden.
        bool isIntroduction = BattleContext.Controller is { Destroyed: false, isPlayingBossDirection: true };
        foreach (var one in visibleUnits)
            if (!isIntroduction && !one.IsOnView && (!one.IsOwn || one.IsSummoned) && IsInTheWay(one, eye)) hiding.Add(one.Figure);
        foreach (var figure in hiding)
            if (!thin.Contains(figure)) thin.Add(figure);
        for (int i = thin.Count - 1; i >= 0; i--)
        {
            var figure = thin[i];
            float step = FadeSpeed * Clock.RealDelta;
            figure.Opacity += Math.Clamp((hiding.Contains(figure) ? Seen : 1) - figure.Opacity, -step, step);
            if (figure.Opacity >= 1) thin.RemoveAt(i);
        }
    }

    /// <summary>Whether an enemy or object hides a hero, or a boss on view, from the camera.</summary>
    bool IsInTheWay(in VisibleUnit large, Transform eye)
    {
        float depth = Vector3.Dot(large.Place - eye.Position, eye.Forward);
        foreach (var other in visibleUnits)
        {
            if (other.Figure == large.Figure || !other.IsOnView && !(large.Hides && other.IsOwn)) continue;
            if (!other.IsOnView && Hides(large, other.Place + new Vector3(0, other.VisualSize.Height / 2, 0), 0)) return true;
            // Checks three points between the feet and the head of a boss on view.
            for (float along = 0; other.IsOnView && along <= 1; along += 0.5f)
                if (Hides(large, Vector3.Lerp(other.Place, other.Head, along), other.VisualSize.Girth / 2)) return true;
        }
        return false;

        bool Hides(in VisibleUnit large, Vector3 point, float girth)
        {
            var way = point - eye.Position;
            float far = Vector3.Dot(way, eye.Forward);
            if (far <= depth) return false;
            var crossed = eye.Position + way * (depth / far) - large.Place;
            return crossed.Y > 0 && crossed.Y < large.VisualSize.Height && MathF.Abs(Vector3.Dot(crossed, eye.Right)) < large.VisualSize.Girth * Solid + girth;
        }
    }

    void Part(Vector3 right, Vector3 up)
    {
        text.Clear();
        if (CameraCloseUps.IsBossSpeaking) BattleContext.Field.stageEvent!.talkevent!.AddAreas(text);
        bool isFight = BattleContext.Controller is { Destroyed: false, isOver: false, isScroll: false };
        bool isFall = visibleUnits.Exists(static one => one.Falls);
        if (isFall && ShowWinner(right, up)) return;
        foreach (var one in visibleUnits)
        {
            if (one.ReactionPose == null) continue;
            float push = 0;
            if ((isFight || isFall) && !one.Falls)
                foreach (var other in visibleUnits)
                    if (other.Figure != one.Figure) push += Push(one, other, right, up);
            float now = one.ReactionPose.SideOffset, aside = FindClearSide(one, now, right, up, out float speed);
            if (aside != 0)
            {
                if (push * aside > 0) aside += Math.Clamp(push, -Farthest, Farthest); // Otherwise all of them would stand in one place.
                aside = now + Math.Clamp(aside - now, -speed, speed);
            }
            else
            {
                float most = MathF.Max(Farthest, MathF.Abs(now));
                aside = Math.Clamp(now + (push * Parting - now * Returning) * MathF.Min(Clock.Delta, 0.05f), -most, most);
            }
            one.ReactionPose.SideOffset = aside;
            float back = 0;
            if (one.IsOwn && FindColossal() is { } colossal)
                back = Math.Clamp(colossal.Transform.Position.Z - InFront - one.Figure.Transform.Position.Z, 0, FarthestBack);
            one.ReactionPose.DepthOffset += Math.Clamp(back - one.ReactionPose.DepthOffset, -LeavingBoss * Clock.Delta, LeavingBoss * Clock.Delta);
        }
    }

    Figure? FindColossal()
    {
        foreach (var one in visibleUnits)
            if (one.IsColossal) return one.Figure;
        return null;
    }

    /// <summary>
    /// Returns the sideways offset at which a unit covers neither a boss, nor a falling unit, nor one that is already <see cref="arranged"/>. 0 if it
    /// covers none at its real position, or after the heroes have begun to gather, because they then run around the boss.
    /// </summary>
    /// <param name="now">Present offset of the unit.</param>
    /// <param name="speed">Largest change of the offset in this frame.</param>
    /// <param name="sideChange">How much nearer the other side must be before the unit changes to it.</param>
    float FindClearSide(in VisibleUnit one, float now, Vector3 right, Vector3 up, out float speed, float sideChange = SideChange)
    {
        speed = 0;
        if (one.IsThing || one.IsBoss || one.Falls || one.IsFallingHero || BattleContext.Controller is { Destroyed: false, HaveGathered: true }) return 0;
        covering.Clear();
        foreach (var other in visibleUnits)
        {
            if (!other.Falls && !other.IsFallingHero && !((other.IsBoss || other.IsColossal) && one.IsOwn)) continue;
            var way = other.Place - one.Place;
            if (!Overlaps(one, other, Vector3.Dot(way, up))) continue;
            float body = MathF.Min(other.VisualSize.Girth * Solid, BroadestBoss) + one.Girth * Elbows;
            float place = Vector3.Dot(way, right), head = Vector3.Dot(other.Head - one.Place, right); // The head of a lying unit is far from its feet.
            float left = MathF.Min(place, head) - body, end = MathF.Max(place, head) + body;
            if (other.Figure == measured)
            {
                if (one.Place.Z >= lying.High.Z && !one.IsStriker) continue; // A unit behind the body doesn't hide it.
                float room = one.VisualSize.Girth + BesideBody;
                left = MathF.Min(left, Vector3.Dot(lying.Low - one.Place, right) - room);
                end = MathF.Max(end, Vector3.Dot(lying.High - one.Place, right) + room);
            }
            covering.Add((left, end));
            // During a close-up the battle almost stands still.
            speed = other.IsOnView || other.IsFallingHero ? LeavingFall * Clock.RealDelta : LeavingBoss * Clock.Delta;
            if (other.Falls) break;
        }
        if (one.IsOwn && text.Count > 0 && AddOffsetsBehindText(one, right)) speed = LeavingFall * Clock.RealDelta;
        foreach (var other in arranged)
        {
            var way = other.Place - one.Place;
            float place = Vector3.Dot(way, right), room = (one.VisualSize.Girth + other.VisualSize.Girth) * Elbows;
            if (Overlaps(one, other, Vector3.Dot(way, up) * Solid)) covering.Add((place - room, place + room));
        }
        float toLeft = Leave(-1), toRight = Leave(1), stay = MathF.Abs(now) > Farthest / 2 ? MathF.Sign(now) * sideChange : 0;
        float farthest = arranged.Count > 0 ? FarthestFromWinner : FarthestFromBoss;
        return Math.Clamp(-toLeft + stay < toRight ? toLeft : toRight, -farthest, farthest);

        // Returns the nearest free offset on one side: -1 is left, 1 is right.
        float Leave(int side)
        {
            float offset = 0;
            for (int i = 0; i < covering.Count; i++)
            {
                if (offset <= covering[i].Left || offset >= covering[i].Right) continue;
                offset = side < 0 ? covering[i].Left : covering[i].Right;
                i = -1; // The new place may be taken, too.
            }
            return offset;
        }

        static bool Overlaps(in VisibleUnit one, in VisibleUnit other, float above) =>
            above <= 0 ? -above <= other.VisualSize.Height : above <= one.VisualSize.Height;
    }

    /// <summary>Adds the sideways offsets at which the words of a boss would cover a hero. Returns whether there are any.</summary>
    bool AddOffsetsBehindText(in VisibleUnit one, Vector3 right)
    {
        int before = covering.Count;
        Vector3 feet = BattleContext.Camera.getUICameraPos(one.Place), beside = BattleContext.Camera.getUICameraPos(one.Place + right),
            top = BattleContext.Camera.getUICameraPos(one.Place + new Vector3(0, one.VisualSize.Height, 0));
        foreach (var area in text)
        {
            if (feet.Y > area.Top || top.Y < area.Bottom) continue;
            bool isLeft = area.Center.X < Interface.Get(Loop).Size.X / 2;
            float end = ((isLeft ? area.Right : area.Left) - feet.X) / (beside.X - feet.X) + (isLeft ? one.Girth : -one.Girth);
            if (MathF.Abs(end) > FarthestFromBoss) continue; // The hero couldn't leave the text.
            covering.Add(isLeft ? (float.MinValue, end) : (end, float.MaxValue));
        }
        return covering.Count > before;
    }

    /// <summary>Returns the sideways offset that separates a unit from another one in front of it or behind it.</summary>
    static float Push(in VisibleUnit one, in VisibleUnit other, Vector3 right, Vector3 up)
    {
        var way = one.Place - other.Place;
        float room = (one.Girth + other.Girth) * Elbows, tall = MathF.Min(one.VisualSize.Height, other.VisualSize.Height);
        if (tall <= 0) return 0; // Units that have yet to unfold take no room.
        float above = MathF.Abs(Vector3.Dot(way, up)) / tall, real = Vector3.Dot(way, right), beside = real + one.Aside - other.Aside;
        if (above >= 1 || MathF.Abs(beside) >= room) return 0;
        // After they have passed each other, they change sides, because they couldn't keep apart on the old ones.
        if (MathF.Abs(real) > Passing && real * beside < 0) return MathF.Sign(real) * (room + MathF.Abs(beside)) * (1 - above);
        int side = beside != 0 ? MathF.Sign(beside) : one.Figure.Id < other.Figure.Id ? -1 : 1;
        return side * (room - MathF.Abs(beside)) * (1 - above);
    }

    readonly record struct VisibleUnit(Figure Figure, ReactionPose? ReactionPose, VisualSize VisualSize, Vector3 Place, bool IsThing, bool IsOwn,
        bool IsSummoned, bool IsBoss, bool IsColossal, bool Hides, bool Falls, bool IsStriker, bool IsOnView, bool IsFallingHero, Vector3 Head)
    {
        public VisibleUnit(SceneObject unit, Figure figure) : this(figure, unit.Get<ReactionPose>(), VisualSize.Of(unit), unit.Transform.Position,
            false, false, false, false, false, false, false, false, false, false, default)
        {
            var status = unit.Get<StageUnitStatus>()!;
            IsThing = Unit.isObject(status.getUnit().kind);
            IsOwn = !IsThing && unit.Get<StageAIHandler>()!.IsBlueTeam();
            IsSummoned = IsOwn && unit.Get<StageAIHandler>()!.isBlueSummon;
            Hides = IsThing || !IsOwn && VisualSize.Height > Tall && !status.isDie(); // Bosses that fall must stay visible.
            Falls = !IsOwn && status.isDie() && figure.Material.Burn < 0.5f
                && status.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS or Unit.KIND.SUPERMONSTER;
            IsFallingHero = IsOwn && CameraCloseUps.IsFallingHero(unit);
            if (ReactionPose != null) Place += new Vector3(0, 0, ReactionPose.DepthOffset);
            IsColossal = status.getUnit().kind == Unit.KIND.SUPERMONSTER && !status.isDie();
            IsBoss = unit.Get<HeroStateManager>() is { HasBossBar: true };
            IsStriker = BattleContext.Camera.Moments.Striker == unit;
            // The spectator looks at a boss that falls, speaks, or uses its skill for low health, and at the hero who has defeated it.
            IsOnView = Falls || IsStriker || IsBoss && !status.isDie() && BattleContext.Camera.Moments.IsBossOnView;
            bool isSeenWhole = Falls || IsFallingHero || IsStriker || IsBoss;
            Head = isSeenWhole && unit.Get<ActorNode>()?.GetTransformFromNode(ActorNode.Type.ModelHead) is { } head ? head.Position : Place;
        }

        public float Girth => MathF.Min(VisualSize.Girth, Broadest) + (IsBoss ? ForBosses : 0);

        public float Aside => ReactionPose == null ? 0 : ReactionPose.SideOffset;
    }
}
