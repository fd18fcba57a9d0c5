in vec3 v_position;
in vec3 v_normal;
in vec2 v_texturePoint;
in vec4 v_colour;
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
    float bright = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    float facing = abs(dot(normalize(v_normal), normalize(u_eye.xyz - v_position)));
    float line = 0.5 + 0.5 * sin(v_position.y * 6.2832 / 0.0035);
    // Lines finer than the screen's points would flicker.
    line = mix(line, 0.5, smoothstep(0.0006, 0.0016, fwidth(v_position.y)));
    float alpha = min(mix(0.5, 0.84, line) + 0.3 * pow(1.0 - facing, 2.0), 0.94);
    o_colour = vec4(mix(vec3(0.106, 0.373, 0.753), vec3(0.561, 0.886, 1.0), bright), alpha * colour.a);
}
