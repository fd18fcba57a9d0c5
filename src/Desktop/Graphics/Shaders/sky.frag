in vec3 v_way;
out vec4 o_colour;

void main()
{
    vec3 way = normalize(v_way);
    vec3 colour = mix(vec3(0.957, 0.961, 0.933), vec3(0.745, 0.886, 0.957), smoothstep(0.0, 0.17, way.y));
    colour = mix(colour, vec3(0.459, 0.710, 0.890), smoothstep(0.17, 0.75, way.y));
    float sun = max(dot(way, u_toSun.xyz), 0.0);
    o_colour = vec4(withoutBands(colour + vec3(0.20, 0.14, 0.05) * pow(sun, 24.0), gl_FragCoord.xy), 1);
}
