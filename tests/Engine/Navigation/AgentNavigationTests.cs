/*
 * Lets agents walk around obstacles and each other and checks where they end up. Tests place
 * agents with Walker and obstacles with Block, then advance the loop, often through WalkUntilThere
 * for walks to a goal or Attack for fights in which attackers halt within reach of a foe. Walker
 * also enters each agent in a shared list, which WalkUntilThere, AssertAllSeen and AssertNoStack
 * go through, so an agent made in another way would escape these checks.
 */
namespace Fablemarch.Engine.Tests;

public sealed class AgentNavigationTests : Bed
{
    readonly List<Agent> agents = [];

    /// <summary>
    /// NUnit by default runs the tests of a class on one instance, so agents of an earlier test
    /// would otherwise stay in the list.
    /// </summary>
    [SetUp]
    public void NoAgents() => agents.Clear();

    [Test]
    public void Agent_takes_the_short_way_around_obstacles()
    {
        // The wall reaches from z = -3 to 5, so that the shorter way is below it.
        var wall = Block(5, 1, new Vector2(1, 8));
        // This one spans z = -6 to 0, so after passing below the wall the agent has to come back
        // up between the two.
        Block(8, -3, new Vector2(1, 6));
        var agent = Walker(0, 0, new Vector3(12, 0, 0));
        float travelled = 0;
        for (int i = 0; i < 300 && agent.HasPath; i++)
        {
            var before = agent.Transform.Position;
            Frames();
            travelled += Vector3.Distance(before, agent.Transform.Position);
            // An agent keeps its radius of 0.5 from an edge; the remaining 0.02 is tolerance.
            Assert.That(wall.Footprint.Distance(agent.Transform.Position.OnGround()), Is.GreaterThan(0.48f));
        }
        Assert.That(agent.HasPath, Is.False, "it has arrived");
        Assert.That(Vector3.Distance(agent.Transform.Position, new Vector3(12, 0, 0)), Is.LessThan(0.1f));
        Assert.That(travelled, Is.LessThan(16.7f), "the shortest way is 16.5 long");
    }

    [Test]
    public void Two_agents_who_meet_head_on_pass_each_other()
    {
        var (agent, other) = (Walker(0, 0, new Vector3(10, 0, 0)), Walker(10, 0, Vector3.Zero));
        WalkUntilThere(6);
        Assert.That(agent.Transform.Position.X, Is.GreaterThan(9.8f));
        Assert.That(other.Transform.Position.X, Is.LessThan(0.2f));
    }

    [Test]
    public void Agents_with_the_same_goal_gather_around_it_and_stop()
    {
        for (int i = 0; i < 25; i++) Walker(i % 5 * 1.5f, i / 5 * 1.5f, new Vector3(20, 0, 3));
        WalkUntilThere(20);
        Assert.That(agents.Max(agent => Vector3.Distance(agent.Transform.Position, new Vector3(20, 0, 3))),
            Is.LessThan(5));
        Assert.That(agents.Count(agent => agent.GaveUp), Is.InRange(10, 24),
            "most agents find the goal occupied and give up");
        AssertNoStack();
    }

    [Test]
    public void Two_opponents_outside_the_field_still_reach_each_other()
    {
        Loop.Navigation.Positioning.Depth = 4;
        Loop.Navigation.Positioning.IsOnField = static place => place.Z < 13;
        // Both stand beyond z = 13 and thus off the field. They start √(1 + 9) ≈ 3.16 apart, just
        // more than the longer reach of 3.1, so at least one has to move.
        Agent far = Walker(0, 17, null), near = Walker(1, 14, null);
        far.Foe = near.Object;
        far.Reach = 3.1f;
        far.Home = new(1, 0);
        near.Foe = far.Object;
        near.Reach = 2.1f;
        near.Home = new(-1, 0);
        for (int seconds = 0; seconds < 5; seconds++)
        {
            far.GoTo(near.Transform.Position);
            near.GoTo(far.Transform.Position);
            Seconds(1);
        }
        Assert.That(Vector3.Distance(far.Transform.Position, near.Transform.Position), Is.LessThan(far.Reach));
    }

    [Test]
    public void Column_of_agents_spreads_until_all_are_visible_within_reach_and_field()
    {
        Loop.Navigation.Positioning.Depth = 4;
        // The field ends just left of the column. To get the 0.7 of sideways distance that
        // AssertAllSeen asks for, the foe cannot step to x = -0.7 and has to move right instead.
        Loop.Navigation.Positioning.IsOnField = place => place.X > -0.3f;
        Agent foe = Walker(0, 0, null), striker = Walker(0, 2, null), held = Walker(0, -1.5f, null);
        striker.Foe = foe.Object;
        striker.Reach = 2.1f;
        striker.Shuffles = true;
        foe.Shuffles = true;
        for (int frame = 0; frame < 150; frame++)
        {
            Frames();
            Assert.That(Vector3.Distance(striker.Transform.Position, foe.Transform.Position),
                Is.LessThanOrEqualTo(striker.Reach));
        }
        // With neither a foe nor Shuffles this agent must not move at all, so the others have to
        // make room.
        Assert.That(held.Transform.Position, Is.EqualTo(new Vector3(0, 0, -1.5f)));
        Assert.That(agents.Select(agent => (agent.Velocity, agent.Transform.Position.X > -0.3f)),
            Is.All.EqualTo((Vector3.Zero, true)), "at rest and on the field");
        AssertAllSeen();
    }

    [Test]
    public void Attackers_along_the_line_of_sight_move_to_the_sides()
    {
        Loop.Navigation.Positioning.Depth = 4;
        var foe = Walker(0, 0, null);
        Attack(foe, 2.4f, 5, Walker(0, -6, null), Walker(0.2f, -8, null), Walker(0, 7, null));
        AssertAllSeen();
    }

    [Test]
    public void Attackers_stay_on_the_side_of_their_team()
    {
        var foe = Walker(0, 0, null);
        Agent[] strikers = [Walker(-1, -6, null), Walker(-2, 6, null)];
        // Home points towards negative x, so both should end up left of the foe although they come
        // from opposite sides in z.
        foreach (var striker in strikers) striker.Home = -Vector2.UnitX;
        Attack(foe, 2.4f, 5, strikers);
        Assert.That(strikers.Select(striker => striker.Transform.Position.X), Is.All.LessThan(-1.1f));
    }

    /// <summary>Positions and radii from two battles in which an agent got stuck.</summary>
    [TestCase(1.12f, 4.1f, new[] { 4.47f, -1.59f, 1.68f, 0.86f, -2.21f, 0.88f, 2.33f, -0.08f, 0.64f, -0.54f, 2.35f,
        0.8f })]
    [TestCase(1.92f, 5.2f, new[] { 0.17f, 5.36f, 0.8f, 1.74f, 3.15f, 0.8f, -0.18f, 2.96f, 1.04f })]
    [TestCase(0.8f, 2.8f, new[] { 5, 0, 0.8f, 1.6f, 0, 0.8f, 0.6f, 1.5f, 0.8f, 0.6f, -1.5f, 0.8f, -0.8f, 2.1f, 0.8f,
        -0.8f, -2.1f, 0.8f })]
    public void Agent_between_allies_finds_a_way_around_them(float radius, float reach, float[] foeAndFriends)
    {
        // Each three numbers are x, z and radius. The first group becomes agents[0], the foe, and
        // the others are the allies in the way; priority 0 keeps them all in place.
        foreach (float[] one in foeAndFriends.Chunk(3))
        {
            var other = Walker(one[0], one[1], null);
            (other.Radius, other.Priority) = (one[2], 0);
        }
        var caught = Walker(0, 0, null);
        caught.Radius = radius;
        Attack(agents[0], reach, 5, caught);
    }

    /// <summary>The obstacle touches the agent and covers the side from which it would like to attack.</summary>
    [TestCase(4.8233f, 7.2830f, 6.4005f, 1.2408f, 0.7226f, 2.9185f, 2.7354f)]
    [TestCase(9.3673f, 10.3801f, 11.0252f, -1.4135f, 0.7538f, -1.7119f, -3.6152f)]
    public void Agent_beside_an_obstacle_still_reaches_its_foe(float reach, float x, float obstacleX, float obstacleZ,
        float size, float homeX, float homeZ)
    {
        // Without a size the obstacle is a circle. In the first case its centre is √(0.8825² +
        // 1.2408²) ≈ 1.5226 from the agent, which is the sum of both radii, 0.8 + 0.7226.
        Block(obstacleX, obstacleZ, default).Radius = size;
        Agent foe = Walker(0, 0, null), shooter = Walker(x, 0, null);
        (shooter.Radius, shooter.Home) = (0.8f, new(homeX, homeZ));
        Attack(foe, reach, 5, shooter);
    }

    [Test]
    public void Halted_agent_keeps_its_new_goal()
    {
        var agent = Walker(0, 0, new Vector3(2, 0, 0));
        WalkUntilThere(2);
        agent.Halted = true;
        agent.GoTo(Vector3.Zero);
        Seconds(1);
        Assert.That((agent.HasPath, MathF.Round(agent.Transform.Position.X)), Is.EqualTo((true, 2f)));
        agent.Halted = false;
        WalkUntilThere(2);
        Assert.That(agent.Transform.Position.X, Is.EqualTo(0).Within(0.1f));
    }

    [Test]
    public void Attackers_from_one_side_find_room_around_their_target()
    {
        var foe = Walker(12, 3, null);
        for (int i = 0; i < 7; i++) Walker(i % 2, i, null);
        // The first agent is the foe. A circle of radius 1.6 around it is about 10 long, which
        // leaves each of the seven attackers about 1.4.
        Attack(foe, 1.6f, 12, [.. agents.Skip(1)]);
        AssertNoStack();
    }

    [Test]
    public void Agents_that_start_in_one_place_separate_always_in_the_same_way()
    {
        // Between agents at the very same point there is no direction along which to push them
        // apart, so one has to be chosen for them.
        for (int i = 0; i < 8; i++) Walker(0, 0, null);
        Seconds(2);
        AssertNoStack();
    }

    [Test]
    public void Goal_may_lie_inside_an_immovable_obstacle()
    {
        Block(6, 0, new Vector2(3, 3));
        var monster = Walker(0, 5, null);
        monster.Priority = 0;
        var agent = Walker(0, 0, new Vector3(6, 0, 0));
        var climber = Walker(0, 8, new Vector3(0, 0, 5));
        WalkUntilThere(6);
        // The block begins at x = 4.5, and the agent stops its radius of 0.5 before it.
        Assert.That(agent.Transform.Position.X, Is.EqualTo(4).Within(0.1f));
        Assert.That(monster.Transform.Position, Is.EqualTo(new Vector3(0, 0, 5)));
        Assert.That(climber.HasPath, Is.False);
    }

    [Test]
    public void Figure_glides_where_an_obstacle_pushes_its_agent_at_once()
    {
        var agent = Walker(0.9f, 0, null);
        Frames();
        Block(0, 0, new Vector2(2, 4));
        float shown = 0.9f;
        for (int i = 0; i < 20; i++)
        {
            Frames();
            float next = agent.Transform.Position.X + agent.Lag.X;
            // The agent itself jumps from 0.9 to 1.5, and Lag makes up the difference. The sum may
            // advance by at most 0.3 a frame, so the 0.6 takes two frames or more, and it may not
            // run back.
            Assert.That(next - shown, Is.InRange(-1e-4f, 0.3f), "frame " + i);
            shown = next;
        }
        Assert.That((agent.Transform.Position.X, shown), Is.EqualTo((1.5f, 1.5f)).Within(0.01f));
    }

    Agent Walker(float x, float z, Vector3? goal)
    {
        var thing = new SceneObject("Walker" + agents.Count);
        thing.Transform.Position = new Vector3(x, 0, z);
        var agent = thing.Add<Agent>();
        if (goal is { } there) agent.GoTo(there);
        agents.Add(agent);
        return agent;
    }

    static Obstacle Block(float x, float z, Vector2 size)
    {
        var block = New<Obstacle>("Block");
        block.Transform.Position = new Vector3(x, 0, z);
        block.Size = size;
        return block;
    }

    void WalkUntilThere(float seconds)
    {
        // An agent that gives up has no path either, so a test that cares where its agents ended
        // must check their positions itself.
        for (float time = 0; time < seconds && agents.Any(agent => agent.HasPath); time += FrameTime) Frames();
        Assert.That(
            agents.Where(agent => agent.HasPath).Select(agent => $"{agent.Object.Name} at {agent.Transform.Position}"),
            Is.Empty, "all arrive");
    }

    /// <summary>
    /// Moves attackers as battles do: each gets its target position once a second and halts within reach of the target.
    /// </summary>
    void Attack(Agent foe, float reach, int seconds, params Agent[] attackers)
    {
        for (int frame = 0; frame < seconds * 30; frame++)
        {
            foreach (var agent in attackers)
            {
                agent.Foe = foe.Object;
                agent.Reach = reach;
                agent.Halted = Vector3.Distance(agent.Transform.Position, foe.Transform.Position) <= reach;
                // Goals are renewed every 30 frames, which this method counts as one second. An
                // agent pushed out of reach in between has only the path it was given before.
                if (!agent.Halted && frame % 30 == 0) agent.GoTo(foe.Transform.Position);
            }
            Frames();
        }
        Assert.That(
            attackers.Where(agent => !agent.Halted)
                .Select(agent => $"{agent.Object.Name} at {agent.Transform.Position}"), Is.Empty,
                "all get within reach of the target");
    }

    /// <summary>
    /// Fails for a pair in which one stands less than 3.4 behind the other in z and less than 0.7
    /// beside it, as (0, 0) and (0, 2) do. Agents with equal z do not hide each other.
    /// </summary>
    void AssertAllSeen() => Assert.That(
        from front in agents
        from back in agents
        let offset = back.Transform.Position - front.Transform.Position
        where MathF.Abs(offset.X) < 0.7f && offset.Z is > 0 and < 3.4f
        select (front.Transform.Position, back.Transform.Position), Is.Empty);

    /// <summary>
    /// Comparing the ids takes each pair once and leaves out an agent with itself. The limit of 0.8
    /// lets agents with a radius of 0.5 overlap a little.
    /// </summary>
    void AssertNoStack()
    {
        foreach (var agent in agents)
            foreach (var other in agents)
                if (agent.Id < other.Id)
                    Assert.That(Vector3.Distance(agent.Transform.Position, other.Transform.Position),
                        Is.GreaterThan(0.8f), $"{agent} and {other}");
    }
}
