namespace Fablemarch.Battle;

/// <summary>
/// Settings for how the film of a chain attack shows heroes with one kind of weapon, or a single hero. The object's
/// name is that of the weapon or hero.
/// </summary>
public sealed class FilmShot : Component
{
    /// <summary>Name of the attack's animation clip.</summary>
    public string Clip { get; set; } = "chain";

    /// <summary>Seconds between the end of the face's close-up and the last hit of the clip.</summary>
    public float Lead { get; set; } = 0.5f;

    /// <summary>Seconds between the last hit of the clip and the still picture.</summary>
    public float Follow { get; set; } = 0.1f;

    /// <summary>Direction of the hero in degrees: 180 looks straight at the camera, less looks to the right.</summary>
    public float Turn { get; set; } = 145;

    /// <summary>Object that flashes with the hit, in the colour of the hero's race.</summary>
    public SceneObject? Spark { get; set; }

    /// <summary>Recorded camera movement around a unit of normal size at the origin.</summary>
    public Clip? Camera { get; set; }

    /// <summary>
    /// Returns the settings for a hero, otherwise those for the hero's weapon, otherwise the first ones.
    /// </summary>
    public static FilmShot Of(SceneObject takes, string hero, string weapon) =>
        (takes.Find(hero) ?? takes.Find(weapon) ?? takes.Children[0]).Get<FilmShot>()!;

    /// <summary>Time of the last hit in a clip, in seconds. <see cref="Lead"/> if the clip has none.</summary>
    internal float BlowIn(Clip clip)
    {
        float last = Lead;
        foreach (var moment in clip.Events)
            if (moment.Name is "DamageEvent" or "ThrowEvent") last = moment.Time;
        return last;
    }
}
