centroid in vec3 v_sun;
centroid in vec3 v_around;
in vec3 v_atWindow;
in vec3 v_atShadow;
out vec4 o_colour;

uniform sampler2DShadow u_shadow;

void main()
{
    float lit = sunlight(u_shadow, v_atWindow, v_atShadow);
    o_colour = vec4(withoutBands(toScreen(v_sun * lit + v_around), gl_FragCoord.xy), 1);
}
