in vec3 v_position;
in vec3 v_normal;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

// Metres. Garlands hang beside and above each other, each with so many flags and a knob at both ends.
const float k_lowest = 0.35, k_between = 1.2, k_span = 1.2, k_end = 0.04, k_flags = 8.0, k_sag = 0.1, k_string = 0.0035, k_knob = 0.016;
const float k_flag = (k_span - 2.0 * k_end) / k_flags, k_slant = 0.42;
// How near one is when the string is whole, and its flags begin to grow: none hangs on nothing.
const float k_hung = 0.12;
const vec3 k_cream = vec3(0.961, 0.918, 0.839);

// How near things are to the garland around a place of an upright wall, which shows whole or not at all, and how much light they throw there.
vec2 nearnessAt(vec3 place, vec3 middle, vec3 n, vec3 side)
{
    vec2 near = vec2(0.0);
    for (int i = 0; i < 8; i++)
    {
        float reach = max(u_near[i].w, 1e-3);
        vec3 way = place - u_near[i].xyz, toMiddle = middle - u_near[i].xyz;
        float off = abs(dot(way, n)), aside = length(way - n * dot(way, n));
        float beside = length(max(abs(vec2(dot(toMiddle, side), toMiddle.y)) - 0.5 * vec2(k_span, k_between), 0.0) * vec2(1, 1.2));
        near = max(near, vec2(
            (1.0 - smoothstep(reach - 0.1, reach, off)) * (1.0 - smoothstep(0.2 * reach, 0.3 * reach, beside)),
            (1.0 - smoothstep(0.0, 0.5, off)) * (1.0 - smoothstep(0.0, 0.45, aside)) * step(1e-3, u_near[i].w)));
    }
    return near;
}

// Height of a string where it hangs, from its ends on.
float sagAt(float along)
{
    float part = (along - k_end) / (k_span - 2.0 * k_end);
    return -4.0 * k_sag * part * (1.0 - part);
}

vec4 over(vec4 below, vec3 colour, float alpha)
{
    float whole = alpha + below.a * (1.0 - alpha);
    return vec4(mix(below.rgb, colour, alpha / max(whole, 1e-4)), whole);
}

void main()
{
    vec3 n = normalize(v_normal);
    float below = clamp(u_toSun.w - v_position.y, 0.0, 1.0);
    o_colour = v_colour * vec4(1, 1, 1, below);
    if (abs(n.y) > 0.7)
        return;

    vec3 side = normalize(cross(vec3(0, 1, 0), n));
    vec2 width = max(fwidth(vec2(dot(v_position, side), v_position.y)), vec2(1e-5));
    float row = max(round((v_position.y - k_lowest + 0.5 * (k_sag + k_flag)) / k_between), 0.0), hook = k_lowest + row * k_between;
    float onWall = dot(v_position, side) + 0.5 * k_span * mod(row, 2.0), span = floor(onWall / k_span), along = onWall - span * k_span;
    vec2 near = nearnessAt(v_position, v_position + side * (0.5 * k_span - along) + vec3(0, hook - v_position.y, 0), n, side);
    o_colour = over(o_colour, v_colour.rgb, 0.45 * near.y);

    // They fade where many would meet in a pixel.
    float seen = below * smoothstep(1.0, 3.0, k_flag / width.x);
    float number = clamp(floor((along - k_end) / k_flag), 0.0, k_flags - 1.0), middle = k_end + (number + 0.5) * k_flag, down = hook + sagAt(along) - v_position.y;
    float size = k_flag * sqrt(max(smoothstep(k_hung, 1.0, near.x), v_accent.a)), off = along - middle;
    float cloth = clamp(((size - down) * k_slant - abs(off)) / (width.x + k_slant * width.y) + 0.5, 0.0, 1.0) * clamp(down / width.y + 0.5, 0.0, 1.0);
    float kind = mod(number + 2.0 * row + span, 3.0);
    vec3 colour = kind < 0.5 ? v_colour.rgb : kind < 1.5 ? k_cream : v_accent.rgb;
    // They are bowed a little, and sewn over the string.
    colour *= 1.0 - 0.1 * clamp(off / 0.06, -1.0, 1.0) - 0.1 * down / k_flag - 0.1 * clamp((0.012 - down) / width.y + 0.5, 0.0, 1.0);
    o_colour = over(o_colour, colour, 0.95 * cloth * seen);

    float hung = max(smoothstep(0.0, k_hung, near.x), v_accent.a) * seen, toEnd = min(along, k_span - along) - k_end;
    o_colour = over(o_colour, k_cream, clamp((k_string - abs(down)) / width.y + 0.5, 0.0, 1.0) * step(0.0, toEnd) * hung);
    vec2 fromKnob = vec2(toEnd, v_position.y - hook);
    float light = 0.88 + 0.2 * clamp(dot(fromKnob, vec2(0.0, 1.0)) / k_knob, -1.0, 1.0);
    o_colour = over(o_colour, v_colour.rgb * light, clamp((k_knob - length(fromKnob)) / width.y + 0.5, 0.0, 1.0) * hung);
}
