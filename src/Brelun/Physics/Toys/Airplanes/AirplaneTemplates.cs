/*
 * Builds the toy airplanes out of hand-placed numbers, one method and one Template path for each.
 * A method makes an AirplaneBuilder with a name, a mass and a cruising speed, adds boxes,
 * surfaces, wheels, engines and trimmings to it, and calls Finish last. Most also pass a callback
 * that overrides fields of Balance, which reads them in flight; what a callback leaves out keeps
 * the default there. Z points to the nose, Y up and X to the right, as Balance takes them. Boxes
 * and the parts they stand for are given separately, so a part that moves needs its box moved by
 * hand. The methods share no state.
 */
namespace Brelun.Physics;

/// <summary>All airplanes: each has a look, a sound and a way to fly of its own.</summary>
internal static class AirplaneTemplates
{
    /// <summary>
    /// The only airplane without a balance callback, so it flies by the defaults of Balance: 42
    /// degrees of bank, 25 of climb, 160 degrees a second of roll, and neither rolling over nor
    /// looping.
    /// </summary>
    [Template("Toys/Biplane")]
    private static void Biplane(BuildScope scope)
    {
        var plane = new AirplaneBuilder(scope, "biplane", mass: 0.12f, cruise: 0.9f, new(0, 0.008f, 0.016f));
        plane.AddBox(new(0.046f, 0.048f, 0.21f), new(0, 0, -0.03f));
        // As wide as the upper wings together: 0.3 is twice their length of 0.15. A longer wing
        // needs a wider box.
        plane.AddBox(new(0.3f, 0.012f, 0.05f), new(0, 0.06f, 0.008f));
        plane.AddBox(new(0.276f, 0.014f, 0.046f), new(0, -0.008f, -0.008f));
        plane.AddBox(new(0.1f, 0.008f, 0.032f), new(0, 0.016f, -0.143f));
        plane.AddWings(new(0, 0.056f, 0.008f), 0.15f, 0.05f, "gold");
        // The lower wings start 0.012 off the middle, so they end at 0.012 + 0.126 = 0.138, half
        // the 0.276 of their box.
        plane.AddWings(new(0.012f, -0.014f, -0.008f), 0.126f, 0.046f, "gold", rise: 5);
        // Same place, width and depth as the last box above; change both together.
        plane.AddElevator(new(0, 0.016f, -0.143f), 0.1f, 0.032f, "gold");
        plane.AddFin(new(0, 0.014f, -0.14f), 0.044f, 0.04f, "gold");
        // The main wheels reach down to -0.047 - 0.015 = -0.062, the tail wheel only to -0.004 -
        // 0.005 = -0.009. So it stands with its tail low, by about 16 degrees, a stance that
        // Balance leaves alone on the ground.
        plane.AddWheels(new(0.039f, -0.047f, 0.034f), 0.015f, new(0, -0.004f, -0.146f), 0.005f);
        plane.AddPropeller(new(0, 0, 0.089f), 0.06f, power: 0.5f, ToySounds.Propeller);
        plane.AddSmoke(new(0, -0.0275f, -0.042f), "white");
        plane.AddCockpit(new(0, 0.04f, -0.026f));
        plane.Finish();
    }

    [Template("Toys/Cessna")]
    private static void Cessna(BuildScope scope)
    {
        // Gentler than the defaults. Balance turns by the tangent of the bank, so 34 degrees
        // instead of 42 give about three quarters of the turn at the same speed. Full stick asks
        // for 20 degrees of climb, and full power adds the default 18 to that.
        var plane = new AirplaneBuilder(scope, "cessna", mass: 0.11f, cruise: 0.85f, new(0, 0, 0.012f), balance => (balance.m_turn, balance.m_climb) = (34, 20));
        plane.AddBox(new(0.044f, 0.046f, 0.2f), new(0, 0.002f, -0.03f));
        plane.AddBox(new(0.33f, 0.01f, 0.046f), new(0, 0.037f, 0.002f));
        plane.AddBox(new(0.108f, 0.006f, 0.03f), new(0, 0.017f, -0.14f));
        plane.AddWings(new(0, 0.034f, 0.002f), 0.165f, 0.046f, "teal", rise: 1.5f, tips: 0.78f);
        plane.AddElevator(new(0, 0.017f, -0.14f), 0.1f, 0.028f, "teal");
        plane.AddFin(new(0, 0.016f, -0.136f), 0.046f, 0.04f, "cream");
        // Here the second wheel is under the nose. Both reach equally deep, -0.045 - 0.012 and
        // -0.046 - 0.011 being -0.057, so it stands level; a new radius needs a new height.
        plane.AddWheels(new(0.043f, -0.045f, -0.006f), 0.012f, new(0, -0.046f, 0.058f), 0.011f, "cessnanosewheel");
        plane.AddPropeller(new(0, -0.007f, 0.08f), 0.044f, power: 0.48f, ToySounds.SmallPropeller, "cream", hubColour: "teal");
        plane.AddSmoke(new(0, -0.0265f, -0.034f), "sky");
        plane.AddCockpit(new(0, 0.018f, 0.0f));
        plane.Finish();
    }

    [Template("Toys/TwinEngine")]
    private static void TwinEngine(BuildScope scope)
    {
        // Heavy on the stick: Balance asks for seven times the missing bank each second, but no
        // more than 110 degrees. From level to 38 degrees it therefore rolls at that limit until
        // about 16 degrees are missing, and then eases in.
        var plane = new AirplaneBuilder(scope, "twinengine", mass: 0.16f, cruise: 0.95f, new(0, 0, 0.012f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate) = (38, 24, 110));
        plane.AddBox(new(0.04f, 0.042f, 0.25f), new(0, 0.002f, -0.03f));
        plane.AddBox(new(0.36f, 0.012f, 0.046f), new(0, -0.004f, 0));
        // One box for both engines and the wing between them: it reaches 0.075 to each side, past
        // the propellers at 0.062, and ends at z 0.06, just behind where they turn at 0.064.
        plane.AddBox(new(0.15f, 0.026f, 0.08f), new(0, -0.003f, 0.02f));
        plane.AddBox(new(0.124f, 0.006f, 0.03f), new(0, 0.018f, -0.154f));
        plane.AddWings(new(0, -0.01f, 0), 0.185f, 0.048f, "gold", rise: 3.5f, tips: 0.7f);
        plane.AddElevator(new(0, 0.018f, -0.154f), 0.116f, 0.028f, "gold");
        plane.AddFin(new(0, 0.014f, -0.15f), 0.052f, 0.042f, "gold");
        // Level again, at -0.0625 in front and behind. The main wheels share their x of 0.062 with
        // their legs and the propellers, so these move together.
        plane.AddWheels(new(0.062f, -0.05f, 0.002f), 0.0125f, new(0, -0.052f, 0.08f), 0.0105f);
        plane.AddLegs(
            ("twinenginelegright", new(0.062f, -0.008f, 0.004f), Vector3.UnitX, 88), ("twinenginelegleft", new(-0.062f, -0.008f, 0.004f), Vector3.UnitX, 88),
            ("twinenginelegnose", new(0, -0.014f, 0.078f), Vector3.UnitX, 88));
        // Power counts for each propeller: two of 0.21 make 0.42, less than the single 0.5 of the
        // biplane.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            plane.AddPropeller(new(side * 0.062f, -0.003f, 0.064f), 0.042f, power: 0.21f, ToySounds.BigPropeller, "night", blades: 3, hubColour: "cream");
        plane.AddSmoke(new(0.062f, -0.01f, -0.026f), "white");
        plane.AddSmoke(new(-0.062f, -0.01f, -0.026f), "white");
        plane.AddCockpit(new(0, 0.018f, 0.03f));
        plane.Finish();
    }

    [Template("Toys/Spitfire")]
    private static void Spitfire(BuildScope scope)
    {
        // With m_rollsOver the roll stick sets a speed instead of a lean: held fully, 260 degrees
        // a second take it round in about 1.4 seconds. It doesn't loop, as m_loops stays false;
        // the pitch rate only limits how fast it reaches its climb.
        var plane = new AirplaneBuilder(scope, "spitfire", mass: 0.13f, cruise: 1.0f, new(0, 0, 0.018f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate, balance.m_pitchRate, balance.m_rollsOver) = (48, 27, 260, 150, true));
        plane.AddBox(new(0.036f, 0.044f, 0.23f), new(0, 0.004f, -0.026f));
        plane.AddBox(new(0.28f, 0.012f, 0.05f), new(0, -0.002f, 0.01f));
        plane.AddBox(new(0.094f, 0.006f, 0.028f), new(0, 0.015f, -0.132f));
        // The wings rise from -0.01 at the root by 0.142 * sin(6°), about 0.015, to 0.005 at the
        // tip. That is why their box lies higher than the root, near the middle of the two.
        plane.AddWings(new(0, -0.01f, 0.013f), 0.142f, 0.056f, "sand", rise: 6, tips: 0.5f, thickness: 0.004f);
        plane.AddElevator(new(0, 0.015f, -0.132f), 0.08f, 0.028f, "sand");
        plane.AddFin(new(0, 0.012f, -0.13f), 0.04f, 0.04f, "chestnut");
        plane.AddWheels(new(0.038f, -0.047f, 0.036f), 0.0125f, new(0, -0.008f, -0.131f), 0.005f);
        // The main legs have opposite axes and the same angle, which makes them mirror images.
        // With the same axis both would swing to the same side.
        plane.AddLegs(
            ("spitfirelegright", new(0.03f, -0.01f, 0.026f), Vector3.UnitZ, 82), ("spitfirelegleft", new(-0.03f, -0.01f, 0.026f), -Vector3.UnitZ, 82),
            ("spitfiretailwheel", new(0, 0.002f, -0.128f), Vector3.UnitX, 80));
        plane.AddPropeller(new(0, -0.001f, 0.095f), 0.054f, power: 0.5f, ToySounds.Growl, "night", blades: 4, hubColour: "coral");
        plane.AddSmoke(new(0.014f, 0.008f, 0.03f), "white");
        // At the wing tip: x is the wing length of 0.142 and has to follow it.
        plane.AddContrails(new(0.142f, 0.004f, 0));
        plane.AddCockpit(new(0, 0.044f, -0.004f));
        plane.Finish();
    }

    [Template("Toys/Acrobatic")]
    private static void Acrobatic(BuildScope scope)
    {
        // The only one besides the SU37 that loops. Balance waits until the stick has been beyond
        // 0.9 for 1.3 seconds, then pitches at up to 260 degrees a second, so a full circle takes
        // about 1.4 seconds more. Before that, pulling only climbs at 28 degrees.
        var plane = new AirplaneBuilder(scope, "acrobatic", mass: 0.09f, cruise: 0.95f, new(0, 0, 0.014f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate, balance.m_pitchRate, balance.m_rollsOver, balance.m_loops) = (45, 28, 380, 260, true, true));
        plane.AddBox(new(0.042f, 0.046f, 0.2f), new(0, 0.002f, -0.03f));
        plane.AddBox(new(0.276f, 0.012f, 0.05f), new(0, -0.004f, 0.006f));
        plane.AddBox(new(0.112f, 0.006f, 0.032f), new(0, 0.012f, -0.126f));
        plane.AddWings(new(0, -0.006f, 0.006f), 0.138f, 0.054f, "gold", rise: 1, tips: 0.82f, shape: Aerofoil.s_straight);
        plane.AddElevator(new(0, 0.012f, -0.126f), 0.104f, 0.032f, "gold");
        plane.AddFin(new(0, 0.01f, -0.122f), 0.046f, 0.042f, "gold");
        plane.AddWheels(new(0.037f, -0.046f, 0.034f), 0.0125f, new(0, -0.002f, -0.13f), 0.005f);
        plane.AddPropeller(new(0, -0.001f, 0.075f), 0.054f, power: 0.5f, ToySounds.SmallPropeller, "cream", blades: 3, hubColour: "coral", pull: 330);
        plane.AddSmoke(new(0, -0.0265f, -0.036f), "coral");
        plane.AddContrails(new(0.137f, -0.003f, 0.004f));
        plane.AddCockpit(new(0, 0.042f, -0.012f));
        plane.Finish();
    }

    [Template("Toys/A10")]
    private static void A10(BuildScope scope)
    {
        // It banks steeply but doesn't roll over: the roll stick alone leads to a lean of 70
        // degrees, which Balance then holds.
        var plane = new AirplaneBuilder(scope, "a10", mass: 0.18f, cruise: 0.95f, new(0, 0, 0.012f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate) = (46, 26, 130));
        plane.AddBox(new(0.032f, 0.034f, 0.25f), new(0, 0.002f, -0.022f));
        plane.AddBox(new(0.33f, 0.012f, 0.044f), new(0, -0.005f, 0.002f));
        // Covers both jets, which sit at the same height 0.027 off the middle; the box reaches
        // 0.043 to each side.
        plane.AddBox(new(0.086f, 0.034f, 0.05f), new(0, 0.026f, -0.045f));
        plane.AddBox(new(0.124f, 0.05f, 0.032f), new(0, 0.02f, -0.146f));
        plane.AddWings(new(0, -0.008f, 0.002f), 0.165f, 0.046f, "gold", rise: 2.5f, tips: 0.8f);
        plane.AddElevator(new(0, 0.012f, -0.146f), 0.112f, 0.032f, "cream", thickness: 0.005f);
        // Stands at the end of the tail, not in its middle: the elevator is 0.112 wide, so it ends
        // at 0.056, just inside the fin. The box of the tail reaches 0.062 and so takes in the fin
        // too.
        plane.AddFin(new(0.06f, -0.004f, -0.146f), 0.046f, 0.034f, "cream");
        // The nose wheel stands 0.003 off the middle, and its leg has the same x. All wheels reach
        // down to -0.0575.
        plane.AddWheels(new(0.044f, -0.045f, 0.002f), 0.0125f, new(0.003f, -0.047f, 0.074f), 0.0105f);
        plane.AddLegs(
            ("a10legright", new(0.044f, -0.01f, 0.006f), -Vector3.UnitX, 80), ("a10legleft", new(-0.044f, -0.01f, 0.006f), -Vector3.UnitX, 80),
            ("a10legnose", new(0.003f, -0.014f, 0.07f), -Vector3.UnitX, 80));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            plane.AddJet(new(side * 0.027f, 0.026f, -0.073f), power: 0.2f, size: 0.9f);
        plane.AddSmoke(new(0.165f, -0.002f, -0.01f), "white");
        plane.AddSmoke(new(-0.165f, -0.002f, -0.01f), "white");
        plane.AddCockpit(new(0, 0.035f, 0.05f));
        plane.Finish();
    }

    [Template("Toys/F18")]
    private static void F18(BuildScope scope)
    {
        // Rolls over in 1.2 seconds at full stick, but doesn't loop: however long the stick is
        // pulled, it asks for 28 degrees of climb, plus what the power adds.
        var plane = new AirplaneBuilder(scope, "f18", mass: 0.16f, cruise: 1.1f, new(0, 0, -0.006f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate, balance.m_pitchRate, balance.m_rollsOver) = (48, 28, 300, 140, true));
        plane.AddBox(new(0.046f, 0.03f, 0.22f), new(0, 0.001f, -0.015f));
        plane.AddBox(new(0.21f, 0.008f, 0.05f), new(0, 0.003f, -0.026f));
        plane.AddBox(new(0.07f, 0.05f, 0.04f), new(0, 0.036f, -0.086f));
        plane.AddWings(new(0.014f, 0.004f, -0.014f), 0.094f, 0.064f, "indigo", rise: -1, tips: 0.4f, sweep: 0.022f);
        // Takes the place of AddElevator, which this airplane doesn't call.
        plane.AddMovingTail(new(0.022f, 0.002f, -0.108f), 0.046f, 0.034f, "indigo", sweep: 0.016f);
        plane.AddFin(new(0.022f, 0.014f, -0.082f), 0.052f, 0.044f, "indigo", lean: 18);
        plane.AddWheels(new(0.031f, -0.042f, -0.034f), 0.0115f, new(0, -0.044f, 0.062f), 0.0095f);
        plane.AddLegs(
            ("f18legright", new(0.022f, -0.008f, -0.03f), Vector3.UnitX, 85), ("f18legleft", new(-0.022f, -0.008f, -0.03f), Vector3.UnitX, 85),
            ("f18legnose", new(0, -0.008f, 0.058f), -Vector3.UnitX, 85));
        // Both jets are close to the middle, 0.012 to each side, and each has its own power and
        // afterburner.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            plane.AddJet(new(side * 0.012f, 0.002f, -0.132f), power: 0.22f, afterburner: 0.7f);
        plane.AddSmoke(new(0, -0.01f, -0.1f), "white");
        plane.AddContrails(new(0.108f, 0.002f, -0.05f));
        plane.AddCockpit(new(0, 0.036f, 0.036f));
        plane.Finish();
    }

    /// <summary>A jet fighter whose jets point where the stick does: it turns on the spot.</summary>
    [Template("Toys/SU37")]
    private static void Su37(BuildScope scope)
    {
        var plane = new AirplaneBuilder(scope, "su37", mass: 0.18f, cruise: 1.05f, new(0, 0, -0.008f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_rollRate, balance.m_pitchRate, balance.m_rollsOver, balance.m_loops) = (48, 27, 280, 280, true, true));
        plane.AddBox(new(0.034f, 0.034f, 0.23f), new(0, 0.006f, -0.006f));
        plane.AddBox(new(0.066f, 0.022f, 0.11f), new(0, -0.005f, -0.05f));
        plane.AddBox(new(0.22f, 0.008f, 0.056f), new(0, 0, -0.024f));
        plane.AddBox(new(0.07f, 0.054f, 0.04f), new(0, 0.034f, -0.08f));
        // With its start at 0.018 a wing ends at 0.018 + 0.094 = 0.112, where the contrails are.
        // The box, 0.22 wide, stops just short of that.
        plane.AddWings(new(0.018f, 0.001f, -0.014f), 0.094f, 0.074f, "gold", rise: -1, tips: 0.3f, sweep: 0.026f);
        // In front of the wings, at z 0.052, where the F18 has its moving tail behind them.
        plane.AddMovingTail(new(0.026f, 0.003f, 0.052f), 0.034f, 0.022f, "gold", sweep: 0.012f);
        plane.AddFin(new(0.031f, 0.008f, -0.078f), 0.058f, 0.046f, "cream");
        plane.AddWheels(new(0.035f, -0.045f, -0.022f), 0.012f, new(0, -0.047f, 0.068f), 0.01f);
        plane.AddLegs(
            ("su37legright", new(0.024f, -0.01f, -0.02f), -Vector3.UnitX, 85), ("su37legleft", new(-0.024f, -0.01f, -0.02f), -Vector3.UnitX, 85),
            ("su37legnose", new(0, -0.004f, 0.064f), Vector3.UnitX, 85));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            // The engine is kept because its vectoring is set on it below: up to 18 on the
            // elevator channel and 15 on the rudder channel, the latter with its sign turned
            // round. Both jets get the same values, so they swing together.
            Engine jet = plane.AddJet(new(side * 0.021f, -0.006f, -0.106f), power: 0.26f, afterburner: 0.8f, size: 1.1f, pull: 300);
            (jet.m_verticalVectoring, jet.m_horizontalVectoring) = (new(Aircraft.AircraftChannel.ELEVATOR, 18), new(Aircraft.AircraftChannel.RUDDER, -15));
            // Made on the scene object of the jet, so that each nozzle belongs to its own engine
            // and takes its place from there.
            plane.MakePart(jet.SceneObject, new(0, 0, 0.004f), "drum night .0100 .020 z 0 0 0\nring gold .0100 .0022 z 0 0 -.010");
        }
        plane.AddSmoke(new(0, 0.002f, -0.134f), "sky");
        plane.AddContrails(new(0.112f, 0, -0.05f));
        plane.AddCockpit(new(0, 0.031f, 0.044f));
        plane.Finish();
    }

    [Template("Toys/VoxelBiplane")]
    private static void VoxelBiplane(BuildScope scope)
    {
        // Only turn and roll differ from the defaults; it still climbs at 25 degrees.
        var plane = new AirplaneBuilder(scope, "voxelbiplane", mass: 0.12f, cruise: 0.85f, new(0, 0.008f, 0.018f), balance =>
            (balance.m_turn, balance.m_rollRate) = (38, 120));
        plane.AddBox(new(0.04f, 0.04f, 0.22f), new(0, 0, -0.03f));
        plane.AddBox(new(0.32f, 0.01f, 0.05f), new(0, 0.065f, 0.015f));
        plane.AddBox(new(0.3f, 0.01f, 0.05f), new(0, -0.015f, 0.005f));
        plane.AddBox(new(0.1f, 0.01f, 0.03f), new(0, 0.015f, -0.135f));
        // Where the propeller turns: else it comes to rest on its nose.
        plane.AddBox(new(0.04f, 0.07f, 0.016f), new(0, -0.012f, 0.088f));
        // No rise, and nearly as thick as its box of 0.01, so wing and box match along the whole
        // span. The lower wing does the same.
        plane.AddWings(new(0, 0.065f, 0.015f), 0.16f, 0.05f, "gold", rise: 0, thickness: 0.0096f);
        plane.AddWings(new(0.01f, -0.015f, 0.005f), 0.14f, 0.05f, "gold", rise: 0, thickness: 0.0096f);
        plane.AddElevator(new(0, 0.015f, -0.135f), 0.1f, 0.03f, "gold", thickness: 0.0096f);
        plane.AddFin(new(0, 0.02f, -0.135f), 0.04f, 0.03f, "cream", thickness: 0.018f);
        plane.AddWheels(new(0.035f, -0.045f, 0.035f), 0.015f, new(0, -0.005f, -0.135f), 0.005f);
        plane.AddPropeller(new(0, 0.005f, 0.094f), 0.06f, power: 0.5f, ToySounds.Bleeps, "wood");
        plane.AddSmoke(new(0, -0.025f, -0.048f), "white");
        plane.AddCockpit(new(0, 0.046f, -0.016f));
        plane.Finish();
    }

    [Template("Toys/Glider")]
    private static void Glider(BuildScope scope)
    {
        // It has no engine, so m_glide matters: without power, Balance aims this many degrees
        // below the horizon. At 4 it sinks a metre in about 14 of its way, at the default of 8 in
        // about 7. A full pull asks for 18 - 4 = 14 degrees up.
        var plane = new AirplaneBuilder(scope, "glider", mass: 0.08f, cruise: 0.95f, new(0, 0, 0.014f), balance =>
            (balance.m_turn, balance.m_climb, balance.m_glide) = (36, 18, 4));
        // There are no wheels, so this box is its lowest part, down to -0.00225 - 0.01925 =
        // -0.0215.
        plane.AddBox(new(0.026f, 0.0385f, 0.2f), new(0, -0.00225f, -0.02f));
        plane.AddBox(new(0.39f, 0.014f, 0.032f), new(0, 0.024f, 0.004f));
        // The elevator sits on top of the fin, at 0.052, so this box lies high: from 0.025 to
        // 0.055.
        plane.AddBox(new(0.084f, 0.03f, 0.02f), new(0, 0.04f, -0.118f));
        plane.AddWings(new(0, 0.016f, 0.004f), 0.2f, 0.034f, "sky", rise: 4, tips: 0.55f, thickness: 0.003f);
        plane.AddElevator(new(0, 0.052f, -0.12f), 0.08f, 0.018f, "coral", thickness: 0.003f);
        plane.AddFin(new(0, 0.008f, -0.112f), 0.046f, 0.028f, "coral");
        plane.AddCockpit(new(0, 0.016f, 0.04f));
        plane.Finish();
    }

    /// <summary>A jet that hovers with its nozzles down, and flies with its nozzles back.</summary>
    [Template("Toys/Harrier")]
    private static void JumpJet(BuildScope scope)
    {
        var plane = new AirplaneBuilder(scope, "jumpjet", mass: 0.15f, cruise: 1.0f, new(0, 0, -0.012f), balance => (balance.m_turn, balance.m_climb) = (46, 28));
        plane.AddBox(new(0.066f, 0.04f, 0.22f), new(0, 0.002f, -0.01f));
        plane.AddBox(new(0.18f, 0.008f, 0.05f), new(0, 0.006f, -0.03f));
        // These wings hang: from 0.011 at the root they fall by 0.085 * sin(6°), about 0.009, to
        // 0.002. Their box spans 0.002 to 0.01 and so lies below the root.
        plane.AddWings(new(0.01f, 0.011f, -0.016f), 0.085f, 0.064f, "gold", rise: -6, tips: 0.35f, sweep: 0.03f);
        plane.AddElevator(new(0, 0.008f, -0.108f), 0.088f, 0.028f, "gold");
        plane.AddFin(new(0, 0.008f, -0.102f), 0.054f, 0.04f, "cream");
        plane.AddWheels(new(0.028f, -0.038f, -0.03f), 0.0095f, new(0, -0.038f, 0.05f), 0.0085f);
        plane.AddLegs(
            ("jumpjetlegright", new(0.026f, -0.014f, -0.03f), Vector3.UnitX, 85), ("jumpjetlegleft", new(-0.026f, -0.014f, -0.03f), Vector3.UnitX, 85),
            ("jumpjetlegnose", new(0, -0.016f, 0.048f), Vector3.UnitX, 85));
        // Balance works by passing air and gives no steering below a fifth of cruising speed, so a
        // hovering jet can't rely on it alone.
        scope.Add<HoverBalance>();
        // Two sides times two places along the body make four jets, around a middle at z -0.015.
        // Moving one pair alone shifts the middle of the lift towards nose or tail.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            foreach (float z in (ReadOnlySpan<float>)[0.006f, -0.036f])
                plane.AddLiftJet(new(side * 0.03f, -0.008f, z));
        // Nose and tail share the elevator channel with opposite signs, so one movement of the
        // stick works the two ends against each other. Equal signs would take away that
        // difference.
        plane.AddPuffer(new(0, -0.002f, 0.1f), Aircraft.AircraftChannel.ELEVATOR, isInverted: false);
        plane.AddPuffer(new(0, 0.002f, -0.116f), Aircraft.AircraftChannel.ELEVATOR, isInverted: true);
        // The same for roll: the wing tips share the aileron channel, the right one inverted and
        // the left one not. Their x of 0.088 lies just inside the box of the wings, which ends at
        // 0.09.
        plane.AddPuffer(new(0.088f, 0.002f, -0.04f), Aircraft.AircraftChannel.AILERON, isInverted: true);
        plane.AddPuffer(new(-0.088f, 0.002f, -0.04f), Aircraft.AircraftChannel.AILERON, isInverted: false);
        plane.AddSmoke(new(0, 0, -0.12f), "sky");
        plane.AddCockpit(new(0, 0.041f, 0.034f));
        plane.Finish();
    }
}
