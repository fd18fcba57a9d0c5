in vec4 v_colour;
in vec3 v_atShadow;
out vec4 o_colour;

void main()
{
    o_colour = vec4(v_colour.rgb, v_colour.a * (1.0 - sunReaching(v_atShadow, vec2(0))));
}
