in vec3 v_position;
in vec3 v_normal;
in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_accent;
flat in vec4 v_surface;
in vec3 v_local;
out vec4 o_colour;

#ifdef TEXTURED
uniform sampler2D u_texture;
#endif
uniform sampler2DShadow u_shadow;

// Sun that comes through the openings of the window wall, softer the farther it has come. All panes every time: a
// loop of known length costs a third of one that ends early.
float windowLight(vec3 place)
{
    float way = (u_window.x - place.x) / u_toSun.x;
    vec2 at = place.zy + u_toSun.zy * way;
    float sharp = 1.0 / max(0.02 * way, 0.002), light = 0.0;
    for (int i = 0; i < 8; i++)
    {
        vec4 pane = u_panes[i];
        vec2 inside = clamp(min(at - pane.xz, pane.yw - at) * sharp + 0.5, 0.0, 1.0);
        light += inside.x * inside.y;
    }
    light = min(light, 1.0);
    return u_window.y > 0.0 ? light * light * (3.0 - 2.0 * light) : 1.0;
}

// What other things leave of the sun, soft at the edges. Beyond the map's edge nothing stands in its way.
float sunReaching(vec3 place)
{
    vec3 at = (u_toShadow * vec4(place, 1)).xyz * 0.5 + 0.5;
    vec2 edge = abs(at.xy - 0.5);
    if (max(edge.x, edge.y) > 0.497 || at.z > 1.0)
        return 1.0;
    // Four filtered taps, turned a little, cover sixteen points of the map.
    vec2 a = vec2(1.15, 0.45) / textureSize(u_shadow, 0), b = vec2(-a.y, a.x);
    return 0.25 * (texture(u_shadow, at + vec3(a, 0)) + texture(u_shadow, at - vec3(a, 0))
                 + texture(u_shadow, at + vec3(b, 0)) + texture(u_shadow, at - vec3(b, 0)));
}

void main()
{
    vec4 colour = v_colour;
#ifdef TEXTURED
    vec4 texel = texture(u_texture, v_texturePoint);
    colour *= vec4(toLinearFast(texel.rgb), texel.a);
#endif
    vec3 n = normalize(gl_FrontFacing ? v_normal : -v_normal);
    vec3 way = u_eye.xyz - v_position;
    float distance = length(way);
    float facing = max(dot(n, u_toSun.xyz), 0.0);
    float lit = facing > 0.0 ? windowLight(v_position) : 0.0;
#ifdef SUNLIT
    if (lit > 0.0)
        lit *= sunReaching(v_position + n * 0.0015);
#endif
    vec3 ambient = mix(u_ambientBelow.rgb, u_ambientAbove.rgb, 0.5 + 0.33 * n.y);
    if (v_surface.z > 0.5)
    {
        ambient *= colour.a;
        colour.a = 1.0;
    }
    float metallic = v_surface.x;
    vec3 light = colour.rgb * (1.0 - metallic) * (u_sunLight.rgb * (facing * lit) + ambient);
#ifdef SHINY
    float roughness = max(v_surface.y, 0.08);
    vec3 toEye = way / distance;
    vec3 reflectance = mix(vec3(0.04), colour.rgb, metallic);
    light += u_sunLight.rgb * lit * highlight(n, toEye, u_toSun.xyz, reflectance, roughness);
    // Flat sides would look like paint: they mirror as if they were a little round.
    vec3 round = normalize(n + metallic * 0.35 * sin(v_local * 40.0));
    float edge = pow(1.0 - max(dot(n, toEye), 0.0), 5.0) * (1.0 - roughness) * 0.6;
    light += mirroredRoom(reflect(-toEye, round), roughness) * mix(reflectance * 0.6, vec3(1), edge) * mix(0.6, 1.0, metallic);
#endif
    light = mix(light, u_air.rgb, 1.0 - exp(-u_air.w * max(0.0, distance - u_window.z)));
    o_colour = vec4(toScreen(light), colour.a);
}
