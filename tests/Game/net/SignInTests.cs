/*
 * Checks that the key exchange opens a session and that packet numbers start at 0 and grow by a
 * constant step.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class SignInTests : OnlineBed
{
    [Test]
    public void Keys_are_exchanged_once_a_second_and_open_a_session()
    {
        int answers = 0;
        ReqKey.Request("99.99.99", _ => answers++);
        ReqKey.Request("99.99.99", _ => answers++);
        Until(() => answers > 0, "the keys are there");
        Assert.That((ReqKey.AuthKey.Length, HttpAgent.GET_PACKET_NUMBER(), HttpAgent.SESSION["Cookie"].Contains("session=")), Is.EqualTo((32, 0, true)));
        HttpAgent.INC_PACKET_NUMBER();
        int one = HttpAgent.GET_PACKET_NUMBER();
        HttpAgent.INC_PACKET_NUMBER();
        Assert.That((one > 0, HttpAgent.GET_PACKET_NUMBER()), Is.EqualTo((true, 2 * one)));
        // Two seconds give a postponed request time to come through; there is still one answer, so
        // the second call was dropped.
        Seconds(2);
        Assert.That(answers, Is.EqualTo(1));
    }
}
