in vec3 v_position;
in vec3 v_normal;
in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_accent;
flat in vec4 v_surface;
in vec3 v_local;
in vec3 v_atWindow;
in vec3 v_atShadow;
out vec4 o_colour;

#ifdef TEXTURED
uniform sampler2D u_texture;
#endif

#ifdef DETAILED
in vec2 v_secondPoint;

uniform sampler2D u_normalMap;
uniform sampler2D u_occlusionMap;
uniform sampler2D u_metalMap;
uniform sampler2D u_glowMap;
uniform vec4 u_detail[9];   // for each map: axes; offset, strength, texture points (none below 0). Then the glow

bool has(int map)
{
    return u_detail[map * 2 + 1].w >= 0.0;
}

vec2 placeOn(int map)
{
    vec4 axes = u_detail[map * 2], rest = u_detail[map * 2 + 1];
    vec2 at = rest.w > 0.5 ? v_secondPoint : v_texturePoint;
    return vec2(dot(axes.xy, at), dot(axes.zw, at)) + rest.xy;
}

float strengthOf(int map)
{
    return u_detail[map * 2 + 1].z;
}

// The surface's own axes follow from how place and texture point change between pixels.
vec3 withBumps(vec3 n)
{
    vec2 at = placeOn(0), alongX = dFdx(at), alongY = dFdy(at);
    vec3 x = dFdx(v_position), y = dFdy(v_position);
    vec3 overX = cross(y, n), overY = cross(n, x);
    vec3 right = overX * alongX.x + overY * alongY.x, down = overX * alongX.y + overY * alongY.y;
    float longest = max(dot(right, right), dot(down, down));
    if (longest <= 0.0)
        return n;
    vec3 bump = paintAt(u_normalMap, at).xyz * 2.0 - 1.0;
    bump.xy *= strengthOf(0) * inversesqrt(longest) * sign(dot(n, cross(x, y)));
    return normalize(right * bump.x - down * bump.y + n * bump.z);
}
#endif

void main()
{
    vec4 colour = v_colour;
#ifdef TEXTURED
    vec4 texel = paintAt(u_texture, v_texturePoint);
    colour *= vec4(toLinear(texel.rgb), texel.a);
#endif
#ifdef CUT_OUT
    colour.a = withHoles(colour.a, v_surface.z);
#endif
    vec3 n = normalize(gl_FrontFacing ? v_normal : -v_normal);
    float metallic = v_surface.x, roughness = v_surface.y, open = 1.0;
#ifdef DETAILED
    if (has(0))
        n = withBumps(n);
    if (has(1))
        open = 1.0 + strengthOf(1) * (paintAt(u_occlusionMap, placeOn(1)).r - 1.0);
    if (has(2))
    {
        vec4 metal = paintAt(u_metalMap, placeOn(2));
        metallic *= metal.b;
        roughness *= metal.g;
    }
#endif
    vec3 way = u_eye.xyz - v_position;
    float distance = length(way);
    float toSun = dot(n, u_toSun.xyz);
    vec2 slope = n.xz * (0.25 * u_toSun.y / max(toSun, 0.1));
    float lit = sunlight(v_atWindow, v_atShadow, slope);
    // More comes from above and from the window's side: else a white box in the shade would have no edges.
    vec3 around = ambient(n) * (open * (1.0 + 0.16 * n.y + 0.2 * n.x * u_toSun.x));
    vec3 toEye = way / distance;
    // Where no sun falls a lamp above the eye keeps the shape of things; its direction is not of unit length.
    float fromLamp = max(dot(n, toEye) + 0.554 * n.y, 0.0);
    vec3 lamp = vec3(0.86, 0.78, 0.74) * (fromLamp * fromLamp / (1.307 + 1.108 * toEye.y)) - 0.16;
    around += lamp * (open * (1.0 - lit * clamp(toSun * 4.0, 0.0, 1.0)));
    vec3 light = colour.rgb * (1.0 - metallic) * (u_sunLight.rgb * (max(toSun, 0.0) * lit) + around);
#ifdef SHINY
    roughness = max(roughness, 0.08);
    float facing = dot(n, toEye);
#ifdef METAL
    vec3 reflectance = mix(vec3(0.04), colour.rgb, metallic);
#else
    const vec3 reflectance = vec3(0.04);
#endif
    light += u_sunLight.rgb * lit * highlight(toSun, facing, dot(toEye, u_toSun.xyz), reflectance, roughness);
    vec3 mirrored = 2.0 * facing * n - toEye;
#if defined(METAL) && !defined(DETAILED)
    // Flat sides would look like paint: they mirror as if they were a little round.
    mirrored = reflect(-toEye, normalize(n + metallic * 0.35 * sin(v_local * 40.0)));
#endif
    float edge = fifth(1.0 - max(facing, 0.0)) * (1.0 - roughness) * 0.6;
    vec3 room = mirroredRoom(mirrored, roughness) * mix(reflectance * 0.6, vec3(1), edge) * mix(0.6, 1.0, metallic) * open;
#ifdef METAL
    // The rougher metal is, the more it looks like anything else of its colour.
    room = mix(room, reflectance * around, metallic * roughness * roughness);
#endif
    light += room;
#endif
#ifdef DETAILED
    vec3 glow = u_detail[8].rgb;
    if (has(3))
        glow *= toLinear(paintAt(u_glowMap, placeOn(3)).rgb);
    light += glow;
#endif
    light = mix(light, u_air.rgb, airBetween(distance));
    o_colour = vec4(withoutBands(toScreen(light), gl_FragCoord.xy), colour.a);
}
