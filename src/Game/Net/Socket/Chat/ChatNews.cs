namespace Fablemarch.Game.Net.WebSocket;

/// <summary>News for the public chat, as <see cref="SystemChat"/> sends it.</summary>
/// <param name="kind">Number of the kind, as text.</param>
/// <param name="data">See <see cref="SystemChat.data"/>.</param>
public sealed record ChatNews(string kind, string? nickname, string data);
