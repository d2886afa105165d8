using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game.Net.Http;

/// <summary>How the game tells of a letter.</summary>
public static class MailExtensions
{
    extension(MessageData letter)
    {
        public RewardPlace Place => (RewardPlace)letter.kind;

        /// <summary>By those who run the game: it says itself what it is about.</summary>
        public bool IsWritten => letter.Place == RewardPlace.MessageAdmin;

        /// <summary>What is told of the place it comes from. Of one that was written the history keeps the title, and below it all the rest.</summary>
        public string Words => $"{letter.subject}{(letter.IsWritten ? '\n' : ',')}{letter.contents}";

        /// <summary>All that lies in it.</summary>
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
