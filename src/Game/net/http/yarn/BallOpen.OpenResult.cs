/*
 * Carries an id with its count, and whether they went to the mailbox instead.
 */
namespace Fablemarch.Game.Net.Http;

public partial class BallOpen
{
    public sealed record OpenResult
    {
        public int id { get; set; }

        public int count { get; set; }

        /// <summary>They are in the mailbox.</summary>
        public bool message { get; set; }
    }
}
