centroid in vec3 v_sun;
centroid in vec3 v_around;
in vec3 v_atWindow;
in vec3 v_atShadow;
out vec4 o_colour;

uniform sampler2DShadow u_shadow;

void main()
{
#ifdef SUNLESS
    float lit = 0.0;
#else
    float lit = 1.0;
#endif
#ifdef PANES
    lit = windowLight(v_atWindow);
#endif
#ifdef SHADOWED
    lit *= sunReaching(u_shadow, v_atShadow);
#endif
    o_colour = vec4(toScreen(v_sun * lit + v_around), 1);
}
