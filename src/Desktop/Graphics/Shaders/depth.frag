#ifdef CUT_OUT
in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_surface;

uniform sampler2D u_texture;
#endif

void main()
{
#ifdef CUT_OUT
    if (paintAt(u_texture, v_texturePoint).a * v_colour.a < v_surface.z)
        discard;
#endif
}
