out float o_depth;

uniform sampler2D u_texture;

// How deep the sun reaches at least around a point: the depth of the highest of 16 x 16 points of the shadow map.
void main()
{
    vec2 size = vec2(textureSize(u_texture, 0)), first = floor(gl_FragCoord.xy) * 16.0 + 1.0;
    vec4 least = vec4(1);
    for (int y = 0; y < 16; y += 2)
        for (int x = 0; x < 16; x += 2)
            least = min(least, textureGather(u_texture, (first + vec2(x, y)) / size));
    o_depth = min(min(least.x, least.y), min(least.z, least.w));
}
