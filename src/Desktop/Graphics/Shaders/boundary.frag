in vec3 v_position;
in vec3 v_normal;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

// They fade where many would meet in a pixel.
float linesAt(vec2 place, float perMetre, float halfWidth)
{
    vec2 off = abs(fract(place * perMetre + 0.5) - 0.5) / perMetre, width = fwidth(place);
    vec2 on = (1.0 - smoothstep(halfWidth - 0.5 * width, halfWidth + 0.5 * width, off)) * clamp(10.0 * halfWidth / max(width, vec2(1e-6)), 0.0, 1.0);
    return max(on.x, on.y);
}

void main()
{
    vec3 n = normalize(v_normal), facing = abs(n);
    // Along the world's axes, whatever plane this is.
    vec2 place = facing.y > 0.7 ? v_position.xz : facing.x > 0.7 ? v_position.zy : v_position.xy;

    // A soft round patch on an upright wall, where it is nearest to what comes. It is plain a hand's breadth after it begins.
    float near = 0.0;
    for (int i = 0; i < 8 && facing.y < 0.7; i++)
    {
        vec3 way = v_position - u_near[i].xyz;
        float reach = max(u_near[i].w, 1e-3), off = dot(way, n);
        near = max(near, (1.0 - smoothstep(reach - 0.1, reach, abs(off))) * (1.0 - smoothstep(0.15 * reach, 0.6 * reach, length(way - n * off))));
    }
    near *= linesAt(place, 8.0, 0.002);

    float line = linesAt(place, 4.0, 0.002), below = clamp(u_toSun.w - v_position.y, 0.0, 1.0);
    vec4 wall = mix(v_colour, v_accent, line) * vec4(1, 1, 1, below);
    o_colour = near > wall.a ? vec4(v_accent.rgb, near) : wall;
}
