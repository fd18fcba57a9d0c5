// 0 to 1 over a way on both sides of an edge, whose inverse is given: several edges then share one division.
#define ramp(x, edge, sharp) smooth01(((x) - (edge)) * (sharp) + 0.5)

float smooth01(float t)
{
    t = clamp(t, 0.0, 1.0);
    return t * t * (3.0 - 2.0 * t);
}

float fifth(float x)
{
    float x2 = x * x;
    return x2 * x2 * x;
}

// A small picture of the room that shiny things mirror: floor, bright horizon, ceiling and two panes of the window.
vec3 mirroredRoom(vec3 ray, float roughness)
{
    float soft = 0.05 + roughness * 0.9;
    vec3 colour = mix(vec3(0.254, 0.147, 0.084), vec3(1.0, 0.921, 0.791), smoothstep(-0.25 - soft, 0.02 + soft * 0.5, ray.y));
    colour = mix(colour, vec3(0.212, 0.250, 0.392), smoothstep(0.25 - soft * 0.5, 0.65 + soft, ray.y));
    vec2 at = abs(ray.zy / max(-ray.x, 0.05) - vec2(-0.2, 0.35));
    float sharp = 0.5 / soft;
    float pane = ramp(at.x, 0.10, sharp) * (1.0 - ramp(at.x, 0.55, sharp)) * (1.0 - ramp(at.y, 0.65, 1.0 / 0.3));
    return colour * (1.0 + pane * step(0.0, -ray.x) * (4.0 - 3.2 * roughness));
}

// The usual formula for metal and rough surfaces, for one light.
vec3 highlight(float facing, float toEye, float eyeToLight, vec3 reflectance, float roughness)
{
    // The direction between eye and light is never needed itself.
    float between = inversesqrt(max(2.0 + 2.0 * eyeToLight, 1e-6));
    float a = roughness * roughness, a2 = a * a, k = a * 0.5;
    float nh = max((facing + toEye) * between, 0.0), nl = max(facing, 0.0), nv = max(toEye, 0.001);
    float d = nh * nh * (a2 - 1.0) + 1.0;
    float strength = a2 * nl * 0.0795775 / (d * d * (nl * (1.0 - k) + k) * (nv * (1.0 - k) + k));
    return (reflectance + (1.0 - reflectance) * fifth(1.0 - max((1.0 + eyeToLight) * between, 0.0))) * strength;
}
