namespace Fablemarch.Lobby;

public sealed partial class ChattingPopupManager
{
    /// <summary>One line, ready to be read.</summary>
    public sealed class ChatData
    {
        public Kind kind { get; init; }
        public string nickname { get; init; } = "";

        /// <summary>Its tags count, unless somebody has typed it.</summary>
        public string contents { get; init; } = "";

        /// <summary>In Unix seconds.</summary>
        public int time { get; init; }

        /// <summary>It was said before one came.</summary>
        public bool isRecent { get; init; }

        /// <summary>What news are about.</summary>
        public string data { get; init; } = "";

        public bool IsOwn => nickname == UserData.Instance.Nickname;
    }
}
