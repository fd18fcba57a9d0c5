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
    float lit = 1.0;
    vec3 sun = u_sunLight.rgb * (facing * lit);
    vec3 ambient = mix(u_ambientBelow.rgb, u_ambientAbove.rgb, 0.5 + 0.33 * n.y);
    vec3 light = colour.rgb * (sun + ambient);
    light = mix(light, u_air.rgb, 1.0 - exp(-u_air.w * max(0.0, distance - u_window.z)));
    o_colour = vec4(toScreen(light), colour.a);
}
