namespace Fablemarch.Lobby;

/// <summary>A phrase that a party member says.</summary>
public sealed record MacroChatData(int macroId, string nickname);
