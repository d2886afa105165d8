namespace Fablemarch.Lobby;

/// <summary>Checks texts that a player has typed for others.</summary>
static class WritableText
{
    /// <summary>
    /// Whether the fonts contain every character of a text. If not, a message asks the player to choose others.
    /// </summary>
    public static bool Check(string text)
    {
        if (Interface.Get(Loop.Current).CanWrite(text)) return true;
        PopupMessage.MSG_WARNING(null, Lang.MSG("CHAT_NO_SIGN"), true, null);
        return false;
    }
}
