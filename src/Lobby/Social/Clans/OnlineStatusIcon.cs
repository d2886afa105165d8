using static Fablemarch.Game.ClanData;

namespace Fablemarch.Lobby;

/// <summary>Shows a clan member as a mug, which steams while he is online.</summary>
static class OnlineStatusIcon
{
    const int MugPictures = 6; // Number of pictures of mugs. Each player always has the same one.

    /// <summary>
    /// Shows the members side by side. Empty cells complete the last row, so that the shelf has no gap.
    /// </summary>
    public static void Show<T>(Grid shelf, IReadOnlyList<T> members, Action<SceneObject, T> fill) where T : class
    {
        int row = Math.Max(1, (int)(shelf.Object.Get<Rect>()!.Size.X / shelf.Cell.X));
        shelf.Show([.. members, .. new T?[(row - members.Count % row) % row]], (cell, member) =>
        {
            foreach (var part in cell.Children) part.Active = member != null || part.Name == "Shelf";
            cell.Get<Button>()!.Usable = member != null;
            if (member != null) fill(cell, member);
            else cell.Name = "";
        });
    }

    public static void ShowMember(SceneObject cell, string nickname, int grade, int contribution, bool isOwn,
        bool isChosen)
    {
        bool isGuest = grade == (int)CLAN_GRADE.NONE,
            isHere = isOwn && ClanData.Instance.connect_member_list.Contains(nickname);
        cell.Name = nickname;
        var name = cell.Part<Label>("NameText");
        name.ShowVerbatim(
            isGuest
                ? $"{nickname} ({Lang.MSG("CLAN_WAIT_MEMBER")})"
                : $"{nickname} ({Lang.Format("BATTLE_RESULT_POINT", contribution)})");
        name.Color = grade == (int)CLAN_GRADE.MASTER
            ? UIColor.GetColor(UIColor.Color.YELLOW)
            : Interface.Get(Loop.Current).Palette[isHere || !isOwn ? "cream" : "stone"];
        cell.Part("Steam").Active = isHere;
        cell.Part<Image>("ButtonImage").Sprite =
            Resources.Load<Sprite>($"room/mug_{nickname.Sum(letter => letter) % MugPictures + 1}");
        cell.Part("MasterImage").Active = grade == (int)CLAN_GRADE.MASTER;
        cell.Part("ManagerImage").Active = grade == (int)CLAN_GRADE.MANAGER;
        cell.Part("ChoiceImage").Active = isChosen;
    }
}
