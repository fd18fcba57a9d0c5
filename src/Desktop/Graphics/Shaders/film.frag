in vec2 v_texturePoint;
in vec4 v_colour;
out vec4 o_colour;

uniform sampler2D u_texture;        // light
uniform sampler2D u_filmColours;

vec3 colourAt(vec2 place)
{
    float light = 1.1644 * (texture(u_texture, place).r - 0.0627);
    vec2 colour = texture(u_filmColours, place).rg - 0.50196;
    return vec3(light + 1.7927 * colour.g, light - 0.2132 * colour.r - 0.5329 * colour.g, light + 2.1124 * colour.r);
}

void main()
{
    // Films have no smaller copies for when they are far away: four looks within the point do as well.
    vec2 x = dFdx(v_texturePoint) * 0.25, y = dFdy(v_texturePoint) * 0.25;
    vec3 colour = colourAt(v_texturePoint + x + y) + colourAt(v_texturePoint + x - y) + colourAt(v_texturePoint - x + y) + colourAt(v_texturePoint - x - y);
    o_colour = v_colour * vec4(clamp(colour * 0.25, 0.0, 1.0), 1);
}
