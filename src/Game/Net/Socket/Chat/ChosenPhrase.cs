namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// A prepared phrase that the player has chosen, as <see cref="NormalMacroChat"/> and <see cref="ClanMacroChat"/> send
/// it.
/// </summary>
/// <param name="msg">Number of the phrase.</param>
public sealed record ChosenPhrase(int msg);
