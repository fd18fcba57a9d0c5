in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

// The lines at every so many cells, unless they would be nearer to each other than a few points.
vec2 linesAt(float every, vec2 width)
{
    vec2 off = abs(fract(v_texturePoint / every - 0.5) - 0.5) * every;
    return (1.0 - smoothstep(vec2(0.0), max(width * 1.5, vec2(0.016)), off)) * smoothstep(3.0, 6.0, every / max(width, vec2(1e-6)));
}

void main()
{
    vec2 width = fwidth(v_texturePoint);
    vec2 line = max(linesAt(1.0, width), max(linesAt(5.0, width), linesAt(25.0, width)));
    float strength = max(line.x, line.y);
    o_colour = mix(v_colour, vec4(v_accent.rgb, max(v_accent.a, v_colour.a)), strength * step(0.001, v_accent.a));
}
