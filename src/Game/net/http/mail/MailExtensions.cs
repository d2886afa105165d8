using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game.Net.Http;

/// <summary>Texts and rewards of a letter.</summary>
public static class MailExtensions
{
    extension(MessageData letter)
    {
        public RewardPlace Place => (RewardPlace)letter.kind;

        /// <summary>Whether the operators wrote the letter. It has a title and a text then.</summary>
        public bool IsWritten => letter.Place == RewardPlace.MessageAdmin;

        /// <summary>Details of the letter's origin, as stored in the history: title and text of a written letter, otherwise the details of the place.</summary>
        public string Words => $"{letter.subject}{(letter.IsWritten ? '\n' : ',')}{letter.contents}";

        /// <summary>Everything that the letter contains.</summary>
        public AddResourceData Gifts()
        {
            var gifts = new AddResourceData().AddGold(letter.gold).AddChip(letter.chip).AddBall(letter.ball).AddBallSuper(letter.ball_super)
                .AddHero(letter.hero_id).AddSkin(letter.skin_id);
            foreach (var (kind, id, count) in letter.Things())
                _ = kind switch { "mod" => gifts.AddMod(id, count), "item" => gifts.AddItem(id, count), _ => gifts.AddSpray(id, count) };
            return gifts;
        }
    }
}
