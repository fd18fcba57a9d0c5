in vec3 v_position;
in vec3 v_normal;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

// Metres. Strings of flags hang above each other, each from so many points.
const float k_lowest = 0.45, k_between = 0.6, k_span = 1.2, k_sag = 0.1, k_string = 0.0035;
const float k_flag = 0.15, k_slant = 0.42;
// How near one is when the string is whole, and its first flags begin to grow: none hangs on nothing.
const float k_hung = 0.12;
const vec3 k_cream = vec3(0.961, 0.918, 0.839);

// How near things are to a place of an upright wall: the flags there, and the light within half a metre.
vec2 nearnessAt(vec3 place, vec3 n)
{
    vec2 near = vec2(0.0);
    for (int i = 0; i < 8; i++)
    {
        vec3 way = place - u_near[i].xyz;
        // More of it is seen above and below: strings that show are whole.
        float reach = max(u_near[i].w, 1e-3), off = dot(way, n), aside = length((way - n * off) * vec3(1, 0.75, 1));
        near = max(near, vec2(
            (1.0 - smoothstep(reach - 0.1, reach, abs(off))) * (1.0 - smoothstep(0.38 * reach, 0.65 * reach, aside)),
            (1.0 - smoothstep(0.0, 0.5, abs(off))) * (1.0 - smoothstep(0.0, 0.45, aside)) * step(1e-3, u_near[i].w)));
    }
    return near;
}

// Height of a string where it hangs, from its ends on.
float sagAt(float along)
{
    float part = fract(along / k_span);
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
    vec2 near = nearnessAt(v_position, n), width = max(fwidth(vec2(dot(v_position, side), v_position.y)), vec2(1e-5));
    o_colour = over(o_colour, v_colour.rgb, 0.45 * near.y);

    float row = max(round((v_position.y - k_lowest + 0.5 * (k_sag + k_flag)) / k_between), 0.0);
    float along = dot(v_position, side) + 0.5 * k_span * mod(row, 2.0), hook = k_lowest + row * k_between;
    float number = floor(along / k_flag), middle = (number + 0.5) * k_flag, down = hook + sagAt(along) - v_position.y;

    // Flags grow as one comes near, each as a whole.
    vec3 flagPlace = v_position + side * (middle - along) + vec3(0, hook + sagAt(middle) - 0.3 * k_flag - v_position.y, 0);
    float grown = max(smoothstep(k_hung, 1.0, nearnessAt(flagPlace, n).x), v_accent.a), size = k_flag * sqrt(grown), off = along - middle;
    float cloth = clamp(((size - down) * k_slant - abs(off)) / (width.x + k_slant * width.y) + 0.5, 0.0, 1.0) * clamp(down / width.y + 0.5, 0.0, 1.0);
    float kind = mod(number + 2.0 * row, 3.0);
    vec3 colour = kind < 0.5 ? v_colour.rgb : kind < 1.5 ? k_cream : v_accent.rgb;
    // They are bowed a little, and sewn over the string.
    colour *= 1.0 - 0.1 * clamp(off / 0.06, -1.0, 1.0) - 0.1 * down / k_flag - 0.1 * clamp((0.012 - down) / width.y + 0.5, 0.0, 1.0);
    // They fade where many would meet in a pixel.
    float seen = below * smoothstep(1.0, 3.0, k_flag / width.x);
    o_colour = over(o_colour, colour, 0.95 * cloth * seen);
    o_colour = over(o_colour, k_cream, clamp((k_string - abs(down)) / width.y + 0.5, 0.0, 1.0) * max(smoothstep(0.0, k_hung, near.x), v_accent.a) * seen);
}
