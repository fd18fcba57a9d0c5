layout(std140) uniform Frame
{
    mat4 u_toClip;
    mat4 u_toShadow;
    vec4 u_nearShadows;     // their part of the map: its size, its middle
    vec4 u_farShadows;
    vec4 u_shadowLevels;    // depth of the ground
    vec4 u_eye;
    vec4 u_toSun;           // direction, top of boundaries
    vec4 u_sunLight;
    vec4 u_ambientBelow;
    vec4 u_ambientAbove;
    vec4 u_air;             // colour, density
    vec4 u_window;          // x of the wall, where air begins
    vec4 u_opening;         // z and y: least, most
    vec4 u_columns;         // of panes: least and most z of each
    vec4 u_rowsFrom;        // least y of each
    vec4 u_rowsTo;
    vec4 u_largeWindow;     // another opening, as u_opening
    vec4 u_largeWindowBars; // z, z and y of bars in it, half their width
    vec4 u_near[8];         // places for which boundaries show flags, and from how near on
};

#define u_groundDepth u_shadowLevels.x

const vec2 k_shadows = vec2(2048, 3072), k_farMiddle = vec2(0.25, 5.0 / 6.0);

// Within half a step of the exact curve.
vec3 toLinear(vec3 c)
{
    return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878);
}

// Off by three steps of 255 at most, and only near black: roots cost far less than powers.
vec3 encode(vec3 x)
{
    x = clamp(x, 0.0, 1.0);
    vec3 a = sqrt(x), b = sqrt(a), c = sqrt(b);
    return max(0.662002687 * a + 0.684122060 * b - 0.323583601 * c - 0.0225411470 * x, vec3(0));
}

// The tone curve and the screen's own in one, off by a quarter of a step of 255 where it counts.
vec3 toScreen(vec3 x)
{
    x = max(x, vec3(0));
    vec3 s = sqrt(x);
    return clamp((1.20303475 * s - 0.02649917 + x * (1.68805206 * x + 0.22084937)) / (0.12028784 * s + 1.0 + x * (1.63193151 * x + 0.78146081)), 0.0, 1.0);
}

// Up to half a step of 255 either way, another at each point: soft light would show its steps as bands.
vec3 withoutBands(vec3 shown, vec2 point)
{
    return shown + (fract(52.9829189 * fract(dot(point, vec2(0.06711056, 0.00583715)))) - 0.5) / 255.0;
}

// Light from all around, by where the surface looks.
vec3 ambient(vec3 normal)
{
    return mix(u_ambientBelow.rgb, u_ambientAbove.rgb, 0.5 + 0.33 * normal.y);
}

// Pictures of models. Many are palettes: a whole side shows one point of them, and some devices find nothing for a place that
// stays the same between pixels.
#define paintAt(map, point) texture(map, point + fract(gl_FragCoord.xy * 0.5) * 4e-6)

#ifdef CUT_OUT
// Alpha that falls from 1 to 0 within a pixel where it passes the limit, so that the edges of holes are smooth.
#define withHoles(alpha, limit) clamp((alpha - limit) / max(fwidth(alpha), 0.0001) + 0.5, 0.0, 1.0)
#endif

// How much the air between the eye and a thing sets it back.
float airBetween(float distance)
{
    return 1.0 - exp(-u_air.w * max(0.0, distance - u_window.y));
}
