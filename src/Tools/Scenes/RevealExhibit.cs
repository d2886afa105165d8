/*
 * Shows the popup that opens rewards. Open reads the settings and calls Next, which opens a popup
 * and passes itself as the callback, so that one popup can follow another with the same choices.
 * Sample finds a fitting reward in the game's script lists, so the tables must be loaded first by
 * UIDataManager. Only with=newcomer takes another path: it signs in and lets Join hand over a new
 * hero on the research screen.
 */
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Tools;

public sealed class RevealExhibit : Exhibit
{
    public override string About =>
        "the animations for opened rewards: with=hero, mod, spray and other types, three, speed or newcomer (a new hero for research), hero=60 (that hero), way=AutoOpen, rare=no for plain balls";

    public override float Moment => 3.5f;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var way = settings.Choice("way", OpenType.NormalOpen);
        string with = settings.Text("with", "three");
        bool isRare = settings.Text("rare") != "no";
        int hero = (int)settings.Number("hero");
        if (with == "newcomer") ExhibitSignIn.Enter(Join);
        else Next();

        // A hero above 0 wins over with: hero=60 and with=mod give hero 60. The array of three
        // ignores rare.
        PopupRewardItem.Reward[] Choose()
        {
            if (hero > 0) return [new(ResourceType.hero, hero)];
            return with == "three" ? Three : [Sample(settings.Choice("with", ResourceType.hero), isRare)];
        }

        void Next()
        {
            // This branch does not call Choose, so hero, rare and way have no effect on it.
            if (with == "speed") OPEN_SPEED(null, OpenKind.ball, "1,216", null, Next);
            else
                OPEN(null, isRare ? OpenKind.ball_super : OpenKind.ball, way, "38",
                    Choose(), null, Next);
        }
    }

    static void Join()
    {
        // The handler is attached before the flow starts, so that it is there when the scene has
        // loaded. First throws if the player owns all heroes already.
        GameMaster.Instance.SceneLoaded += static _ =>
            UserData.Instance.IncResouce(RewardPlace.Research,
                new AddResourceData().AddHero(HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn).ID), "",
                recoedSave: false);
        GameMaster.Instance.SceneToUIFlow(View.research, nameof(ResearchScript.KIND.HERO));
    }

    static PopupRewardItem.Reward[] Three =>
        [Sample(ResourceType.gold, false), Sample(ResourceType.item, true), Sample(ResourceType.mod, false)];

    /// <summary>Returns a sample reward of a type.</summary>
    internal static PopupRewardItem.Reward Sample(ResourceType type, bool isRare)
    {
        // For a rare reward, mods and items are looked up as SUPER, skins and sprays as LEGENDARY.
        // The first entry of that rank is taken, and First throws if the list has none.
        var gear = isRare ? UIDefine.RANK.SUPER : UIDefine.RANK.RARE;
        var look = isRare ? UIDefine.RANK.LEGENDARY : UIDefine.RANK.RARE; // Skins and dyes have no higher rank.
        switch (type)
        {
            case ResourceType.mod: return new(type, ModScript.GET_LIST().First(mod => mod.Rank == gear).ID, 3);
            case ResourceType.item: return new(type, ItemScript.GET_LIST().First(item => item.Rank == gear).ID);
            case ResourceType.skin: return new(type, SkinScript.GET_LIST().First(skin => skin.Rank == look).ID);
            case ResourceType.spray: return new(type, SprayScript.GET_LIST().First(spray => spray.Rank == look).ID, 2);
            case ResourceType.hero: return new(type, StageUnitScript.GET("raijin")!.id);
            case ResourceType.hero_upgrade:
                return new(type, StageUnitScript.GET("joan")!.id, 1,
                    new() { rank = 30, new_rank = 31, tech = 22, new_tech = 22 });
            // Types without a case, such as gold, get 4000 whether rare or not.
            default: return new(type, 4000);
        }
    }
}
