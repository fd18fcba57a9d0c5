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
    o_colour = v_colour;
}
