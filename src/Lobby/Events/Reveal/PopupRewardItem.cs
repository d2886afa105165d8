using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.SoundManager;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Book that opens to show one reward. While it is closed, its colour only tells whether the reward is valuable.
/// </summary>
public sealed class PopupRewardItem : Component
{
    /// <summary>
    /// Real seconds in the animation of a special reward: until the book opens (BookClosedSeconds), until its light
    /// goes out (LightSeconds), and until the next step (LookSeconds).
    /// </summary>
    const float BookClosedSeconds = 1.8f, LightSeconds = 0.2f, LookSeconds = 0.5f;

    /// <summary>Seconds until the falling book has landed.</summary>
    const float FallSeconds = 0.24f;

    /// <summary>Seconds until a new hero speaks, after the effects around him.</summary>
    const float SpeechDelay = 0.7f;

    Reward reward = new(ResourceType.gold, 0);
    bool isAlone;

    /// <summary>Whether the reward gets a special animation. Its book opens last.</summary>
    public bool isSpecialDirection { get; private set; }

    public required TweenPlayer Closed { get; set; }

    public required Image Book { get; set; }

    public required SceneObject SecretText { get; set; }

    public required SceneObject SecretEffect { get; set; }

    /// <summary>Animation of the reward that appears when the book opens.</summary>
    public required TweenPlayer Inside { get; set; }

    public required SceneObject Burst { get; set; }

    /// <summary>Star behind a reward without a special animation.</summary>
    public required Image Spark { get; set; }

    /// <summary>Right half of the open book.</summary>
    public required Image Back { get; set; }

    /// <summary>Left half of the open book, which turns over with the cover.</summary>
    public required Image Turned { get; set; }

    public required Image Item { get; set; }

    public required Image ItemSub { get; set; }

    /// <summary>Shows heroes and items as figures.</summary>
    public required Portrait Figure { get; set; }

    public required SceneObject Numbers { get; set; }

    public required Label RankText { get; set; }

    public required Label TechText { get; set; }

    public required SceneObject RankEffect { get; set; }

    public required SceneObject TechEffect { get; set; }

    public required Label Value { get; set; }

    /// <summary>Greeting of a new hero. Only shown if he is the only reward.</summary>
    public required SceneObject Speech { get; set; }

    /// <summary>Description of the reward. Only shown if it is the only one.</summary>
    public required SceneObject About { get; set; }

    /// <summary>Short description of the reward. Shown if there are three rewards.</summary>
    public required SceneObject Brief { get; set; }

    /// <summary>The new hero in this book, or null.</summary>
    public HeroData? Newcomer => reward.type == ResourceType.hero ? HeroData.GET(reward.value) : null;

    public ItemScript? Weapon => reward.type == ResourceType.item ? ItemScript.GET(reward.value) : null;

    /// <summary>
    /// Sets the reward that appears when the book on the screen opens. The book itself is hidden until
    /// <see cref="Land"/>.
    /// </summary>
    /// <param name="isAlone">Whether it is the only reward. A hero is then animated.</param>
    public void SetSecret(Reward reward, bool isAlone)
    {
        (this.reward, this.isAlone) = (reward, isAlone);
        isSpecialDirection = isSpecialDirectionCheck(reward.type, reward.value);
        SecretText.Active = isSpecialDirection;
        Book.Sprite = Resources.Load<Sprite>(reward.isSpecial ? "reveal/gold_closed" : "reveal/normal_closed");
        Back.Sprite = Turned.Sprite =
            Resources.Load<Sprite>(reward.isSpecial ? "reveal/gold_itembox" : "reveal/normal_itembox");
        string figure = FigureOf(reward);
        (Figure.Live, Figure.Figure) = (isAlone && reward.type is not ResourceType.item, figure);
        // Draw the picture now, while the book is still closed.
        if (figure != "" && !Figure.Live) Portraits.Of(Loop).Still(figure, Figure.Crop);
        Clear();
    }

    /// <summary>Hides the book and the reward.</summary>
    public void Clear() => Closed.Object.Active = SecretEffect.Active = Inside.Object.Active = false;

    /// <summary>Starts the animation in which the closed book falls onto the table.</summary>
    public void Land()
    {
        Closed.Object.Active = true;
        After(FallSeconds, PlayLanding);
    }

    /// <summary>Animation of a special reward: the book shakes and glows, and then opens.</summary>
    public IEnumerator<Wait> Hold()
    {
        SecretEffect.Active = true;
        Closed.Play("held");
        SoundManager.instance.PlayUISound(UISound.reward_special);
        yield return Wait.RealSeconds(BookClosedSeconds);
        SetData();
        yield return Wait.RealSeconds(LightSeconds);
        SecretEffect.Active = false;
        yield return Wait.RealSeconds(LookSeconds);
    }

    /// <summary>Opens the book and shows the reward.</summary>
    public void SetData()
    {
        Inside.First = Closed.Object.Active ? "on" : "next"; // In a quick series, the book stays open.
        Closed.Finish(); // The book may still be shaking.
        Closed.Play("open");
        (Burst.Active, Spark.Object.Active) = (isSpecialDirection, !isSpecialDirection);
        Spark.Sprite = Resources.Load<Sprite>(reward.isSpecial ? "reveal/burst" : "reveal/spark");
        Figure.Object.Active = Figure.Figure != "";
        Item.Object.Active = !Figure.Object.Active;
        Item.Sprite = Resources.Load<Sprite>(Picture());
        var spray = reward.type == ResourceType.spray ? SprayScript.GET(reward.value) : null;
        Item.Color = spray?.NewColor ?? Color.White;
        ItemSub.Object.Active = spray != null;
        ItemSub.Sprite = spray?.GetRankIcon();
        Value.Text = Name();
        ShowGrowth();
        ShowSpeech();
        Explain();
        Inside.Object.Active = true;
        SoundManager.instance.PlayUISound(SoundOf(reward));
    }

    // The only event is the end of opening, when the cover has turned over.
    protected override void OnCreate() => Closed.Passed = _ => Closed.Object.Active = false;

    void ShowSpeech()
    {
        var unit = isAlone && reward.type == ResourceType.hero ? StageUnitScript.GET(reward.value) : null;
        Speech.Active = unit != null;
        if (unit == null) return;
        Speech.Part<Label>("Words").Text = unit.hero_speech1;
        PlaceSpeech();
        if (Newcomer is { } hero)
            After(SpeechDelay,
                () =>
                    SoundManager.PlayAudioClip(Object.GetOrAdd<SoundChannel>(),
                        SoundManager.instance.GetHeroSound(hero, 1), isStop: true));
    }

    /// <summary>
    /// Places the greeting at the right side of the hero. If a companion stands there, such as a wolf, it would seem to
    /// speak, and the greeting is at the left side.
    /// </summary>
    void PlaceSpeech()
    {
        const float Companion = 0.7f; // Distance by which a companion reaches farther than the things in the hands.
        var reach = Loop.Assets.Load<Model>(Figure.Figure)?.MeasureReach("show") ?? default;
        bool isAtLeft = reach.Y > reach.X + Companion;
        var place = Speech.Get<Image>()!.Rect;
        place.Offset = place.Offset with { X = MathF.Abs(place.Offset.X) * (isAtLeft ? -1 : 1) };
        (Speech.Part("Tail").Active, Speech.Part("TailAtRight").Active) = (!isAtLeft, isAtLeft);
    }

    string DescribeKind() => reward.type switch
    {
        ResourceType.gold => Lang.MSG("GOLD"),
        ResourceType.chip => Lang.MSG("CHIP"),
        ResourceType.ball => Lang.MSG("BALL"),
        ResourceType.ball_Super => Lang.MSG("BALL_SUPER"),
        ResourceType.mod => Lang.MSG("MOD"),
        ResourceType.item => Lang.MSG("ITEM"),
        ResourceType.spray => Lang.MSG("SPRAY"),
        ResourceType.skin => Lang.MSG("SKIN"),
        ResourceType.hero when Newcomer is { } hero => PartOf(hero),
        _ => "",
    };

    string DescribeEffect() => reward.type switch
    {
        ResourceType.gold when isAlone => Lang.MSG("HELP_GOLD"),
        ResourceType.chip when isAlone => Lang.MSG("HELP_CHIP"),
        ResourceType.ball when isAlone => Lang.MSG("HELP_BALL"),
        ResourceType.ball_Super when isAlone => Lang.MSG("HELP_BALL_SUPER"),
        ResourceType.mod => ModScript.GET(reward.value)?.GetBuffStrings() ?? "",
        ResourceType.item when Weapon is { } item => DescribeWeapon(item),
        ResourceType.spray => Lang.MSG("RESULT_DETAIL_SPRAY"),
        ResourceType.hero when Newcomer?.UNIT_SCRIPT is { } unit => DescribeHero(unit),
        _ => "",
    };

    string DescribeWeapon(ItemScript item) =>
        isAlone ? $"{CarrierOf(item)}\n{item.GetExplainedAbility()}" : CarrierOf(item);

    string DescribeHero(StageUnitScript unit) =>
        (isAlone ? unit.GetAtkTypeString() + "\n" : "") + PatternScript.GET(unit.pattern_id)?.GetDesc();

    void Explain()
    {
        string kind = DescribeKind(), words = DescribeEffect();
        (About.Active, Brief.Active) = (isAlone && words != "", !isAlone && kind != "");
        if (kind == "") return;
        (About.Part<Label>("Kind").Text, About.Part<Label>("Words").Text) = (kind, UIColor.OnDark(words));
        Brief.Part<Label>("Line").Text =
            $"<color=amberL>{kind}</color>{(words == "" ? "" : "\n")}{UIColor.OnDark(reward.type == ResourceType.mod ? words : Lang.JoinLines(words))}";
    }

    /// <summary>Returns a hero's role and rank as text.</summary>
    internal static string PartOf(HeroData hero) =>
        Lang.Format("HERO_PART", hero.UNIT_SCRIPT.GetFeatureString(), hero.Rank);

    /// <summary>Text that says for which of the player's heroes an item is best, and whether it improves him.</summary>
    static string CarrierOf(ItemScript item) =>
        EquipmentAdvice.BestHeroFor(item) is not { } hero ? Lang.MSG("WEAPON_FOR_NOBODY")
            : Lang.Format(EquipmentAdvice.WouldImprove(hero, item) ? "WEAPON_BETTER_FOR" : "WEAPON_FITS",
                hero.GetName());

    static void PlayLanding() => SoundManager.instance.PlayEffectSound("book_land");

    /// <summary>Returns the figure to show for a reward.</summary>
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
        RankText.Text = Lang.Format("HERO_RANK_NUMBER", grown.new_rank);
        TechText.Text = Lang.Format("HERO_TECH_NUMBER", grown.new_tech);
        (RankEffect.Active, TechEffect.Active) = (grown.new_rank > grown.rank, grown.new_tech > grown.tech);
    }

    /// <summary>The reward in a book.</summary>
    /// <param name="value">The number of gold, chips or balls. For all other types, the ID.</param>
    public sealed record Reward(ResourceType type, int value, int count = 1,
        BallOpen.UpgradeResult? HeroUpgradeResult = null)
    {
        public bool isSpecial => isSpecialCheck(type, value);
    }

    public static Reward GET_REWARD(ResourceType type, int value, int count, BallOpen.UpgradeResult? upgrade = null) =>
        new(type, value, count, upgrade);

    /// <summary>Whether the reward is valuable, such as a hero or a legendary item. Its book is golden.</summary>
    public static bool isSpecialCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank is UIDefine.RANK.LEGENDARY or UIDefine.RANK.SUPER,
        ResourceType.item => ItemScript.GET(value)?.Rank >= UIDefine.RANK.LEGENDARY,
        ResourceType.skin => SkinScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.spray => SprayScript.GET(value)?.Rank == UIDefine.RANK.LEGENDARY,
        ResourceType.hero or ResourceType.hero_upgrade => true,
        _ => false,
    };

    /// <summary>
    /// Whether the book opens with a special animation. This is so for all valuable rewards except sprays and legendary
    /// mods.
    /// </summary>
    public static bool isSpecialDirectionCheck(ResourceType type, int value) => value > 0 && type switch
    {
        ResourceType.mod => ModScript.GET(value)?.Rank == UIDefine.RANK.SUPER,
        ResourceType.spray => false,
        _ => isSpecialCheck(type, value),
    };
}
