namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// A prepared phrase that the player has chosen, as <see cref="NormalMacroChat"/>, <see cref="ClanMacroChat"/> and
/// <see cref="ConquestMacroChat"/> send it.
/// </summary>
/// <param name="msg">Number of the phrase.</param>
public sealed record ChosenPhrase(int msg);
