namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A line that the player has typed, as <see cref="NormalChat"/> and <see cref="ClanChat"/> send it.</summary>
public sealed record TypedLine(string msg);
