centroid in vec3 v_sun;
centroid in vec3 v_around;
in vec3 v_atWindow;
in vec3 v_atShadow;
out vec4 o_colour;

void main()
{
    float lit = sunlight(v_atWindow, v_atShadow, vec2(0));
    o_colour = vec4(withoutBands(toScreen(v_sun * lit + v_around), gl_FragCoord.xy), 1);
}
