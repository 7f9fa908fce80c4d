// Draws grass in a faint checkerboard with soft patches of light.

void main() {
    vec2 place = world.xz;
    vec2 square = clamp((abs(fract(place * 0.5 - 0.25) - 0.5) - 0.25) / fwidth(place), -0.5, 0.5);
    float checker = 2.0 * square.x * square.y;
    vec2 p = place * 0.21;
    float light = (sin(p.x + 1.7 * sin(p.y * 0.63)) + sin(p.y * 1.13 + 1.3 * sin(p.x * 0.71))) * 0.5;
    pixel = vec4(tint.rgb + vec3(0.022, 0.018, 0.022) * (checker - 0.5) + vec3(0.028, 0.014, 0.004) * light, 1);
}
