in vec3 v_position;
in vec3 v_normal;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

// Metres. Garlands hang from post to post, and above each other, each with so many flags.
const float k_lowest = 0.35, k_between = 1.2, k_span = 1.2, k_end = 0.04, k_flags = 8.0, k_sag = 0.1, k_string = 0.0035, k_post = 0.008, k_foot = 0.016, k_knob = 0.016;
const float k_flag = (k_span - 2.0 * k_end) / k_flags, k_slant = 0.42;
// How near one is when posts and string are whole, and the flags begin to grow: none hangs on nothing.
const float k_hung = 0.12;
const vec3 k_yellow = vec3(0.965, 0.757, 0.318), k_wood = vec3(0.62, 0.47, 0.36), k_dark = vec3(0.16, 0.11, 0.16);

// How near things are to a garland of an upright wall, which shows whole or not at all, to those on a post, and to those above them there; and
// how much light they throw at a place.
vec4 nearnessAt(vec3 place, vec3 garland, vec3 post, vec3 n, vec3 side)
{
    vec4 near = vec4(0.0);
    for (int i = 0; i < 8; i++)
    {
        float reach = max(u_near[i].w, 1e-3);
        vec3 way = place - u_near[i].xyz, toGarland = garland - u_near[i].xyz, toPost = post - u_near[i].xyz;
        float off = abs(dot(way, n)), aside = length(way - n * dot(way, n));
        vec3 across = max(abs(vec3(dot(toGarland, side), vec2(dot(toPost, side)))) - k_span * vec3(0.5, 1, 1), 0.0);
        vec3 up = 1.2 * max(vec3(abs(toGarland.yy), toPost.y) - 0.5 * k_between, 0.0);
        vec3 beside = sqrt(across * across + up * up);
        near = max(near, vec4(
            (1.0 - smoothstep(reach - 0.1, reach, off)) * (1.0 - smoothstep(0.45 * reach, 0.65 * reach, beside)),
            (1.0 - smoothstep(0.0, 0.5, off)) * (1.0 - smoothstep(0.0, 0.45, aside)) * step(1e-3, u_near[i].w)));
    }
    return near;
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
    // No post stands before the middle of the room.
    float onWall = dot(v_position, side) + 0.5 * k_span, height = v_position.y;
    vec2 width = max(fwidth(vec2(onWall, height)), vec2(1e-5));
    float row = max(round((height - k_lowest + 0.5 * (k_sag + k_flag)) / k_between), 0.0), hook = k_lowest + row * k_between;
    float span = floor(onWall / k_span), along = onWall - span * k_span, fromPost = onWall - round(onWall / k_span) * k_span;
    // Where the lowest garland hangs above this part of a post.
    float carried = k_lowest + max(ceil((height - k_lowest) / k_between), 0.0) * k_between;
    vec4 near = nearnessAt(v_position, v_position + side * (0.5 * k_span - along) + vec3(0, hook - height, 0),
        v_position - side * fromPost + vec3(0, carried - height, 0), n, side);
    o_colour = over(o_colour, v_colour.rgb, 0.45 * near.w);

    // They fade where many would meet in a pixel.
    float seen = below * smoothstep(1.0, 3.0, k_flag / width.x);
    vec3 hung = max(smoothstep(0.0, k_hung, near.xyz), v_accent.a) * seen;

    // Posts are round, at their feet too, and stand in a soft spot that the ground doesn't cut.
    o_colour = over(o_colour, k_dark, 0.4 * hung.z * (1.0 - smoothstep(0.1, 1.0, length(vec2(fromPost / 0.055, (height - k_foot) / k_foot)))));
    float across = clamp(fromPost / k_post, -1.0, 1.0), foot = k_foot - k_post * sqrt(1.0 - across * across);
    vec3 wood = k_wood * (1.1 - 0.3 * across) * (0.7 + 0.3 * smoothstep(0.0, 0.06, height));
    o_colour = over(o_colour, wood, clamp((k_post - abs(fromPost)) / width.x + 0.5, 0.0, 1.0) * clamp((height - foot) / width.y + 0.5, 0.0, 1.0) * hung.z);

    float number = clamp(floor((along - k_end) / k_flag), 0.0, k_flags - 1.0), off = along - k_end - (number + 0.5) * k_flag;
    float part = along / k_span, down = hook - 4.0 * k_sag * part * (1.0 - part) - height;
    float size = k_flag * sqrt(max(smoothstep(k_hung, 1.0, near.x), v_accent.a));
    float cloth = clamp(((size - down) * k_slant - abs(off)) / (width.x + k_slant * width.y) + 0.5, 0.0, 1.0) * clamp(down / width.y + 0.5, 0.0, 1.0);
    float kind = mod(number + 2.0 * row + 2.0 * span, 3.0);
    vec3 colour = kind < 0.5 ? v_colour.rgb : kind < 1.5 ? k_yellow : v_accent.rgb;
    // They are bowed, and sewn over the string.
    colour *= 1.03 - 0.16 * clamp(off / 0.06, -1.0, 1.0) - 0.14 * down / k_flag - 0.14 * clamp((0.012 - down) / width.y + 0.5, 0.0, 1.0);
    o_colour = over(o_colour, colour, cloth * seen);

    o_colour = over(o_colour, k_wood, clamp((k_string - abs(down)) / width.y + 0.5, 0.0, 1.0) * hung.x);
    vec2 fromKnob = vec2(fromPost, height - hook);
    float light = 0.88 + 0.2 * clamp(fromKnob.y / k_knob, -1.0, 1.0);
    o_colour = over(o_colour, v_colour.rgb * light, clamp((k_knob - length(fromKnob)) / width.y + 0.5, 0.0, 1.0) * hung.y);
}
