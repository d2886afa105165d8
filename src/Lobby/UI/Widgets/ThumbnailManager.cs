namespace Fablemarch.Lobby;

/// <summary>Finds the picture of a unit's face by the name of its scene object.</summary>
public static class ThumbnailManager
{
    [FixedName] public static Sprite? getThumbnail(string name) =>
        HeroFace.GET_FACE_SPRITE(name.Replace("(Clone)", "").Replace("Boss", ""));
}
