namespace Fablemarch.Battle;

/// <summary>How one who carries a certain weapon is filmed on his page. In the template of the film it
/// hangs on an object with the weapon's name, or with his own.</summary>
public sealed class FilmShot : Component
{
    /// <summary>The clip in which he strikes.</summary>
    public string Clip { get; set; } = "chain";

    /// <summary>So many seconds before its last blow the picture leaves his face.</summary>
    public float Lead { get; set; } = 0.5f;

    /// <summary>So many seconds after it he stands still and becomes an illustration.</summary>
    public float Follow { get; set; } = 0.1f;

    /// <summary>Where he looks: 180 is straight at the spectator, less is to the right.</summary>
    public float Turn { get; set; } = 145;

    /// <summary>What flashes with the blow, in the light of his race.</summary>
    public SceneObject? Spark { get; set; }

    /// <summary>Moves the eye of the film about somebody of ordinary size, who stands at 0.</summary>
    public Clip? Camera { get; set; }

    /// <summary>The one for a hero: his own, or that of his weapon.</summary>
    public static FilmShot Of(SceneObject takes, string hero, string weapon) => (takes.Find(hero) ?? takes.Find(weapon) ?? takes.Children[0]).Get<FilmShot>()!;

    /// <summary>When the last blow of the clip falls.</summary>
    internal float BlowIn(Clip clip)
    {
        float last = Lead;
        foreach (var moment in clip.Events)
            if (moment.Name is "DamageEvent" or "ThrowEvent") last = moment.Time;
        return last;
    }
}
