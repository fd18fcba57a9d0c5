in vec3 v_position;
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
    vec4 colour = v_colour;
#ifdef TEXTURED
    colour *= texture(u_texture, v_texturePoint);
#endif
    float facing = abs(dot(normalize(v_normal), normalize(u_eye.xyz - v_position)));
    o_colour = mix(colour, vec4(v_accent.rgb, max(colour.a, v_accent.a)), pow(1.0 - facing, 2.2) * v_accent.a);
}
