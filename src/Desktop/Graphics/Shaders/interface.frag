in vec3 v_normal;
in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_accent;
out vec4 o_colour;

#ifdef TEXTURED
uniform sampler2D u_texture;
#endif

void main()
{
    vec3 n = normalize(v_normal);
    float facing = -n.z;
    vec4 colour = v_colour;
#ifdef TEXTURED
    colour *= texture(u_texture, v_texturePoint);
#endif
    float edge = v_accent.a * (1.0 - smoothstep(0.90, 0.98, facing));
    colour.rgb = mix(colour.rgb, v_accent.rgb, edge);
    float light = clamp(0.70 + 0.30 * facing + 0.55 * n.y, 0.38, 1.35);
    // Bright edges are a sign: they keep their colour.
    if (v_accent.rgb != v_colour.rgb)
        light = mix(light, min(light, 1.0), edge);
    o_colour = vec4(colour.rgb * light + max(light - 1.0, 0.0) * 0.33, colour.a);
}
