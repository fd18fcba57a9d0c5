out vec2 o_lit;

uniform sampler2D u_tops;

const vec2 k_tops = k_shadows / 16.0;

// What other things leave of the sun on a level plane.
float sunOn(vec3 at, float radius)
{
    // Narrow edges need few.
    float most = clamp(radius * 5.0, 20.0, 32.0), taps = radius > 0.0 ? 0.0 : most, lit = taps;
    vec2 a = vec2(1, 0);
    // The first ones, spread over the whole disc, tells where there is no edge.
    for (; taps < most && (taps < 14.0 || (lit > 0.001 && lit < taps - 0.001)); taps++)
    {
        lit += textureLod(u_shadow, at + vec3(a * (sqrt(fract(taps * 0.754878 + 0.5)) * radius) / k_shadows, 0), 0.0);
        a = mat2(-0.905254, -0.424871, 0.424871, -0.905254) * a;
    }
    return lit / taps;
}

void main()
{
    vec2 at = gl_FragCoord.xy * 2.0 / k_shadows, planes = vec2(0.5, u_groundDepth) - 0.0003;
    // The highest things around. Where none is higher than the plane, nobody need ask the map.
    vec2 sum = vec2(0), count = vec2(0);
    for (int i = 0; i < 4; i++)
    {
        vec4 tops = textureGather(u_tops, at + (vec2(i & 1, i >> 1) * 2.0 - 1.0) / k_tops);
        vec4 aboveTable = max(planes.x - tops, 0.0), aboveGround = max(planes.y - tops, 0.0);
        sum += vec2(dot(aboveTable, vec4(1)), dot(aboveGround, vec4(1)));
        count += vec2(dot(sign(aboveTable), vec4(1)), dot(sign(aboveGround), vec4(1)));
    }
    // Edges widen with the way from what throws them, but never show the points of the map.
    vec2 spread = at.y < 2.0 / 3.0 ? vec2(u_nearShadows.x * 330.0, 3.0) : vec2(u_farShadows.x * 330.0, 2.0);
    vec2 radius = clamp(sum / max(count, 1.0) * spread.x, spread.y, 24.0) * sign(count);
    o_lit = vec2(sunOn(vec3(at, planes.x), radius.x), sunOn(vec3(at, planes.y), radius.y));
}
