using System.Text.Json.Serialization;
using Fablemarch.Game.Net;

namespace Fablemarch.Game;

// Contents of the settings files.
public sealed partial class SettingManager
{
    /// <summary>Content of the settings file. Flags are stored as 0 or 1.</summary>
    public sealed class SettingData
    {
        public const int SETTING_COUNT = 13; // Number of settings for what battles display.

        public static IReadOnlyList<bool> qualityPool { get; } = [true, true, true, true, false, false, false, false,
            true, true, false, false, true];

        public static IReadOnlyList<bool> qualityFair { get; } = [true, true, true, true, false, true, true, true, true,
            true, false, true, true];

        public int connectCount { get; set; }

        public int pushAdvertisement { get; set; } = 1;

        public int pushAnnounce { get; set; } = 1;

        public int pushMission { get; set; } = 1;

        /// <summary>Graphic level: 0 low, 1 medium, 2 high.</summary>
        public int graphic { get; set; }

        /// <summary>Frame rate: 1 for 60 frames per second, 0 for 30.</summary>
        public int frame { get; set; }

        public float soundBGMVolume { get; set; } = 0.75f;

        public float soundEffectVolume { get; set; } = 1;

        /// <summary>Language of the interface, as a number of <see cref="Lang.Language"/>.</summary>
        public int local { get; set; }

        /// <summary>
        /// Whether the player has chosen a language. Until he has, the game asks for it at every start.
        /// </summary>
        [JsonPropertyName("isLanguageChosen")] public bool IsLanguageChosen { get; set; }

        [JsonPropertyName("isAgreed")] public bool IsAgreed { get; set; }

        /// <summary>The player's account on each game server, by <see cref="ServerIdentity.Server"/>.</summary>
        public Dictionary<string, ServerAccount> accounts { get; set; } = [];

        /// <summary>
        /// ID of the guest account that an older version has used last. It didn't store on which server the account is.
        /// </summary>
        [JsonPropertyName("GuestID")] public string EarlierGuestID { get; set; } = "";

        /// <summary>The player's account on the current server.</summary>
        [JsonIgnore] public ServerAccount Account =>
            accounts.TryGetValue(ServerIdentity.Server, out var known)
                ? known
                : accounts[ServerIdentity.Server] = new();

        [JsonIgnore] public string id { get => Account.Nickname; set => Account.Nickname = value; }

        [JsonIgnore] public string googleId { get => Account.GoogleId; set => Account.GoogleId = value; }

        [JsonIgnore] public string GuestID { get => Account.GuestId; set => Account.GuestId = value; }

        [JsonIgnore] public string facebookId { get => Account.FacebookId; set => Account.FacebookId = value; }

        public string gamecenterId { get; set; } = "";

        public string token { get; set; } = "";

        public string ExpirationTime { get; set; } = "";

        public string pushRegistrationId { get; set; } = "";

        public string InstallTime { get; set; } = "";

        public string server { get; set; } = "";

        public int[] qualityPoint { get; set; } = [1, 1, 1, 1, 3, 3, 15, 10];

        /// <summary>
        /// Display options of battles, in the order of <see cref="BattleDisplayOption.SETTING_TYPE"/>.
        /// </summary>
        public bool[] battleSettings { get; set; } = [true, true, true, true, true, true, true, true, true, true, false,
            true, true];

        /// <summary>
        /// Whether the player himself switched automatic chain attacks on, not an older version of the game.
        /// </summary>
        [JsonPropertyName("areEndingsOwn")] public bool IsChainAttackChosen { get; set; }

        /// <summary>
        /// For each question that the player has switched off for a day: its id, and the start of that day (UTC) in
        /// ticks.
        /// </summary>
        public Dictionary<string, long> popupToday { get; set; } = [];

        public long reviewPopupDay { get; set; }

        public int chainSkill { get; set; } = 1;

        public bool chattingAlram { get; set; }

        public Dictionary<string, int> initSummonRankList { get; set; } = [];

        public int tombstoneGrade { get; set; }

        public int tombstoneLevel { get; set; }

        /// <summary>Whether the player has used a guest account before, on any server.</summary>
        [JsonIgnore] public bool HasPlayed =>
            EarlierGuestID != "" || accounts.Values.Any(account => account.GuestId != "");

        /// <summary>
        /// <see cref="EarlierGuestID"/>, or an empty text if it is known on which server that account is.
        /// </summary>
        [JsonIgnore] public string UnassignedGuestId =>
            accounts.Values.Any(account => account.GuestId == EarlierGuestID) ? "" : EarlierGuestID;

        /// <summary>
        /// The player's account on a server with the same accounts and another address. The current server may be that
        /// one after a move, or only pretend to be. Null if there is none.
        /// </summary>
        [JsonIgnore] public ServerAccount? AccountAtOtherAddress
        {
            get
            {
                string id = ServerIdentity.AccountsId;
                if (id == "") return null;
                return accounts.Values.LastOrDefault(account =>
                    account != Account && account.AccountsId == id && account.GuestId != "");
            }
        }

        /// <summary>
        /// Whether the current server has the accounts that the server inside the game has used last.
        /// </summary>
        [JsonIgnore] public bool HasOwnAccounts =>
            ServerIdentity.AccountsId != ""
            && accounts.GetValueOrDefault(ServerIdentity.Own)?.AccountsId == ServerIdentity.AccountsId;

        /// <summary>Prepares the player's account on a server that has sent the ID of its accounts.</summary>
        internal void EnterServer()
        {
            // The account was stored without an ID if the server was older when the player last came.
            if (!ServerIdentity.IsOwn && ServerIdentity.AccountsId != "" && Account.GuestId == ""
                && accounts.Remove(ServerIdentity.Address, out var known) && known.GuestId != "")
            {
                accounts[ServerIdentity.Server] = known;
            }
            Account.AccountsId = ServerIdentity.AccountsId;
        }

        /// <summary>
        /// Removes the account on the current server, because it was deleted, also from the addresses that the server
        /// had before.
        /// </summary>
        public void GiveUpAccount()
        {
            string guest = GuestID;
            foreach (var (server, account) in accounts.ToList())
                if (guest != "" && account.GuestId == guest) accounts.Remove(server);
            accounts[ServerIdentity.Server] = new() { AccountsId = ServerIdentity.AccountsId, IsGivenUp = true };
        }

        /// <summary>Removes all data for signing in, on every server.</summary>
        public void ForgetAccounts()
        {
            accounts.Clear();
            EarlierGuestID = gamecenterId = token = ExpirationTime = "";
        }

        /// <summary>Adds default values for display options that a file of an older version lacks.</summary>
        public void WidenBattleSettings()
        {
            if (battleSettings.Length >= SETTING_COUNT) return;
            var old = battleSettings;
            battleSettings = [.. Enumerable.Range(0, SETTING_COUNT)
                .Select(i => i < old.Length ? old[i] : (BattleDisplayOption.SETTING_TYPE)i is
                    BattleDisplayOption.SETTING_TYPE.CHAIN_EFFECT or BattleDisplayOption.SETTING_TYPE.EFFECT_EFFECT
                    or BattleDisplayOption.SETTING_TYPE.DAMAGE_EFFECT)];
        }

        /// <summary>
        /// Switches automatic chain attacks off once. An older version had switched them on together with the high
        /// graphic level, which is recognised by its weather effects.
        /// </summary>
        public void RestoreChainAttackSetting()
        {
            if (!IsChainAttackChosen && battleSettings[(int)BattleDisplayOption.SETTING_TYPE.ENVIROMENT_EFFECT])
                battleSettings[(int)BattleDisplayOption.SETTING_TYPE.CHAIN_AUTO_USE] = false;
            IsChainAttackChosen = true;
        }
    }

    /// <summary>How the player signs in to a server. All texts are empty until he has an account there.</summary>
    public sealed class ServerAccount
    {
        public string Nickname { get; set; } = "";

        /// <summary><see cref="ServerIdentity.AccountsId"/> of the server.</summary>
        public string AccountsId { get; set; } = "";

        /// <summary>Secret ID of the guest account.</summary>
        public string GuestId { get; set; } = "";

        public string GoogleId { get; set; } = "";

        public string FacebookId { get; set; } = "";

        /// <summary>Whether the player has deleted his account to begin anew, and has no new one yet.</summary>
        public bool IsGivenUp { get; set; }

        /// <summary>
        /// Whether the player has begun anew although he may have an account here from before. The game asks him again
        /// at each start until the tutorial is over.
        /// </summary>
        public bool HasRefusedEarlier { get; set; }
    }

    /// <summary>Options of a single account, which are stored in a file of their own.</summary>
    public sealed class Option
    {
        public int worldRetryCount { get; set; }

        public int leagueRetryCount { get; set; }

        public int worldLastStage { get; set; }
    }
}
