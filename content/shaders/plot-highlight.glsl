// Tints the selected plot with a warm, gently pulsing light.

uniform float time;

void main() { pixel = vec4(0.62, 0.84, 0.3, 1) * (0.5 + 0.06 * sin(time * 3.0)) * tint; }
