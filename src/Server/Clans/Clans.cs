using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Finds clans by member or applicant. Before a clan is returned, the actions of its bots are simulated up to the
/// current time.
/// </summary>
static class Clans
{
    const int ShortestName = 2; // Shortest name of a clan, in visible characters.
    // Longest name in UTF-16 code units. A visible character can consist of several.
    const int MostCharsOfName = 48;
    // Characters that separate the parts of a banner or start a text tag, so that no name can contain them.
    const string SeparatorsAndTags = ";,<>{}";

    static readonly TimeSpan answerDelay = TimeSpan.FromMinutes(15); // Time until a bot answers an application.

    /// <summary>Returns the clan of a player or bot. Null if there is none.</summary>
    public static Clan? FindByMember(RequestContext context, long account)
    {
        UpdateClansOf(context, account);
        return context.Accounts.Clans.FindAll(account).Find(clan => clan.Find(account) != null);
    }

    /// <summary>Returns the clan to which a player has applied. Null if there is none.</summary>
    public static Clan? FindByApplicant(RequestContext context, long account)
    {
        UpdateClansOf(context, account);
        return context.Accounts.Clans.FindAll(account).Find(clan => clan.HasApplicant(account));
    }

    /// <summary>The first clan that fulfils a condition.</summary>
    public static Clan? Find(RequestContext context, Func<Clan, bool> condition)
    {
        CreateBotClans(context);
        if (context.Accounts.Clans.Find(condition) is { } clan) UpdateClan(context, clan);
        return context.Accounts.Clans.Find(condition);
    }

    /// <summary>
    /// A page of the list of all clans: those of players before those of bots, then those in the player's language, the
    /// newest first. PERF: among 100,000 clans, sorting all would take 0.1 s.
    /// </summary>
    /// <param name="after">ID of the last clan on the previous page; 0 for the first page.</param>
    /// <returns>Empty if the last clan doesn't exist any more.</returns>
    public static List<Clan> GetPage(RequestContext context, string language, long after)
    {
        CreateBotClans(context);
        var places = context.Accounts.Clans.Read(clan => (IsOfBots: clan.Founded == Bots.Opening,
            IsForeign: clan.Language != language, Age: -clan.Founded.Ticks, clan.Id));
        var last = places.Find(place => place.Id == after);
        if (after != 0 && last.Id == 0) return [];
        List<long> page = [.. places.Where(place => after == 0 || place.CompareTo(last) > 0).Order()
            .Take(PlayerLimits.ClansPerPage).Select(place => place.Id)];
        var clans = context.Accounts.Clans.FindAll(clan => page.Contains(clan.Id));
        clans.ForEach(clan => UpdateClan(context, clan)); // This removes a clan without members.
        return [.. clans.Where(clan => clan.Members.Count > 0).OrderBy(clan => page.IndexOf(clan.Id))];
    }

    /// <summary>Effects of the research of the player's clan. Without a clan there are none.</summary>
    public static ClanResearchEffects Effects(RequestContext context) =>
        FindByMember(context, context.Account.Id)?.Research.Effects(context.Content, context.Now)
        ?? new([], context.Now);

    public static Clan OwnClan(RequestContext context) =>
        FindByMember(context, context.Account.Id) ?? throw new RequestRefusedException(ErrorCode.NoClan);

    /// <summary>Nickname of a player or bot; empty if there is none with this ID.</summary>
    public static string NicknameOf(RequestContext context, long id) =>
        (id > 0 ? context.Accounts.Summaries.Find(id)?.Nickname : context.Content.Bots.FindById(id)?.nickname) ?? "";

    /// <summary>The account of a player or bot, to show it to others. Changes to it aren't saved.</summary>
    public static Account? FindAccount(RequestContext context, long id)
    {
        if (id > 0) return context.Accounts.Read(id);
        return context.Content.Bots.FindById(id) is { } bot ? context.Content.Bots.CreateAccount(bot) : null;
    }

    /// <summary>Removes a deleted account from its clan.</summary>
    public static void RemoveDeleted(RequestContext context, long account)
    {
        foreach (var clan in context.Accounts.Clans.FindAll(account)) RemoveMissing(context, clan);
    }

    /// <summary>Creates the bots' clans that don't exist, because the file is new or a row was damaged.</summary>
    static void CreateBotClans(RequestContext context)
    {
        if (context.Accounts.Clans.IsComplete) return;
        context.Accounts.Clans.IsComplete = true;
        var names = context.Accounts.Clans.Read(clan => clan.Name).ToHashSet();
        foreach (var row in context.Content.Bots.Clans)
        {
            if (names.Contains(row.name)) continue;
            context.Accounts.Clans.Add(new()
            {
                Name = row.name, Language = row.lang, Greeting = row.greeting, Notice = row.notice,
                IsOpen = row.visible, Founded = Bots.Opening,
                Members = [.. context.Content.Bots.All.Where(bot => bot.clan == row.id)
                    .Select(bot =>
                        new Member { Id = -bot.id, Grade = (Grade)bot.grade, Gifts = bot.exp, Since = Bots.Opening })],
            });
        }
    }

    /// <summary>
    /// Updates the clans to which an account belongs or has applied. This can change its clan: a bot may have accepted
    /// the application.
    /// </summary>
    static void UpdateClansOf(RequestContext context, long account)
    {
        CreateBotClans(context);
        foreach (var clan in context.Accounts.Clans.FindAll(account)) UpdateClan(context, clan);
    }

    static void UpdateClan(RequestContext context, Clan clan)
    {
        var minute = context.Now.Date.AddMinutes((int)context.Now.TimeOfDay.TotalMinutes);
        // PERF: most requests need the player's clan. Updating it only once a minute avoids a change of the file with
        // each of them.
        if (!clan.TryBeginUpdate(minute)) return;
        if (clan.Seen > context.Now) clan.CorrectFutureTimes(context.Now);
        RemoveMissing(context, clan);
        if (clan.Members.Count == 0) return;
        if (context.Content.Bots.FindById(clan.Captain.Id) is { } captain) AnswerApplicants(context, clan, captain);
        else if (clan.Founded != Bots.Opening) LetBotsJoin(context, clan);
        if (clan.Founded == Bots.Opening && clan.Research.Done.Count == 0)
            clan.Research.Done.AddRange(context.Content.Bots.Clans.First(one => one.name == clan.Name).research);
        if (clan.Seen == minute) return;
        clan.Seen = minute;
        clan.Attendance.AdvanceToNow(context, clan);
        clan.Mission.AdvanceToNow(context, clan);
        clan.Research.AdvanceToNow(context, clan);
        clan.FriendlyMatches.AdvanceToNow(context, clan);
    }

    /// <summary>
    /// Removes members and applicants whose account no longer exists. A clan without members ends, and one without a
    /// captain gets a new one.
    /// </summary>
    static void RemoveMissing(RequestContext context, Clan clan)
    {
        clan.Members.RemoveAll(IsGone);
        clan.Waiting.RemoveAll(IsGone);
        if (clan.Members.Count == 0) context.Accounts.Clans.Remove(clan);
        else if (!clan.Members.Exists(member => member.Grade == Grade.Captain))
            clan.Members.OrderByDescending(member => member.Grade).ThenBy(member => member.Since)
                .First().Grade = Grade.Captain;

        bool IsGone(Member member) => member.Id > 0 && !context.Accounts.Exists(member.Id);
    }

    /// <summary>Lets a bot captain accept applications, with a delay and only during the bot's playing hours.</summary>
    static void AnswerApplicants(RequestContext context, Clan clan, Bots.Bot captain)
    {
        foreach (var applicant in clan.Waiting.ToArray())
        {
            var answered = applicant.Since + answerDelay;
            while (!captain.IsOnline(TimeZoneInfo.ConvertTimeFromUtc(answered, context.Time.LocalTimeZone).Hour))
                answered = answered.Date.AddHours(answered.Hour + 1);
            if (answered <= context.Now && clan.HasRoom)
                clan.Admit(context, new() { Id = applicant.Id, Since = answered }, NicknameOf(context, applicant.Id));
        }
    }

    /// <summary>
    /// Lets one bot a day join a player's clan, from the second day on. If the clan is closed, the bot applies.
    /// </summary>
    static void LetBotsJoin(RequestContext context, Clan clan)
    {
        int days = (int)(context.Now - clan.Founded).TotalDays;
        if (clan.DaysSeen >= days) return;
        var free = new Queue<Bots.Bot>(context.Content.Bots.All
            .Where(bot => !clan.DismissedBots.Contains(-bot.id) && !context.Accounts.Clans.HasAny(-bot.id))
            .OrderByDescending(bot => bot.lang == clan.Language));
        for (; clan.DaysSeen < days; clan.DaysSeen++)
            if (clan.HasRoom && clan.HasRoomForApplicant && free.TryDequeue(out var newcomer))
                AddNewcomer(context, clan,
                    new() { Id = -newcomer.id, Since = clan.Founded.AddDays(clan.DaysSeen + 1) }, newcomer.nickname);
    }

    /// <summary>Adds a player to a clan: as a member if the clan is open, else as an applicant.</summary>
    /// <exception cref="RequestRefusedException">The clan has too many members or applicants.</exception>
    public static void AddNewcomer(RequestContext context, Clan clan, Member newcomer, string nickname)
    {
        if (!clan.HasRoom || !clan.IsOpen && !clan.HasRoomForApplicant)
            throw new RequestRefusedException(ErrorCode.ClanFull);
        if (clan.IsOpen) clan.Admit(context, newcomer, nickname);
        else clan.Waiting.Add(newcomer);
    }

    /// <summary>Refuses the name of a new clan if it can't be used or looks like that of another clan.</summary>
    public static void CheckName(RequestContext context, string name)
    {
        if (!IsValidName(context.Content, name)) throw new RequestRefusedException(ErrorCode.BadClanName);
        string shape = NameLetters.ShapeOf(name);
        if (Find(context, clan =>
            clan.NameShape == shape || clan.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) != null)
        {
            throw new RequestRefusedException(ErrorCode.ClanNameTaken);
        }
    }

    static bool IsValidName(GameContent content, string name)
    {
        int letters = new StringInfo(name).LengthInTextElements;
        if (letters is < ShortestName or > ClanLimits.LongestName || name.Length > MostCharsOfName) return false;
        if (name.Any(sign => char.IsWhiteSpace(sign) || char.IsControl(sign) || SeparatorsAndTags.Contains(sign)))
            return false;
        return NameLetters.AreUnmistakable(name) && content.PlayerTexts.IsReadable(name);
    }

    internal static object CreateReply(RequestContext context)
    {
        var mine = FindByMember(context, context.Account.Id);
        var awaited = FindByApplicant(context, context.Account.Id);
        return new { clan_name = (mine ?? awaited)?.Name ?? "",
            clan_master_nickname = (mine ?? awaited) is { } clan ? NicknameOf(context, clan.Captain.Id) : "",
            clan_wait = awaited != null };
    }
}
