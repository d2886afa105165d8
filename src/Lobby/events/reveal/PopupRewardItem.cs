using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.SoundManager;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>One little book with a reward in it. Closed it tells nothing but that it is rare.</summary>
public sealed class PopupRewardItem : Component
{
    /// <summary>In real seconds: how long nobody breathes, how long light still leaks, and a moment to look.</summary>
    const float Held = 1.8f, Leaking = 0.2f, Looking = 0.5f;

    /// <summary>From above until it lies there, in seconds.</summary>
    const float Fall = 0.24f;

    /// <summary>From there on a newcomer speaks: he stands, and the light has settled.</summary>
    const float Breath = 0.7f;

    Reward reward = new(ResourceType.gold, 0);
    bool isAlone;

    /// <summary>It is rare, and opens last.</summary>
    public bool isSpecialDirection { get; private set; }

    public required TweenPlayer Closed { get; set; }

    public required Image Book { get; set; }

    public required SceneObject SecretText { get; set; }

    public required SceneObject SecretEffect { get; set; }

    /// <summary>What stands up when it opens.</summary>
    public required TweenPlayer Inside { get; set; }

    public required SceneObject Burst { get; set; }

    public required Image Back { get; set; }

    public required Image Item { get; set; }

    public required Image ItemSub { get; set; }

    /// <summary>Heroes and what they hold, out of the same hand as everywhere.</summary>
    public required Portrait Figure { get; set; }

    public required SceneObject Numbers { get; set; }

    public required Label RankText { get; set; }

    public required Label TechText { get; set; }

    public required SceneObject RankEffect { get; set; }

    public required SceneObject TechEffect { get; set; }

    public required Label Value { get; set; }

    /// <summary>What a newcomer says who has the stage for himself.</summary>
    public required SceneObject Speech { get; set; }

    /// <summary>What a thing is and does that has the stage for itself.</summary>
    public required SceneObject About { get; set; }

    /// <summary>In short, where three lie side by side.</summary>
    public required SceneObject Brief { get; set; }

    /// <summary>The hero who joins out of this book.</summary>
    public HeroData? Newcomer => reward.type == ResourceType.hero ? HeroData.GET(reward.value) : null;

    public ItemScript? Weapon => reward.type == ResourceType.item ? ItemScript.GET(reward.value) : null;

    /// <summary>Puts the reward into its book, closed, and nothing of it is to be seen yet.</summary>
    /// <param name="isAlone">A hero who has the stage for himself moves.</param>
    public void SetSecret(Reward reward, bool isAlone)
    {
        (this.reward, this.isAlone) = (reward, isAlone);
        isSpecialDirection = isSpecialDirectionCheck(reward.type, reward.value);
        SecretText.Active = isSpecialDirection;
        Book.Sprite = Resources.Load<Sprite>(reward.isSpecial ? "reveal/gold_closed" : "reveal/normal_closed");
        Back.Sprite = Resources.Load<Sprite>(reward.isSpecial ? "reveal/gold_itembox" : "reveal/normal_itembox");
        string figure = FigureOf(reward);
        (Figure.Live, Figure.Figure) = (isAlone && reward.type is not ResourceType.item, figure);
        if (figure != "" && !Figure.Live) Portraits.Of(Loop).Still(figure, Figure.Crop); // It is drawn while the book is still closed.
        Clear();
    }

    /// <summary>Nothing but the empty stage.</summary>
    public void Clear() => Closed.Object.Active = SecretEffect.Active = Inside.Object.Active = false;

    public void Land()
    {
        Closed.Object.Active = true;
        After(Fall, Thump);
    }

    /// <summary>The rare one shivers, light leaks out, and it bursts open.</summary>
    public IEnumerator<Wait> Hold()
    {
        SecretEffect.Active = true;
        Closed.Play("held");
        SoundManager.instance.PlayUISound(UISound.reward_special);
        yield return Wait.RealSeconds(Held);
        SetData();
        yield return Wait.RealSeconds(Leaking);
        SecretEffect.Active = false;
        yield return Wait.RealSeconds(Looking);
    }

    /// <summary>It falls open.</summary>
    public void SetData()
    {
        Closed.Object.Active = false;
        Burst.Active = isSpecialDirection;
        Figure.Object.Active = Figure.Figure != "";
        Item.Object.Active = !Figure.Object.Active;
        Item.Sprite = Resources.Load<Sprite>(Picture());
        var dye = reward.type == ResourceType.spray ? SprayScript.GET(reward.value) : null;
        Item.Color = dye?.NewColor ?? Color.White;
        ItemSub.Object.Active = dye != null;
        ItemSub.Sprite = dye?.GetRankIcon();
        Value.Text = Name();
        ShowGrowth();
        Greet();
        Explain();
        Inside.Object.Active = true;
        SoundManager.instance.PlayUISound(SoundOf(reward));
    }

    void Greet()
    {
        var unit = isAlone && reward.type == ResourceType.hero ? StageUnitScript.GET(reward.value) : null;
        Speech.Active = unit != null;
        if (unit == null) return;
        Speech.Part<Label>("Words").Text = unit.hero_speech1;
        if (Newcomer is { } hero)
            After(Breath, () => SoundManager.PlayAudioClip(Object.GetOrAdd<SoundChannel>(), SoundManager.instance.GetHeroSound(hero, 1), isStop: true));
    }

    void Explain()
    {
        string kind = reward.type switch
        {
            ResourceType.mod => Lang.MSG("MOD"),
            ResourceType.item => Lang.MSG("ITEM"),
            ResourceType.spray => Lang.MSG("SPRAY"),
            ResourceType.skin => Lang.MSG("SKIN"),
            ResourceType.hero when Newcomer is { } hero => PartOf(hero),
            _ => "",
        };
        string words = reward.type switch
        {
            ResourceType.mod => ModScript.GET(reward.value)?.GetBuffStrings() ?? "",
            ResourceType.item when Weapon is { } weapon => isAlone ? $"{CarrierOf(weapon)}\n{weapon.GetExplainedAbility()}" : CarrierOf(weapon),
            ResourceType.spray => Lang.MSG("RESULT_DETAIL_SPRAY"),
            ResourceType.hero when Newcomer?.UNIT_SCRIPT is { } unit =>
                (isAlone ? unit.GetAtkTypeString() + "\n" : "") + PatternScript.GET(unit.pattern_id)?.GetDesc(),
            _ => "",
        };
        (About.Active, Brief.Active) = (isAlone && words != "", !isAlone && kind != "");
        if (kind == "") return;
        (About.Part<Label>("Kind").Text, About.Part<Label>("Words").Text) = (kind, UIColor.OnDark(words));
        Brief.Part<Label>("Line").Text = $"<color=amberL>{kind}</color>{(words == "" ? "" : "\n")}{UIColor.OnDark(Lang.IN_ONE_LINE(words))}";
    }

    /// <summary>What he plays among five, and how far he is.</summary>
    internal static string PartOf(HeroData hero) => Lang.FORMAT("HERO_PART", hero.UNIT_SCRIPT.GetFeatureString(), hero.Rank);

    /// <summary>Whether there is anything to be glad about.</summary>
    static string CarrierOf(ItemScript weapon) => EquipmentAdvice.BestHeroFor(weapon) is not { } hero ? Lang.MSG("WEAPON_FOR_NOBODY")
        : Lang.FORMAT(EquipmentAdvice.WouldImprove(hero, weapon) ? "WEAPON_BETTER_FOR" : "WEAPON_FITS", hero.GetName());

    static void Thump() => SoundManager.instance.PlayEffectSound("book_land");

    static string FigureOf(Reward reward) => reward.type switch
    {
        ResourceType.hero or ResourceType.hero_upgrade => StageUnitScript.GET(reward.value)?.template ?? "",
        ResourceType.skin => SkinScript.GET(reward.value)?.GetFace() ?? "",
        ResourceType.item => $"item_{ItemScript.GET(reward.value)?.ImageID}",
        _ => "",
    };

    static UISound SoundOf(Reward reward) => (reward.type, reward.isSpecial) switch
    {
        (ResourceType.gold, _) => UISound.reward_gold,
        (ResourceType.chip, _) => UISound.reward_chip,
        (ResourceType.skin or ResourceType.hero, false) => UISound.reward_hero,
        (ResourceType.skin or ResourceType.hero, true) => UISound.reward_hero_cri,
        (ResourceType.spray, false) => UISound.reward_spray,
        (ResourceType.spray, true) => UISound.reward_spray_cri,
        (_, false) => UISound.reward_item,
        _ => UISound.reward_item_cri,
    };

    string Picture() => reward.type switch
    {
        ResourceType.gold => "etc/gold_big",
        ResourceType.chip => "etc/chip_big",
        ResourceType.ball => "etc/ball_normal",
        ResourceType.ball_Super => "etc/ball_super",
        ResourceType.mod => $"mod/mod_{ModScript.GET(reward.value)?.ImageID}",
        ResourceType.spray => "etc/spray_color",
        _ => "",
    };

    string Name()
    {
        string? name = reward.type switch
        {
            ResourceType.mod => ModScript.GET(reward.value)?.GetNameWithColor(),
            ResourceType.item => ItemScript.GET(reward.value)?.GetNameWithColor(),
            ResourceType.spray => SprayScript.GET(reward.value)?.GetColorNameWithRankColor(),
            ResourceType.skin => SkinScript.GET(reward.value)?.GetNameWithColor(),
            ResourceType.hero or ResourceType.hero_upgrade => StageUnitScript.GET(reward.value)?.name,
            _ => reward.value.ToString("#,##0", Lang.Notation),
        };
        return UIColor.OnDark(reward.count < 2 ? name ?? "" : UIDefine.TEXT_WITH_COUNT(name ?? "", reward.count));
    }

    void ShowGrowth()
    {
        var grown = reward.HeroUpgradeResult;
        Numbers.Active = grown != null;
        if (grown == null) return;
        RankText.Show(grown.new_rank);
        TechText.Show(grown.new_tech);
        (RankEffect.Active, TechEffect.Active) = (grown.new_rank > grown.rank, grown.new_tech > grown.tech);
    }

    /// <summary>What is in one book.</summary>
    /// <param name="value">The amount of money and balls; of anything else its number in the tables.</param>
    public sealed record Reward(ResourceType type, int value, int count = 1, BallOpen.UpgradeResult? HeroUpgradeResult = null)
    {
        public bool isSpecial => isSpecialCheck(type, value);
    }

    public static Reward GET_REWARD(ResourceType type, int value, int count, BallOpen.UpgradeResult? upgrade = null) => new(type, value, count, upgrade);

    /// <summary>Whether it comes in a golden book.</summary>
    public static bool isSpecialCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank is UIDefine.RANK.LEGENDARY or UIDefine.RANK.SUPER,
        ResourceType.item => ItemScript.GET(value)?.Rank >= UIDefine.RANK.LEGENDARY,
        ResourceType.skin => SkinScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.spray => SprayScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.hero or ResourceType.hero_upgrade => true,
        _ => false,
    };

    /// <summary>Whether everybody holds his breath before it opens.</summary>
    public static bool isSpecialDirectionCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank == UIDefine.RANK.SUPER,
        ResourceType.spray => false,
        _ => isSpecialCheck(type, value),
    };
}
