in vec2 v_texturePoint;
in vec4 v_colour;
flat in vec4 v_surface;
out vec4 o_colour;

#ifdef TEXTURED
uniform sampler2D u_texture;
#endif

void main()
{
    o_colour = v_colour;
#ifdef TEXTURED
    o_colour *= paintAt(u_texture, v_texturePoint);
#endif
#ifdef CUT_OUT
    o_colour.a = withHoles(o_colour.a, v_surface.z);
#endif
}
