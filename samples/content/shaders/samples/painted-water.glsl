// Water where the control texture is blue. Its edge comes and goes, and short waves drift along.
uniform sampler2D _Control;
uniform float time;

float Inside(float paint, float edge) { return clamp((paint - edge) / max(fwidth(paint), 0.001) + 0.5, 0.0, 1.0); }

void main() {
    float depth = texture(_Control, uv).b;
    float swell = 0.03 * sin(time * 1.3 + world.x * 1.7) + 0.02 * sin(time * 0.9 - world.z * 2.3);
    vec3 light = vec3(0.561, 0.839, 0.949), color = mix(light, vec3(0.424, 0.773, 0.910), Inside(depth, 0.62 + swell));

    const vec2 waves = vec2(14, 26);
    vec2 place = uv * waves;
    float row = floor(place.y);
    float along = fract(place.x + row * 0.37 + 0.12 * sin(time * 0.6 + row)) - 0.5;
    vec2 fromWave = vec2(max(abs(along) - 0.16, 0.0) * 1.9, fract(place.y) - 0.5);
    float depthThere = texture(_Control, vec2(place.x - along, row + 0.5) / waves).b;
    float size = 0.12 * smoothstep(0.85, 0.95, depthThere);  // none near the shore
    color = mix(color, light, Inside(size - length(fromWave), 0.0) * step(0.01, size));

    pixel = vec4(color, 1) * Inside(depth, 0.4 + swell * 0.5) * tint;
}
