namespace Fablemarch.Battle;

/// <summary>How heroes with one kind of weapon are filmed. In the template, its object has the name of the weapon, or that of a hero.</summary>
public sealed class FilmShot : Component
{
    /// <summary>Clip with the attack.</summary>
    public string Clip { get; set; } = "chain";

    /// <summary>Seconds before the last hit at which the close-up of the face ends.</summary>
    public float Lead { get; set; } = 0.5f;

    /// <summary>Seconds after the last hit at which the still picture begins.</summary>
    public float Follow { get; set; } = 0.1f;

    /// <summary>Direction of the hero in degrees: 180 looks straight at the camera, less looks to the right.</summary>
    public float Turn { get; set; } = 145;

    /// <summary>Object that flashes with the hit, in the colour of the race.</summary>
    public SceneObject? Spark { get; set; }

    /// <summary>Camera movement around a unit of normal size at the origin.</summary>
    public Clip? Camera { get; set; }

    /// <summary>Returns the settings for a hero, or else those for its weapon.</summary>
    public static FilmShot Of(SceneObject takes, string hero, string weapon) => (takes.Find(hero) ?? takes.Find(weapon) ?? takes.Children[0]).Get<FilmShot>()!;

    /// <summary>Time of the last hit in a clip, in seconds.</summary>
    internal float BlowIn(Clip clip)
    {
        float last = Lead;
        foreach (var moment in clip.Events)
            if (moment.Name is "DamageEvent" or "ThrowEvent") last = moment.Time;
        return last;
    }
}
