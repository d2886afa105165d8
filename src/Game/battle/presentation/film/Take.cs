namespace Fablemarch.Game;

/// <summary>How one who carries a certain weapon is filmed on his page. In the template of the film it hangs on an object with the weapon's name.</summary>
public sealed class Take : Component
{
    /// <summary>The clip in which he strikes.</summary>
    public string Clip { get; set; } = "chain";

    /// <summary>Seconds into that clip: so far he has come when the picture leaves his face.</summary>
    public float Ready { get; set; } = 0.4f;

    /// <summary>Seconds into that clip: there he stands still and becomes an illustration.</summary>
    public float Hold { get; set; } = 0.65f;

    /// <summary>Where he looks: 180 is straight at the spectator, less is to the right.</summary>
    public float Turn { get; set; } = 145;

    /// <summary>From which side his blow is drawn, see <see cref="SlashEffect.Tilt"/>; a shot has none.</summary>
    public float? Tilt { get; set; }

    /// <summary>Moves the eye of the film about somebody of ordinary size, who stands at 0.</summary>
    public Clip? Camera { get; set; }
}
