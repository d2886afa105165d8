using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a shot from a large gun: a short flash, and smoke that drifts ahead and disappears.</summary>
public sealed class SmokeEffect : Effect
{
    const int PuffCount = 9;

    public SmokeEffect() => Length = 0.8f;

    public float Size { get; set; } = 0.5f;

    /// <summary>Distance in metres that the smoke drifts ahead.</summary>
    public float Drift { get; set; } = 1.1f;

    public override void Draw(Quads quads)
    {
        const float FlashShare = 0.12f; // Share of the time for which the flash is seen.
        float t = Progress, fade = Fade(t, 0.35f);
        var (at, ahead) = (Transform.Position, Transform.Forward);
        uint edge = Quads.Rgba(0.55f, 0.5f, 0.58f, fade * 0.8f), smoke = Quads.Rgba(0.97f, 0.95f, 0.92f, fade);
        for (int layer = 0; layer < 2; layer++)
            for (int i = 0; i < PuffCount; i++)
            {
                var way = ahead * (Drift * (0.2f + Noise(i))) + RandomDirection(i, 7) * (0.7f * Size);
                var place = at + way * EaseOut(t * 1.3f) + new Vector3(0, 0.5f * t, layer == 0 ? 0.02f : 0);
                float half = Size * (0.4f + 0.6f * EaseOut(t * 2)) * (0.7f + 0.5f * Noise(i, 3)) * (1 - 0.4f * t);
                quads.Billboard(EffectSprite.Puff, place, layer == 0 ? half + 0.05f : half, i + t,
                    layer == 0 ? edge : smoke);
            }
        if (t > FlashShare) return;
        quads.Billboard(EffectSprite.Burst, at + ahead * 0.2f, Size * 2.1f, Id, Quads.Rgba(0.85f, 0.35f, 0.12f, 1));
        quads.Billboard(EffectSprite.Burst, at + ahead * 0.2f, Size * 1.6f, Id, Quads.Rgba(1, 0.86f, 0.4f, 1));
    }
}
