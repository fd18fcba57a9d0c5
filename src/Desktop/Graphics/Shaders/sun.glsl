uniform sampler2DShadow u_shadow;
uniform sampler2D u_levels;

// Sun that comes through the wall, softer the farther it has come.
// at: where the ray passes the wall, as z and y, and how long its way is from there.
float windowLight(vec3 at)
{
    float sharp = 1.0 / max(0.02 * at.z, 0.002), light = 0.0;
#ifdef PANES
    vec2 opening = clamp(min(at.xy - u_opening.xz, u_opening.yw - at.xy) * sharp + 0.5, 0.0, 1.0);
    vec2 columns = clamp(min(at.x - u_columns.xz, u_columns.yw - at.x) * sharp + 0.5, 0.0, 1.0);
    vec3 rows = clamp(min(at.y - u_rowsFrom.xyz, u_rowsTo.xyz - at.y) * sharp + 0.5, 0.0, 1.0);
    light += opening.x * opening.y + (columns.x + columns.y) * (rows.x + rows.y + rows.z);
#endif
#ifdef LARGE_WINDOW
    vec2 large = clamp(min(at.xy - u_largeWindow.xz, u_largeWindow.yw - at.xy) * sharp + 0.5, 0.0, 1.0);
    vec3 bars = clamp((abs(at.xxy - u_largeWindowBars.xyz) - u_largeWindowBars.w) * sharp + 0.5, 0.0, 1.0);
    light += large.x * large.y * bars.x * bars.y * bars.z;
#endif
    light = min(light, 1.0);
    return light * light * (3.0 - 2.0 * light);
}

// What other things leave of the sun. Beyond the map nothing stands in its way.
// at: on the near part of the map, -1 to 1, and how deep. slope: how the surface goes deeper there, along both axes.
float sunReaching(vec3 at, vec2 slope)
{
    vec4 part = max(abs(at.x), abs(at.y)) < 0.98 ? u_nearShadows : u_farShadows;
    at.xy = at.xy * part.xy + part.zw;
#ifdef LEVEL
    // Little above the table or on the ground: both are known.
    vec2 known = textureLod(u_levels, at.xy, 0.0).rg;
    float lit = at.z < 0.51 ? known.r : known.g;
#else
    slope /= part.x * k_shadows.x;
    vec2 a = vec2(2.5, 0);
    float lit = 0.0, taps = 0.0;
    // Triangles of taps, each turned and smaller. The first tells what lies in the sun, two what lies in the dark: between the
    // steps of an edge one alone may miss the light. Software renderers leave the others out of a loop like this, not of an "if".
    do
    {
        vec2 b = mat2(-0.5, 0.866, -0.866, -0.5) * a;
        vec3 toA = vec3(a / k_shadows, dot(a, slope)), toB = vec3(b / k_shadows, dot(b, slope));
        lit += textureLod(u_shadow, at + toA, 0.0) + textureLod(u_shadow, at + toB, 0.0) + textureLod(u_shadow, at - toA - toB, 0.0);
        taps += 3.0;
        a = mat2(0.58, 0.58, -0.58, 0.58) * a;
    }
    while (taps < 12.0 && (lit > 0.001 || taps < 4.0) && lit < taps - 0.001);
    lit /= taps;
#endif
    vec2 fromMiddle = abs(at.xy - k_farMiddle) * vec2(4, 6);
    return part == u_farShadows && max(fromMiddle.x, fromMiddle.y) > 1.0 ? 1.0 : lit;
}

// The part of the sun that reaches a point in this kind of place.
float sunlight(vec3 atWindow, vec3 atShadow, vec2 slope)
{
#ifdef SUNLESS
    float lit = 0.0;
#else
    float lit = 1.0;
#endif
#if defined(PANES) || defined(LARGE_WINDOW)
    lit = windowLight(atWindow);
#endif
#ifdef SHADOWED
    if (lit > 0.0)
        lit *= sunReaching(atShadow, slope);
#endif
    return lit;
}
