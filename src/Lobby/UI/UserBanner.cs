using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// A player's banner: cloth, emblem, seal, name, clan and an achievement. Parts that its scene object doesn't contain
/// are left out.
/// </summary>
public sealed class UserBanner : Component
{
    /// <summary>ID of the banner that replaces one which this version of the game doesn't know.</summary>
    const int UnknownBanner = 999;

    /// <summary>
    /// Value of <see cref="BannerScript.Info"/> for banners whose achievement can change while they are shown. Their
    /// data is requested again.
    /// </summary>
    const int ChangingInfo = 12;

    /// <summary>
    /// Number of the first icon that belongs to a banner. The icons before it are the numbers of challenge levels.
    /// </summary>
    const int FirstOwnIcon = 10;

    public string NickName { get; private set; } = "";

    public static Sprite? GET_ICON_IMAGE(int id) => Resources.Load<Sprite>($"banner/b_i_{id}");

    public static Sprite? GET_BACKGROUND_IMAGE(int id) => Resources.Load<Sprite>($"banner/b_p_{id}");

    public static Sprite? GET_ACTOR_IMAGE(int id) => Resources.Load<Sprite>($"banner/b_p_c_{id}");

    public static Sprite? GET_ICON_BACKGROUND_IMAGE(int id) => Resources.Load<Sprite>($"banner/b_i_p_{id}");

    /// <summary>
    /// Returns the small picture that stands for a banner: its icon, or its emblem if it has no icon of its own.
    /// </summary>
    public static Sprite? GetSymbol(BannerScript? banner)
    {
        if (banner == null) return null;
        return banner.ID < FirstOwnIcon ? GET_ACTOR_IMAGE(banner.b_p_c_id) : GET_ICON_IMAGE(banner.ID);
    }

    /// <summary>Requests a player's banner from the server. Until it arrives, nothing is shown.</summary>
    public void SetDataByNickName(string nickname)
    {
        NickName = nickname;
        Object.Active = false;
        BannerInfo.Request(nickname, WhileAlive((BannerInfo reply) =>
        {
            if (nickname != NickName) return; // Another player's banner was requested meanwhile.
            if (reply.IsSucceed()) SetData(reply.banner);
            else if (reply.E == ErrorCode.NobodyFound) ShowNobody();
        }));
    }

    /// <summary>Shows the banner of a player.</summary>
    /// <param name="text">ID of the banner, clan, name of the player and value of the achievement, separated by
    /// semicolons.</param>
    public void SetData(string text)
    {
        if (text.Split(';') is not [var number, var clan, var name, var boast, ..]) return;
        string digits = string.Concat(number.Where(char.IsAsciiDigit));
        if (!int.TryParse(digits, out int id)) return;
        NickName = name;
        Write("Name", name);
        Write("Clan", clan);
        var row = BannerScript.GET(id) ?? BannerScript.GET(UnknownBanner);
        Show("Icon", GetSymbol(row));
        Show("Emblem", row is { b_p_c_id: > 0 } ? GET_ACTOR_IMAGE(row.b_p_c_id) : null);
        Show("Seal", row is { b_i_p_id: > 0 } ? GET_ICON_BACKGROUND_IMAGE(row.b_i_p_id) : null);
        if (row != null) Show("Cloth", GET_BACKGROUND_IMAGE(row.b_p_id));
        Write("Boast", row?.ConvertInfo(boast) ?? "");
        Object.Find("NoneData")?.Active = false;
        Object.Active = true;
    }

    /// <summary>Requests the player's own banner again if its achievement may have changed.</summary>
    public void CheckSelf()
    {
        var user = UserData.Instance;
        if (NickName != "" && NickName == user.Nickname && (int?)BannerScript.GET(user.Banner)?.Info == ChangingInfo)
            SetDataByNickName(NickName);
    }

    void ShowNobody()
    {
        foreach (string part in (ReadOnlySpan<string>)["Icon", "Emblem", "Seal", "Name", "Clan", "Boast"])
            Object.Find(part)?.Active = false;
        Show("Cloth", GET_BACKGROUND_IMAGE(1));
        Object.Find("NoneData")?.Active = true;
        Object.Active = true;
    }

    void Show(string part, Sprite? picture)
    {
        if (Object.Find(part) is not { } there) return;
        there.Active = picture != null;
        there.Get<Image>()!.Sprite = picture;
    }

    /// <summary>Shows a text without interpreting tags, because players choose these names.</summary>
    void Write(string part, string text)
    {
        if (Object.Find(part) is not { } there) return;
        there.Active = true;
        there.GetBelow<Label>(hiddenToo: true)!.ShowVerbatim(text);
    }
}
