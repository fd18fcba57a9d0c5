in vec3 v_way;
out vec4 o_colour;

void main()
{
    vec3 way = normalize(v_way);
    vec3 colour = mix(vec3(0.98, 0.93, 0.85), vec3(0.56, 0.72, 0.90), smoothstep(0.0, 0.6, way.y));
    colour = mix(colour, vec3(0.80, 0.74, 0.68), smoothstep(0.2, 0.5, -way.y));
    float sun = max(dot(way, u_toSun.xyz), 0.0);
    o_colour = vec4(colour + vec3(0.20, 0.14, 0.05) * pow(sun, 24.0), 1);
}
