using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Adds letters to a player's mail.</summary>
static class MailWriter
{
    const int DaysKept = 30; // Number of days after which mail is deleted.

    /// <summary>
    /// Adds a letter and returns it, so that its contents can be set:
    /// <c>account.AddLetter(source, context.Now).gold = 500</c>
    /// </summary>
    public static MessageData AddLetter(this Account account, RewardSource from, DateTime now)
    {
        var letter = new MessageData
        {
            seq = ++account.LastLetter,
            kind = (int)from.From,
            subject = from.First,
            contents = from.Second,
            send_date = MessageTime.Write(now),
            delete_date = MessageTime.Write(now.Date.AddDays(DaysKept + 1)),
        };
        account.NewLetters.Add(letter);
        return letter;
    }

    /// <summary>
    /// Adds a letter from the game's operators. Its text is translated when it is read, so it follows the player's
    /// current language.
    /// </summary>
    public static void AddAdminLetter(this Account account, string name, GameContent content, DateTime now)
    {
        var letter = account.AddLetter(new(RewardPlace.MessageAdmin, name), now);
        var gifts = content.Events.letters[name];
        letter.gold = gifts.gold;
        letter.chip = gifts.chip;
        letter.ball = gifts.ball;
        letter.ball_super = gifts.ball_super;
    }

    /// <summary>
    /// Adds items to a letter. A letter has one entry for each kind and rank, and a second call with the same ones
    /// replaces it.
    /// </summary>
    public static void Attach(this MessageData letter, string kind, int rank, int id, int count = 1)
    {
        switch (kind, rank)
        {
            case ("mod", 0): (letter.normal_mod_id, letter.normal_mod_count) = (id, count); break;
            case ("mod", 1): (letter.rare_mod_id, letter.rare_mod_count) = (id, count); break;
            case ("mod", 2): (letter.legendary_mod_id, letter.legendary_mod_count) = (id, count); break;
            case ("mod", 3): (letter.super_mod_id, letter.super_mod_count) = (id, count); break;
            case ("item", 0): (letter.normal_item_id, letter.normal_item_count) = (id, count); break;
            case ("item", 1): (letter.rare_item_id, letter.rare_item_count) = (id, count); break;
            case ("item", 2): (letter.legendary_item_id, letter.legendary_item_count) = (id, count); break;
            case ("item", 3): (letter.super_item_id, letter.super_item_count) = (id, count); break;
            case ("spray", _): (letter.spray_id, letter.spray_count) = (id, count); break;
            default: throw new ArgumentException($"no letter holds a {kind} of rank {rank}", nameof(kind));
        }
    }
}
