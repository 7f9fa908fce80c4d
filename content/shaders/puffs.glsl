// Draws a field of overlapping puffs, which repeats after 16 cells. Red is the height, and green is how much light the
// highest puff gets there.

const float Cells = 16.0;

void main() {
    vec2 p = uv * Cells, sum = vec2(0);
    float weights = 0.0;
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            vec2 cell = floor(p) + vec2(x, y), same = mod(cell, Cells);
            vec2 seed = fract(sin(vec2(dot(same, vec2(12.99, 78.23)), dot(same, vec2(39.35, 11.14)))) * 437.585);
            vec2 offset = p - cell - 0.5 - 0.3 * sin(6.28 * seed);
            float height = 1.0 - dot(offset, offset), weight = exp(9.0 * height);
            sum += vec2(height, 0.6 + 0.75 * offset.y - 0.3 * offset.x) * weight;
            weights += weight;
        }
    }
    pixel = vec4(clamp(sum / weights, 0.0, 1.0), 0, 1);
}
