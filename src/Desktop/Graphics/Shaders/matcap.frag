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
    vec4 texel = texture(u_texture, v_texturePoint);
    colour *= vec4(toLinear(texel.rgb), texel.a);
#endif
    vec3 n = normalize(v_normal), toEye = normalize(u_eye.xyz - v_position);
    vec3 right = normalize(cross(toEye, vec3(0, 1, 0)) + vec3(1e-5, 0, 0)), up = cross(right, toEye);
    // The light comes from the upper left of whoever looks, wherever that is.
    vec3 seen = vec3(-dot(n, right), dot(n, up), dot(n, toEye));
    float t = pow(0.5 + 0.5 * dot(seen, normalize(vec3(-0.45, 0.72, 0.53))), 1.3);
    vec3 light = colour.rgb * 1.25 * mix(vec3(0.144, 0.114, 0.434), vec3(1.0, 0.896, 0.730), t);
    light += vec3(0.275, 0.686, 1.0) * 0.7 * pow(1.0 - max(seen.z, 0.0), 4.0);
    o_colour = vec4(encode(light), colour.a);
}
