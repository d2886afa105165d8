namespace Fablemarch.Battle;

/// <summary>Main screens of the lobby. The first one is always open, below all others.</summary>
public enum View
{
    main = 0,
    book = 1,
    league = 2,
    message = 3,
    world = 4,
    hero = 5,
    item = 6,
    relayStation = 7,
    research = 8,
    mod = 9,
    mission = 10,
    WarIsland = 11,
    lineup = 12,
    question = 13,
    tutorialHeroSelect = 14,
    conquest_main = 15,
    weekly_reward = 16,
    clan = 17,
    click_school = 18,
}
