out vec3 v_way;

// One triangle that covers the picture.
void main()
{
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    vec4 far = inverse(u_toClip) * vec4(corner, 1, 1);
    v_way = far.xyz / far.w - u_eye.xyz;
    gl_Position = vec4(corner, 0, 1);
}
