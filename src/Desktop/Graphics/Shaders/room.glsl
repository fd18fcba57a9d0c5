// A small picture of the room that shiny things mirror: floor, bright horizon, ceiling and two panes of the window.
vec3 mirroredRoom(vec3 ray, float roughness)
{
    float soft = 0.05 + roughness * 0.9;
    vec3 colour = mix(vec3(0.254, 0.147, 0.084), vec3(1.0, 0.921, 0.791), smoothstep(-0.25 - soft, 0.02 + soft * 0.5, ray.y));
    colour = mix(colour, vec3(0.212, 0.250, 0.392), smoothstep(0.25 - soft * 0.5, 0.65 + soft, ray.y));
    vec2 at = ray.zy / max(-ray.x, 0.05);
    vec2 pane = smoothstep(vec2(0.10, 0.05) - soft, vec2(0.10, 0.05) + soft, abs(at - vec2(-0.2, 0.35)))
              * (1.0 - smoothstep(vec2(0.55, 0.45) - soft, vec2(0.55, 0.45) + soft, abs(at - vec2(-0.2, 0.35))));
    return colour * (1.0 + 4.0 * pane.x * step(0.0, -ray.x) * (1.0 - smoothstep(0.5, 0.8, abs(at.y - 0.35))) * (1.0 - 0.8 * roughness));
}

// The usual formula for metal and rough surfaces, for one light.
vec3 highlight(vec3 n, vec3 toEye, vec3 toLight, vec3 reflectance, float roughness)
{
    vec3 h = normalize(toEye + toLight);
    float a = roughness * roughness, a2 = a * a;
    float nh = max(dot(n, h), 0.0), nl = max(dot(n, toLight), 0.0), nv = max(dot(n, toEye), 0.001);
    float d = nh * nh * (a2 - 1.0) + 1.0;
    float k = a * 0.5;
    float visible = 0.25 / ((nl * (1.0 - k) + k) * (nv * (1.0 - k) + k));
    vec3 fresnel = reflectance + (1.0 - reflectance) * pow(1.0 - max(dot(toEye, h), 0.0), 5.0);
    return fresnel * (a2 / (3.14159 * d * d) * visible * nl);
}
