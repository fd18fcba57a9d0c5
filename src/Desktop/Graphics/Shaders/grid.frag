in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

void main()
{
    vec2 cell = v_texturePoint;
    vec2 width = fwidth(cell);
    vec2 off = abs(fract(cell - 0.5) - 0.5);
    // Lines keep a least width on screen and fade instead of flickering when they crowd.
    vec2 line = (1.0 - smoothstep(vec2(0.0), max(width * 1.5, vec2(0.016)), off)) * clamp(0.35 / max(width, vec2(1e-6)), 0.0, 1.0);
    float strength = max(line.x, line.y);
    o_colour = mix(v_colour, vec4(v_accent.rgb, max(v_accent.a, v_colour.a)), strength * step(0.001, v_accent.a));
}
