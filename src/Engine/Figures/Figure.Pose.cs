namespace Fablemarch.Engine;

// Computes the pose: clips, the passage from one pose to the next, changes on top of them, and the string of a bow.
public sealed partial class Figure
{
    /// <summary>
    /// Time for blinking and swaying. It has a different offset for each figure, so that neighbours don't move in step.
    /// The ID wouldn't do: it depends on how many objects came before, such as requests to the server, and the heroes'
    /// places beside a swaying boss would, too.
    /// </summary>
    float Age => Posing ? 0 : (float)(Clock.Now % 3600) + number * 0.37f;

    void UpdateBones(Model model)
    {
        Pose(model);
        if (solvedAt == posedAt && BoneAttachment == null) return;
        solvedAt = posedAt;
        float age = Age, passed = age - hungAt;
        hungAt = age;
        float share = Posing || passed < 0 ? 1 : 1 - MathF.Exp(-passed / HangDelay);
        model.Skeleton.Solve(pose, age, Place, model.Grip, bones, hanging, share);
        if (model.Skeleton.BowString >= 0) DrawBow(model.Skeleton);
    }

    /// <summary>
    /// Moves the string of a bow to the hand that draws it, and lays an arrow on it. The arrow is hidden while no hand
    /// holds the string.
    /// </summary>
    void DrawBow(Skeleton skeleton)
    {
        var archer = FindHolder() ?? this;
        float held = archer.FindHoldOnString();
        ref var cord = ref bones[skeleton.BowString];
        var nock = Vector3.Transform(skeleton.JointOf(skeleton.BowString), cord);
        if (held == 0)
        {
            bones[skeleton.Arrow] = new() { Translation = nock };
            return;
        }
        var grip = Vector3.Transform(skeleton.JointOf(skeleton.Bones[skeleton.BowString].Parent), cord);
        var pull = (archer.At(BoneAttachment.OrNull()?.Bone == "heldR" ? "heldL" : "heldR") - nock) * held;
        nock += pull;
        cord.Translation += pull;

        var arrow = skeleton.Bind[skeleton.Arrow] * bones[skeleton.Arrow];
        Vector3 ahead = Vector3.Normalize(Vector3.TransformNormal(Vector3.UnitZ, arrow)),
            toGrip = Vector3.Normalize(grip - nock);
        arrow.Translation = default;
        arrow *= Matrix4x4.CreateFromQuaternion(
            Quaternion.Normalize(new(Vector3.Cross(ahead, toGrip), 1 + Vector3.Dot(ahead, toGrip))));
        arrow.Translation = nock;
        bones[skeleton.Arrow] = skeleton.Unbind[skeleton.Arrow] * arrow;
    }

    /// <summary>How far the string of the bow moves with the hand of this archer, from 0 to 1.</summary>
    float FindHoldOnString()
    {
        // Value of BodyPose.Draw from which the string moves, because before it the hand is still on its way.
        const float HeldFrom = 0.75f;
        if (Model == null) return 0;
        Pose(Model);
        return MathF.Max(0, (pose.Draw - HeldFrom) / (1 - HeldFrom));
    }

    void Pose(Model model)
    {
        var player = Object.Get<ClipPlayer>();
        var now = (Clock.Frame, Transform.Version, player.OrNull()?.Version ?? 0);
        if (ReferenceEquals(posed, model) && posedAt == now) return;
        if (!ReferenceEquals(posed, model))
        {
            posed = model;
            (pose, left) = (new(model.Skeleton.Bones.Length), new(model.Skeleton.Bones.Length));
            blend = new(model.Skeleton);
            bones = new Matrix4x4[model.Skeleton.Bones.Length];
            hanging = new Vector3[bones.Length];
            solvedAt = default;
            bent = turned = 0;
            twist = default;
            isPassing = false;
            shownFrame = -LongestGap;
        }
        posedAt = now;
        pose.KeepsEyesOpen = Clock.Scale < SlowMotion;
        // Undoes the last changes, which are still in the pose where no clip plays.
        BendForward(model, -bent);
        TurnAside(model, -turned);
        Twist(model.Skeleton, -twist);
        if (player != null) ApplyClips(player);
        BendForward(model, bent = PoseOffset.Bend);
        TurnAside(model, turned = PoseOffset.Turn);
        Twist(model.Skeleton,
            twist = ShowsFace && model.Skeleton is { Hips: >= 0, Chest: >= 0, Head: >= 0 } skeleton
                ? FindTwist(skeleton)
                : default);
    }

    /// <summary>
    /// Writes the pose of the playing clips into <see cref="pose"/>. When other clips have begun, the figure passes
    /// smoothly from its last pose to theirs.
    /// </summary>
    void ApplyClips(ClipPlayer player)
    {
        var playing = player.Playing;
        float? begun = TakeNewClips(playing);
        if (begun != null) left.CopyFrom(pose);
        if (!blend.Apply(playing, PoseOffset.Late, pose)) return;
        if (PoseOffset.Steps != Vector2.Zero && playing[^1].Clip.IsGait) DirectSteps(posed!.Skeleton);
        if (turnOfClip is { } turn) pose.Turn[0].Y *= turn.Body;
        if (begun is { } seconds)
        {
            left.Subtract(pose);
            isPassing = seconds > 0;
            leftAt = Clock.RealNow;
            passingSeconds = seconds;
        }
        if (!isPassing) return;
        float share = (float)(Clock.RealNow - leftAt) / passingSeconds;
        isPassing = share < 1;
        if (isPassing) pose.Add(left, 1 - Engine.Ease.Soft.At(share));
    }

    /// <summary>
    /// Lets the legs run in the direction of <see cref="PoseOffset.Steps"/>, while the chest keeps its own.
    /// </summary>
    void DirectSteps(Skeleton skeleton)
    {
        const float MostHips = 40; // Largest angle in degrees by which the hips turn with the legs.
        if (skeleton is not { Hips: >= 0, Chest: >= 0 }) return;
        var steps = PoseOffset.Steps;
        // Angle to the figure's left.
        var (side, ahead) = MathF.SinCos(FindDrawnTurn() - MathF.Atan2(steps.X, steps.Y));
        float length = steps.Length(), hips = MostHips * side;
        var (turnedSide, turnedAhead) = MathF.SinCos(hips * (MathF.PI / 180));
        pose.Turn[skeleton.Hips].Y += hips;
        pose.Turn[skeleton.Chest].Y -= hips;
        foreach (var leg in skeleton.Legs)
        {
            ref var foot = ref pose.Move[leg.End];
            float stand = skeleton.JointOf(leg.End).X, outward = MathF.Sign(stand), step = foot.Z * length;
            // The feet stay below the turned hips.
            float apart = MathF.Abs(stand) / skeleton.Stride + foot.X;
            foot.X = apart * turnedAhead - MathF.Abs(stand) / skeleton.Stride + step * side * outward;
            foot.Z = step * ahead - apart * outward * turnedSide;
            pose.Turn[leg.End].Y += hips / 2;
        }
    }

    /// <summary>
    /// Lets the figure take the pose of its clips at once in the next picture, because the camera shows another one.
    /// </summary>
    public void CutPose()
    {
        shownFrame = -LongestGap;
        isPassing = false;
    }

    /// <summary>
    /// Remembers which clips play. If others played in the last frame, or if one has begun again, returns the seconds
    /// in which the figure passes to their pose. Otherwise null.
    /// </summary>
    float? TakeNewClips(List<ClipState> playing)
    {
        float? seconds = null;
        bool isSame = playing.Count == shownClips.Count;
        for (int i = 0; i < playing.Count; i++)
        {
            var clip = playing[i];
            bool isKnown = false;
            foreach (var (shown, time) in shownClips)
                isKnown |= shown == clip && (clip.Wrap == Wrap.Loop || clip.Time >= time || clip.Speed < 0);
            if (!isKnown) seconds = MathF.Min(seconds ?? clip.EaseSeconds, clip.EaseSeconds);
        }
        if (seconds == null && !isSame) seconds = ClipState.UsualEase;
        shownClips.Clear();
        foreach (var clip in playing) shownClips.Add((clip, clip.Time));
        // A figure that wasn't drawn for a while takes the pose of its clips at once.
        bool isSeen = Clock.Frame - shownFrame < LongestGap && !Posing;
        shownFrame = Clock.Frame;
        return isSeen || seconds == null ? seconds : 0;
    }

    /// <summary>
    /// Angles in degrees by which hips (X), chest (Y) and head (Z) are turned towards the viewer, in addition to the
    /// whole figure, and by which the head is bent forward (W). 0 for a figure that lies.
    /// </summary>
    Vector4 FindTwist(Skeleton skeleton)
    {
        // Angles in degrees from the viewer up to which clips may turn the chest and the face.
        const float OpenChest = 62, OpenFace = 40;
        const float BeyondOpen = 0.25f; // Share that remains of the part of an angle above OpenChest or OpenFace.
        // Largest angle in degrees by which a blow turns the chest. Clips that turn it further spin the figure around.
        const float MaxSwing = 120;
        // Angle of a resting face from the viewer, as a share of that of the whole figure.
        const float FaceShare = 0.5f;
        // Largest angle in degrees between head and chest when the head turns towards the viewer.
        const float MaxNeck = 85;
        // Degrees by which the head is bent forward: below 0, because the camera is above the heads.
        const float HeadBend = -10;
        float hips = pose.Turn[skeleton.Hips].Y, chest = pose.Turn[skeleton.Chest].Y, head = pose.Turn[skeleton.Head].Y;
        float view = (this.view ?? FindView()) * (180 / MathF.PI), swing = hips + chest;
        if (turnOfClip is { } turn) view += pose.Turn[0].Y * turn.Face;
        float body = Open(view + swing, OpenChest), face = Open(view * FaceShare + swing + head, OpenFace),
            back = body - view - swing;
        float share = back == 0 ? 0 : MathF.Abs(hips) / MathF.Max(1, MathF.Abs(hips) + MathF.Abs(chest));
        float neck = Math.Clamp(face - body, MathF.Min(-MaxNeck, head), MathF.Max(MaxNeck, head));
        return new Vector4(back * share, back * (1 - share), neck - head, HeadBend) * pose.Hang;

        float Open(float angle, float limit)
        {
            if (MathF.Abs(swing) > MaxSwing || MathF.Abs(angle) <= limit) return angle;
            return MathF.CopySign(float.Lerp(limit, MathF.Abs(angle), BeyondOpen), angle);
        }
    }

    void Twist(Skeleton skeleton, Vector4 degrees)
    {
        if (degrees == default) return;
        pose.Turn[skeleton.Hips].Y += degrees.X;
        pose.Turn[skeleton.Chest].Y += degrees.Y;
        pose.Turn[skeleton.Head] += new Vector3(degrees.W, degrees.Z, 0);
    }

    void BendForward(Model model, float degrees)
    {
        if (degrees == 0) return;
        if (model.HasBone("chest")) pose.Turn[model.Skeleton.Find("chest")].X += degrees * 0.6f;
        if (model.HasBone("head")) pose.Turn[model.Skeleton.Find("head")].X += degrees * 0.4f;
    }

    void TurnAside(Model model, float degrees)
    {
        if (degrees == 0) return;
        if (model.HasBone("chest")) pose.Turn[model.Skeleton.Find("chest")].Y += degrees * 0.35f;
        if (model.HasBone("head")) pose.Turn[model.Skeleton.Find("head")].Y += degrees * 0.65f;
    }
}
