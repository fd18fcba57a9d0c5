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
uniform sampler2DShadow u_shadow;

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
    float lit = sunlight(u_shadow, v_atWindow, v_atShadow);
    float metallic = v_surface.x;
    vec3 light = colour.rgb * (1.0 - metallic) * (u_sunLight.rgb * (facing * lit) + ambient(n));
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
    light = mix(light, u_air.rgb, airBetween(distance));
    o_colour = vec4(toScreen(light), colour.a);
}
