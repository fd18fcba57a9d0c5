layout(location = 0) in vec3 a_position;
layout(location = 1) in vec4 a_normal;
layout(location = 2) in vec2 a_texturePoint;
layout(location = 3) in vec4 a_colour;
#ifdef SKINNED
layout(location = 4) in uvec4 a_bones;
layout(location = 5) in vec4 a_weights;
#endif

#ifdef DETAILED
layout(location = 6) in vec2 a_secondPoint;
out vec2 v_secondPoint;
#endif
#ifdef MORPHED
uniform samplerBuffer u_morphs;
#endif

uniform samplerBuffer u_instances;
uniform int u_first;

out vec3 v_position;
out vec3 v_normal;
out vec2 v_texturePoint;
out vec4 v_colour;
flat out vec4 v_accent;
flat out vec4 v_surface;    // metallic, roughness, sink or least alpha, where data on the shape begin
out vec3 v_local;
out vec3 v_atWindow;
out vec3 v_atShadow;
centroid out vec3 v_sun;
centroid out vec3 v_around;

#ifdef SKINNED
mat3x4 bone(int first, uint i)
{
    int at = first + int(i) * 3;
    return mat3x4(texelFetch(u_instances, at), texelFetch(u_instances, at + 1), texelFetch(u_instances, at + 2));
}
#endif

void main()
{
    int at = (u_first + gl_InstanceID) * 7;
    mat3x4 rows = mat3x4(texelFetch(u_instances, at), texelFetch(u_instances, at + 1), texelFetch(u_instances, at + 2));
    vec4 colour = texelFetch(u_instances, at + 3);
    v_accent = texelFetch(u_instances, at + 4);
    v_surface = texelFetch(u_instances, at + 5);
    vec4 tiling = texelFetch(u_instances, at + 6);

    vec3 point = a_position, normal = a_normal.xyz;
#ifdef MORPHED
    int morphs = int(v_surface.w);
    vec4 header = texelFetch(u_instances, morphs);
    int count = int(header.x);
    for (int i = 1; i <= count; i++)
    {
        vec4 morph = texelFetch(u_instances, morphs + i);
        int offset = (int(morph.x) * int(header.y) + gl_VertexID) * 2;
        point += texelFetch(u_morphs, offset).xyz * morph.y;
        normal += texelFetch(u_morphs, offset + 1).xyz * morph.y;
    }
#endif
#ifdef SKINNED
    int first = int(v_surface.w);
#ifdef MORPHED
    first += 1 + count;
#endif
    rows = bone(first, a_bones.x) * a_weights.x + bone(first, a_bones.y) * a_weights.y
         + bone(first, a_bones.z) * a_weights.z + bone(first, a_bones.w) * a_weights.w;
#endif
#ifdef OWN_NORMALS
    vec3 position = vec4(point, 1) * rows + normalize(vec3(rows[0].z, rows[1].z, rows[2].z)) * v_surface.z;
#else
    vec3 position = vec4(point, 1) * rows;
#endif

    // Rows of the cofactors turn normals right under any scale.
    vec3 x = rows[0].xyz, y = rows[1].xyz, z = rows[2].xyz;
    vec3 yz = cross(y, z);
    v_normal = vec3(dot(yz, normal), dot(cross(z, x), normal), dot(cross(x, y), normal)) * sign(dot(x, yz));
#ifdef OWN_NORMALS
    v_normal = normal;
#endif
#ifdef SUNK
    position -= normalize(v_normal) * v_surface.z;
#endif
    v_position = position;
    v_local = a_position * length(vec3(rows[0].x, rows[1].x, rows[2].x));
    v_texturePoint = a_texturePoint * tiling.xy + tiling.zw;
#ifdef DETAILED
    v_secondPoint = a_secondPoint;
#endif
#ifdef LINEAR
    v_colour = vec4(toLinear(a_colour.rgb) * toLinear(colour.rgb), a_colour.a * colour.a);
#else
    v_colour = a_colour * colour;
#endif
#if defined(PANES) || defined(LARGE_WINDOW)
    float way = (u_window.x - position.x) / u_toSun.x;
    v_atWindow = vec3(position.zy + u_toSun.zy * way, way);
#endif
#ifdef SHADOWED
#ifdef LEVEL
    v_atShadow = (u_toShadow * vec4(position, 1)).xyz;
#else
    v_atShadow = (u_toShadow * vec4(position + normalize(v_normal) * 0.0015, 1)).xyz;
#endif
    v_atShadow.z = v_atShadow.z * 0.5 + 0.5;
#endif
#ifdef BAKED
    // Light that changes slowly is worked out here, which costs far less than at each point.
    vec3 n = normalize(v_normal);
    float air = airBetween(length(u_eye.xyz - position));
    // Where little light comes from around, little sun finds its way.
    float open = clamp((v_colour.a - 0.35) * 4.0, 0.0, 1.0);
    v_sun = v_colour.rgb * u_sunLight.rgb * (max(dot(n, u_toSun.xyz), 0.0) * open * (1.0 - air));
    v_around = mix(v_colour.rgb * ambient(n) * v_colour.a, u_air.rgb, air);
#endif
#ifdef FROM_SUN
    gl_Position = u_toShadow * vec4(position, 1);
#else
    gl_Position = u_toClip * vec4(position, 1);
#endif
}
