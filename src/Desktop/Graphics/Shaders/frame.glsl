layout(std140) uniform Frame
{
    mat4 u_toClip;
    mat4 u_toShadow;
    vec4 u_eye;
    vec4 u_toSun;           // direction, top of boundaries
    vec4 u_sunLight;
    vec4 u_ambientBelow;
    vec4 u_ambientAbove;
    vec4 u_air;             // colour, density
    vec4 u_window;          // x of the wall, where air begins, time
    vec4 u_opening;         // z and y: least, most
    vec4 u_columns;         // of panes: least and most z of each
    vec4 u_rowsFrom;        // least y of each
    vec4 u_rowsTo;
    vec4 u_near[8];         // places for which boundaries brighten; w 0 for none
};

vec3 toLinear(vec3 c)
{
    return mix(pow((c + 0.055) / 1.055, vec3(2.4)), c / 12.92, lessThanEqual(c, vec3(0.04045)));
}

// Within half a step of the exact curve, and cheap enough for each pixel.
vec3 toLinearFast(vec3 c)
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

vec3 toScreen(vec3 x)
{
    x = max(x, vec3(0));
    return encode(x * (2.0 * x + 0.9) / (x * (1.95 * x + 1.0) + 1.0));
}

// Light from all around, by where the surface looks.
vec3 ambient(vec3 normal)
{
    return mix(u_ambientBelow.rgb, u_ambientAbove.rgb, 0.5 + 0.33 * normal.y);
}

#ifdef CUT_OUT
// Alpha that falls from 1 to 0 within a pixel where it passes the limit, so that the edges of holes are smooth.
#define withHoles(alpha, limit) clamp((alpha - limit) / max(fwidth(alpha), 0.0001) + 0.5, 0.0, 1.0)
#endif

// How much the air between the eye and a thing sets it back.
float airBetween(float distance)
{
    return 1.0 - exp(-u_air.w * max(0.0, distance - u_window.y));
}
