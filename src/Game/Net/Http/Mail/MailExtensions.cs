using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game.Net.Http;

/// <summary>Extension members for a letter in the player's mailbox: its texts and rewards.</summary>
public static class MailExtensions
{
    extension(MessageData letter)
    {
        public RewardPlace Place => (RewardPlace)letter.kind;

        /// <summary>
        /// Whether the operators wrote the letter, with a title and a text. Automatic letters only contain the source
        /// of their rewards.
        /// </summary>
        public bool IsWritten => letter.Place == RewardPlace.MessageAdmin;

        /// <summary>
        /// Details of the letter for the history: title and text of a written letter, otherwise the details of the
        /// rewards' source.
        /// </summary>
        public string Words
        {
            get
            {
                if (letter.IsWritten) return $"{letter.subject}\n{letter.contents}";
                return letter.contents == "" ? letter.subject : $"{letter.subject},{letter.contents}";
            }
        }

        /// <summary>Lists all rewards of the letter.</summary>
        public AddResourceData Gifts()
        {
            var gifts = new AddResourceData().AddGold(letter.gold).AddChip(letter.chip).AddBall(letter.ball)
                .AddBallSuper(letter.ball_super).AddHero(letter.hero_id).AddSkin(letter.skin_id);
            foreach (var (kind, id, count) in letter.Things())
                _ = kind switch
                {
                    "mod" => gifts.AddMod(id, count),
                    "item" => gifts.AddItem(id, count),
                    _ => gifts.AddSpray(id, count),
                };
            return gifts;
        }
    }
}
