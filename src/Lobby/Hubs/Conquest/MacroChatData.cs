namespace Fablemarch.Lobby;

/// <summary>Predefined phrase that a party member says.</summary>
public sealed record MacroChatData(int macroId, string nickname);
