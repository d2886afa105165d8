namespace Fablemarch.Lobby;

/// <summary>The face of whoever stands in the scene under that name.</summary>
public static class ThumbnailManager
{
    [FixedName] public static Sprite? getThumbnail(string name) => HeroFace.GET_FACE_SPRITE(name.Replace("(Clone)", "").Replace("Boss", ""));
}
