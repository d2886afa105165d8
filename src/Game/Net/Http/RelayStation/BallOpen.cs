using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that opens one ball (a container of random rewards), or <see cref="MANY"/> at once.</summary>
public sealed class BallOpen : BackgroundRequest
{
    /// <summary>A request opens a single ball, or exactly this number of normal ones.</summary>
    public const int MANY = 1000;

    public OpenResult[] r_mod { get; set; } = [];

    public OpenResult[] r_item { get; set; } = [];

    public OpenResult[] r_spray { get; set; } = [];

    public UpgradeResult[] r_hero_upgrade { get; set; } = [];

    public int[] r_hero { get; set; } = [];

    public int[] r_skin { get; set; } = [];

    public int[] r_gold { get; set; } = [];

    public int[] r_chip { get; set; } = [];

    public bool is_super { get; set; }

    public int ball { get; set; }

    public int ball_super { get; set; }

    public int open_ball_super { get; set; }

    public int count { get; set; }

    /// <summary>All rewards from the opened balls, including those that were sent by mail.</summary>
    public AddResourceData addOpenResultData { get; private set; } = new();

    /// <summary>Rewards from the opened balls, without those that were sent by mail.</summary>
    internal AddResourceData addresourceData { get; private set; } = new();

    protected override string[] Needed => ["ball", "ball_super", "count"];

    /// <param name="super">1 for a super ball, 0 for normal balls.</param>
    public static void Request(int super, int count, Action<BallOpen>? callback) => Ask(new { super, count }, callback);

    public override void Succeed()
    {
        UserData.Instance.UpdateBalls(ball, ball_super);
        foreach (var bundle in (AddResourceData[])[addOpenResultData, addresourceData])
        {
            bundle.AddGold(r_gold).AddChip(r_chip);
            foreach (int id in r_hero) bundle.AddHero(id);
            foreach (var upgrade in r_hero_upgrade) bundle.AddHeroUpgrade(upgrade);
            foreach (int id in r_skin) bundle.AddSkin(id);
        }
        foreach (var entry in r_mod) Sort(entry, (bundle, id, count) => bundle.AddMod(id, count));
        foreach (var entry in r_item) Sort(entry, (bundle, id, count) => bundle.AddItem(id, count));
        foreach (var entry in r_spray) Sort(entry, (bundle, id, count) => bundle.AddSpray(id, count));

        if (count < 2)
            UserData.Instance.IncResouce(is_super ? RewardPlace.BallSuper : RewardPlace.Ball, addresourceData, "",
                true);
        else RecordMany();
        UserRecord.Instance.UpdateOpenCount(is_super ? 0 : count, is_super ? 1 : 0, 0, 0);
        UIDataManager.Instance.SetSuperBallOpenCount(
            ValueOr(open_ball_super, UIDataManager.Instance.SuperBallOpenCount));
    }

    void Sort(OpenResult entry, Action<AddResourceData, int, int> add)
    {
        add(addOpenResultData, entry.id, entry.count);
        if (NotByMail(entry.id, entry.message) != 0) add(addresourceData, entry.id, entry.count);
    }

    /// <summary>Adds the rewards of several balls to the history, with one entry for each kind.</summary>
    void RecordMany()
    {
        addresourceRecordDataGold();
        addresourceRecordDataChip();
        addresourceRecordDataMod();
        addresourceRecordDataItem();
        addresourceRecordDataSpray();
        addresourceRecordDataHero();
        addresourceRecordDataHeroUpgrade();
        addresourceRecordDataSkin();
        RecordManager.Instance.SaveData(RecordData.Kind.GetInfo);
        RecordManager.Instance.SaveData(RecordData.Kind.New);
    }

    void addresourceRecordDataGold() => Record(new AddResourceData().AddGold(r_gold));

    void addresourceRecordDataChip() => Record(new AddResourceData().AddChip(r_chip));

    void addresourceRecordDataMod() => RecordEach(r_mod, entry => new AddResourceData().AddMod(entry.id, entry.count));

    void addresourceRecordDataItem() =>
        RecordEach(r_item, entry => new AddResourceData().AddItem(entry.id, entry.count));

    void addresourceRecordDataSpray() =>
        RecordEach(r_spray, entry => new AddResourceData().AddSpray(entry.id, entry.count));

    void addresourceRecordDataHero()
    {
        foreach (int id in r_hero) Record(new AddResourceData().AddHero(id));
    }

    void addresourceRecordDataHeroUpgrade()
    {
        foreach (var upgrade in r_hero_upgrade) Record(new AddResourceData().AddHeroUpgrade(upgrade));
    }

    void addresourceRecordDataSkin()
    {
        foreach (int id in r_skin) Record(new AddResourceData().AddSkin(id));
    }

    static void RecordEach(OpenResult[] entries, Func<OpenResult, AddResourceData> bundle)
    {
        foreach (var entry in entries)
            if (!entry.message) Record(bundle(entry));
    }

    static void Record(AddResourceData bundle) =>
        UserData.Instance.IncResouce(RewardPlace.Ball, bundle, MANY.ToString("#,##0", CultureInfo.InvariantCulture),
            false);

    public sealed record OpenResult
    {
        public int id { get; set; }

        public int count { get; set; }

        /// <summary>Whether the reward was sent by mail.</summary>
        public bool message { get; set; }
    }

    public sealed record UpgradeResult
    {
        public int id { get; set; }

        public int new_rank { get; set; }

        public int new_tech { get; set; }

        public int rank { get; set; }

        public int tech { get; set; }
    }
}
