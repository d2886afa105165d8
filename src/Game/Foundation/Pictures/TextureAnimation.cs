namespace Fablemarch.Game;

/// <summary>Plays the frames of a sprite sheet one after the other, beginning at the upper left.</summary>
public sealed class TextureAnimation : Component
{
    public int uvAnimationTileX { get; set; } = 3;

    public int uvAnimationTileY { get; set; } = 3;

    /// <summary>Duration of the animation, in seconds.</summary>
    public float lifeTime { get; set; } = 1;

    /// <summary>Number of times that the sprite sheet is played during the animation.</summary>
    public float cycle { get; set; } = 1;

    public bool isDestroy { get; set; }

    public float delayTime { get; set; }

    protected override void OnShow() => Start(Run());

    IEnumerator<Wait> Run()
    {
        if (Object.Get<Image>() is not { } image) yield break;
        if (delayTime > 0) yield return Wait.Seconds(delayTime);
        int count = uvAnimationTileX * uvAnimationTileY;
        var size = new Vector2(1f / uvAnimationTileX, 1f / uvAnimationTileY);
        image.CutSize = size;
        yield return Wait.Over(lifeTime, share =>
        {
            const double RoundingError = 1e-4;
            int reached = (int)(share * cycle * count + RoundingError);
            int last = Math.Max(0, (int)(cycle * count) - 1); // At the very end, it stays instead of the first picture.
            int index = Math.Min(reached, last) % count;
            image.CutFrom = new(size.X * (index % uvAnimationTileX), 1 - size.Y * (1 + index / uvAnimationTileX));
        });
        if (isDestroy) Object.Destroy();
    }
}
