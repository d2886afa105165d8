namespace Fablemarch.Server;

/// <summary>Where something comes from. Letter box and history tell it in the player's language, with two words in
/// their places: a tale and how far it is told, a hero and his hours.</summary>
sealed record RewardSource(RewardPlace From, string First = "", string Second = "");
