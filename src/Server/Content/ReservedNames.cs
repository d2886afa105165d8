using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Names that the game shows as senders of news and letters, in all languages. No player can have one of them.
/// </summary>
sealed class ReservedNames
{
    /// <summary>Texts that stand before lines of the chat and under letters, by their file.</summary>
    static readonly (string File, string Key)[] senders =
        [("common", "CLAN"), ("labels", "CHAT_TAB_NEWS"), ("letters", "LETTER_SENDER"), ("modes", "JOE_NAME")];

    /// <summary>Names that suggest the operator of the server, in all languages of the game.</summary>
    static readonly string[] operators =
    [
        "Admin", "Administrator", "Moderator", "Server", "System", "Support", "관리자", "운영자", "서버", "시스템",
        "Administrador", "Moderador", "Servidor", "Sistema",
        "管理员", "服务器", "系统", "管理者", "運営", "サーバー", "システム",
    ];

    readonly HashSet<string> names;

    /// <param name="read">Returns the texts of a file by key and language.</param>
    public ReservedNames(Func<string, Dictionary<string, Dictionary<string, string>>> read)
    {
        names = [.. operators];
        foreach (var (file, key) in senders)
            foreach (var (language, name) in read(file)[key])
                if (language != "use") names.Add(name.Replace(" ", "", StringComparison.Ordinal));
    }

    /// <summary>Whether a name is reserved or looks like a reserved one.</summary>
    public bool Contains(string name) => names.Any(reserved => NameLetters.AreAlike(reserved, name));
}
