in vec3 v_position;
in vec3 v_normal;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

void main()
{
    float near = 0.0;
    for (int i = 0; i < 8; i++)
        near = max(near, u_near[i].w * (1.0 - smoothstep(0.15, 0.5, length(v_position - u_near[i].xyz))));

    // Lines along the world's axes, whatever plane this is.
    vec3 n = abs(normalize(v_normal));
    vec2 place = n.y > 0.7 ? v_position.xz : n.x > 0.7 ? v_position.zy : v_position.xy;
    vec2 off = abs(fract(place * 4.0 + 0.5) - 0.5) * 0.25, width = fwidth(place);
    vec2 on = (1.0 - smoothstep(0.002 - 0.5 * width, 0.002 + 0.5 * width, off)) * clamp(0.02 / max(width, vec2(1e-6)), 0.0, 1.0);
    float line = max(on.x, on.y);

    float below = clamp(u_toSun.w - v_position.y, 0.0, 1.0);
    float face = mix(v_colour.a * below, 0.54, near), edge = mix(v_accent.a * below, 1.0, near);
    o_colour = vec4(mix(v_colour.rgb, v_accent.rgb, line), mix(face, edge, line));
}
