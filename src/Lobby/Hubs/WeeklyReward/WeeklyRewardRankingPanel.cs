using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Ranking of a weekly reward. Tapping a player shows his lineup.</summary>
public sealed class WeeklyRewardRankingPanel : Screen
{
    /// <summary>Number of players in the list. A player with a lower rank sees his own in a separate row.</summary>
    const int ListedPlayers = 50;

    RewardRankUser[] users = [];
    string chosen = "";

    public required ScrollList rankList { get; set; }
    public required SceneObject NoListPanel { get; set; }
    public required SceneObject MyRank { get; set; }

    /// <summary>Called when the player taps a row.</summary>
    public Action<RewardRankUser>? ClickAction { get; set; }

    public void Clear()
    {
        (users, chosen) = ([], "");
        rankList.Show(users, Write);
        NoListPanel.Active = MyRank.Active = false;
    }

    public void Show(RewardInfoHandler reply)
    {
        (users, chosen) = (reply.list, "");
        NoListPanel.Active = users.Length == 0;
        rankList.Show(users, Write);
        SlideIn.Play(rankList.Object);
        MyRank.Active = reply.my_rank > ListedPlayers;
        if (MyRank.Active)
            Write(MyRank,
                new() { rank = reply.my_rank, nickname = UserData.Instance.Nickname ?? "", score = reply.my_score });
    }

    public void SetSelected(string nickname)
    {
        chosen = nickname;
        rankList.Refresh();
    }

    void Write(SceneObject line, RewardRankUser user)
    {
        line.Find("Choice")?.Active = user.nickname == chosen;
        line.Part<Label>("Rank").Text = WeeklyRewardInfoPanel.Place(user.rank);
        line.Part<Label>("NickName").ShowVerbatim(user.nickname);
        line.Part<Label>("Score").Text = Lang.Format("BATTLE_RESULT_POINT", user.score);
        line.Get<Button>()!.Tapped = () => ClickAction?.Invoke(user);
    }
}
