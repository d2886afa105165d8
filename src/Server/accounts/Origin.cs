namespace Fablemarch.Server;

/// <summary>Where something comes from. Letter box and history tell it in the player's language, with two words in their places: a tale and how far it is told, a hero and his hours.</summary>
sealed record Origin(Origin.Place From, string First = "", string Second = "")
{
    /// <summary>As the game numbers them. Whoever gives from another place adds it.</summary>
    public enum Place
    {
        World = 0,
        Exploration = 18,
        StageRandomBall = 22,
        ItemEquipOff = 52,
    }
}
