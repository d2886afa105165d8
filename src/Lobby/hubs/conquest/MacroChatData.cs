namespace Fablemarch.Lobby;

/// <summary>A phrase that somebody at the fire says.</summary>
public sealed record MacroChatData(int macroId, string nickname);
