namespace Fablemarch.Game;

/// <summary>How one who carries a certain weapon is filmed on his page. In the template of the film it hangs on an object with the weapon's name.</summary>
public sealed class Take : Component
{
    /// <summary>The clip in which he strikes.</summary>
    public string Clip { get; set; } = "chain";

    /// <summary>Seconds into that clip: there it begins, just before the blow.</summary>
    public float Ready { get; set; } = 0.4f;

    /// <summary>There he stands still and becomes an illustration.</summary>
    public float Hold { get; set; } = 0.65f;

    /// <summary>Where he looks: 180 is straight at the spectator, less is to the right.</summary>
    public float Turn { get; set; } = 145;

    /// <summary>What flashes with the blow, in the light of his race.</summary>
    public SceneObject? Spark { get; set; }

    /// <summary>Moves the eye of the film about somebody of ordinary size, who stands at 0.</summary>
    public Clip? Camera { get; set; }
}
