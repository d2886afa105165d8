namespace Fablemarch.Lobby.Tests;

/// <summary>Text keys that are built from the members of an enum: each member needs its text.</summary>
public sealed class MemberTextTests : GameBed
{
    [TestCase(typeof(ErrorCode), "ERROR_{0:D}")]
    [TestCase(typeof(RewardPlace), "Place{0}")]
    [TestCase(typeof(RewardPlace), "PlaceDesc{0}")]
    [TestCase(typeof(Unit.FEATURE), "HERO_FEATURE_{0}")]
    [TestCase(typeof(EVENT_KIND), "EVENT_TITLE_{0:D}")]
    [TestCase(typeof(WorldMissionScript.Npc), "{0}_NAME")]
    public void Every_member_has_its_text(Type list, string key) =>
        Assert.That(
            Enum.GetValues(list).Cast<Enum>()
                .Where(member => $"{member}" is not ("None" or "NONE") && !(member is ErrorCode and < 0))
                .Select(member => string.Format(key, member)).Where(text => Lang.MSG(text) == ""), Is.Empty);
}
