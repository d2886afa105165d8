using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

// Announces the player's successes to others. He sees his own news when the server sends it back.
public sealed partial class ChattingPopupManager
{
    /// <summary>Lowest grade of a legendary weapon that is announced in the chat.</summary>
    const int LowestAnnouncedGrade = 4;

    /// <summary>Levels of rank and tech that are announced in the chat when a hero reaches them.</summary>
    static readonly IReadOnlyList<int> UP_GRADE_LIST = [70, 75, 80, 85, 90, 95, 99];

    public void AddLooting(RewardPlace place, AddResourceData resourceData, string data)
    {
        if (!RecordManager.IS_SEND_PLACE_LOOTING_CHATTING(place)) return;
        foreach (int id in resourceData.item)
            if (ItemScript.GET(id) is { Rank: >= UIDefine.RANK.LEGENDARY, Grade: >= LowestAnnouncedGrade })
                Tell(new() { item_id = id });
        foreach (int id in resourceData.skin)
            if (SkinScript.GET(id) is { Rank: UIDefine.RANK.LEGENDARY }) Tell(new() { skin_id = id });
        foreach (int id in resourceData.mod)
            if (ModScript.GET(id) is { Rank: UIDefine.RANK.SUPER }) Tell(new() { mod_id = id });
        foreach (int id in resourceData.hero) Tell(new() { hero_id = id });

        void Tell(LootingData find)
        {
            // The content of mails is private.
            find = find with { place = (int)place, data = place == RewardPlace.MessageAdmin ? "" : data };
            SendNews(Kind.Looting, find);
            ClanChatting.Tell(find);
        }
    }

    public void AddReview(int id) => SystemChat.REQ((int)Kind.Review, $"{id}");

    public void AddReview(int id1, int id2, int id3, int id4, int id5) =>
        SystemChat.REQ((int)Kind.Review, $"{id1},{id2},{id3},{id4},{id5}");

    public void AddRankUp(int heroId, int resultRank) => AddRaise(Kind.RankUp, heroId, resultRank);

    public void AddTechUp(int heroId, int resultTech) => AddRaise(Kind.TechUp, heroId, resultTech);

    /// <summary>Asks the player to confirm before one of his items or mods is shared in the public chat.</summary>
    public static void AskToShare(string name, Action share) =>
        PopupMessage.QUESTION(null, "", Lang.Format("CHATTING_SHARE_QUESTION", name), "", modal: true, share, null);

    public void AddItemInfo(int itemId) => Show(new() { item_id = itemId });

    public void AddModInfo(int modId) => Show(new() { mod_id = modId });

    static void AddRaise(Kind kind, int hero, int value)
    {
        if (UP_GRADE_LIST.Contains(value)) SendNews(kind, new UpgradeData { hero_id = hero, value = value });
    }

    void Show(InfoData thing)
    {
        SendNews(Kind.Info, thing);
        OnChattingPanel();
    }

    static void SendNews(Kind kind, object about) => SystemChat.REQ((int)kind, MessageJson.Write(about));
}
